/*
 * Supplies the lists of values that parameter rows name in their values attribute, tying each
 * number to the key of its text. The templates build such lists at compile time for keys that
 * follow a numbering rule, while the named arrays spell their keys out. Both are inline constants,
 * so the units that include them share one copy.
 */
#pragma once

#include "device_model/ParameterDefinition.h"
#include "positioner/parameters/NumberedKey.h"

#include <cstdint>

/// Lists the values of an enumeration. The keys of their texts follow a rule, such as "*_16_EnumDescr". The first value
/// is the initial one.
template <std::uint32_t... Values>
inline constexpr CPossibleEnumValue Choices[] = {{Values, NumberedKey<u"*_", Values, u"_EnumDescr">}...};

// At least one value is needed, because an array cannot take its size from an empty list.
template <std::uint32_t... Values>
inline constexpr CPossibleEnumValue ChoicesWithHelp[] = {
    {Values, NumberedKey<u"*_", Values, u"_EnumDescr">, NumberedKey<u"*_", Values, u"_EnumHelp">}...};

// The key holds the mask in decimal, however it is written here: 0x10 gives *_16_BitEnumDescr and
// 0x80 gives *_128_BitEnumDescr.
template <std::uint32_t... Masks>
inline constexpr CPossibleEnumValue Bits[] = {{Masks, NumberedKey<u"*_", Masks, u"_BitEnumDescr">}...};

inline constexpr EnumValues AllBits = Bits<0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40, 0x80>;

inline constexpr CPossibleEnumValue noYes[] = {
    {0, u"no"},
    {1, u"yes"},
};

inline constexpr CPossibleEnumValue dataQuality[] = {
    {0, u"bad"},
    {1, u"poor_accuracy"},
    {2, u"manual_fixed"},
    {3, u"good"},
};

inline constexpr CPossibleEnumValue limitStatus[] = {
    {0, u"not_limited"},
    {1, u"low_limited"},
    {2, u"high_limited"},
    {3, u"constant"},
};

inline constexpr CPossibleEnumValue familyStatus[] = {
    {0x08, u"more_device_family_status_available"},
};

inline constexpr CPossibleEnumValue simulation[] = {
    {0, u"normal_device_variable"},
    {1, u"fix_value"},
};

inline constexpr CPossibleEnumValue loopCurrentModes[] = {
    {0, u"disabled_loop_current_mode"},
    {1, u"enabled_loop_current_mode"},
};

inline constexpr CPossibleEnumValue lockCodes[] = {
    {0, u"unlock"},
    {1, u"temporary_lock"},
    {2, u"permanent_lock"},
    {3, u"*_3_EnumDescr"},
};
