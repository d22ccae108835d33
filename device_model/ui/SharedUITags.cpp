/*
 * Writes validators, choices and bit enumerators below a control node. The static methods keep no
 * state: what was written before is found again in the document, so repeated calls extend the same
 * collection. The methods for whole enumerations turn each value into texts and hand it to the
 * method for a single entry.
 */
#include "device_model/ui/SharedUITags.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/EnumParameter.h"
#include "interfaces/ui/DocumentNames.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"

using namespace Ui;

namespace {

// The name is a relative path, so only direct children of the control are searched. Calls for one
// control thus share one element, and a second SetValidator overwrites the attributes of the
// first.
Xml::Node GetOnlyChild(const Xml::Node& control, std::u16string_view name)
{
    Xml::Node child = control.SelectSingleNode(name);
    return child ? child : CXMLUtilities::AddElement(control, name);
}

} // namespace

void CSharedUITags::SetValidator(const Xml::Node& control, RangeKind kind, std::u16string_view minimum,
                                 std::u16string_view maximum)
{
    Xml::Node validator = GetOnlyChild(control, Element::Validator);
    validator.SetAttribute(Attribute::Type, kind == RangeKind::Floating ? u"numericRange_double" : u"numericRange");
    validator.SetAttribute(Attribute::Min, minimum);
    validator.SetAttribute(Attribute::Max, maximum);
}

void CSharedUITags::AddChoice(const Xml::Node& control, std::u16string_view caption, std::u16string_view tag)
{
    CXMLUtilities::AddElement(GetOnlyChild(control, Element::ChoiceCollection), Element::Choice,
                              {{Attribute::Caption, caption}, {Attribute::Tag, tag}});
}

void CSharedUITags::AddBitEnumerator(const Xml::Node& control, std::u16string_view label, std::uint32_t value,
                                     std::u16string_view tooltip, std::u16string_view status)
{
    Xml::Node bit =
        CXMLUtilities::AddElement(GetOnlyChild(control, Element::BitEnumeratorList), Element::BitEnumerator,
                                  {{Attribute::Label, label}, {Attribute::Value, value}, {Attribute::Status, status}});
    // "##" is the text of an empty key.
    if (!tooltip.empty() && tooltip != u"##")
        bit.SetAttribute(Attribute::Tooltip, tooltip);
}

void CSharedUITags::AddChoices(const Xml::Node& control, const CEnumParameter& parameter)
{
    for (const CPossibleEnumValue& value : parameter.GetEnumValues())
        AddChoice(control, GetLanguageText(ExpandKey(value.description, parameter.GetName())),
                  CConversions::ulong_to_string(value.value));
}

void CSharedUITags::AddBitEnumerators(const Xml::Node& control, const CBitEnumParameter& parameter, std::uint32_t mask)
{
    // The whole value is compared, not single bits: a mask of 4 picks the entry with the value 4,
    // while a mask of 6 picks neither 2 nor 4, only an entry with the value 6. Without a match,
    // nothing is added.
    for (const CPossibleEnumValue& bit : parameter.GetEnumValues()) {
        if (mask == 0 || bit.value == mask)
            AddBitEnumerator(control, GetLanguageText(ExpandKey(bit.description, parameter.GetName())), bit.value,
                             GetLanguageText(ExpandKey(bit.help, parameter.GetName())), u"ok");
    }
}
