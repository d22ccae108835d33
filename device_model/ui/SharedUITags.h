#pragma once

#include "platform/xml/Node.h"

#include <cstdint>
#include <string_view>

class CBitEnumParameter;
class CEnumParameter;

enum class RangeKind : bool
{
    Integer,
    Floating,
};

/// Writes the elements that layouts and values have in common. Each control has at most one `Validator`,
/// `ChoiceCollection` and `BitEnumeratorList`.
class CSharedUITags
{
public:
    static void SetValidator(const Xml::Node& control, RangeKind kind, std::u16string_view minimum,
                             std::u16string_view maximum);
    static void AddChoice(const Xml::Node& control, std::u16string_view caption, std::u16string_view tag);
    static void AddBitEnumerator(const Xml::Node& control, std::u16string_view label, std::uint32_t value,
                                 std::u16string_view tooltip, std::u16string_view status);

    /// Adds all values of the enumeration.
    static void AddChoices(const Xml::Node& control, const CEnumParameter& parameter);
    /// Adds all bits of the enumeration, or only the bit of the mask. Their status is always "ok".
    static void AddBitEnumerators(const Xml::Node& control, const CBitEnumParameter& parameter, std::uint32_t mask = 0);
};
