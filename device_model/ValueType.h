#pragma once

#include <cstdint>
#include <string_view>

/// Says how the value of a parameter is stored. The user interfaces know the types by these numbers and names.
enum class EValueType : std::int32_t
{
    UInt8 = 10,
    UInt16 = 11,
    UInt24 = 12,
    UInt32 = 13,
    Int8 = 18,
    Int16 = 19,
    Int24 = 20,
    Int32 = 21,
    Index8 = 40,
    Index16 = 41,
    Index24 = 42,
    Index32 = 43,
    Float = 50,
    Double = 51,
    Enum8 = 60,
    Enum16 = 61,
    Enum24 = 62,
    Enum32 = 63,
    BitEnum8 = 70,
    BitEnum16 = 71,
    BitEnum24 = 72,
    BitEnum32 = 73,
    PackedAscii = 80,
    Ascii = 81,
    BitString = 82,
    OctetString = 83,
    Date = 90,
    // The device model has no parameter classes for these types, and can't describe them by itself. Whoever uses one
    // must add a class and a description builder for it.
    FFVisible = 100,
    FFTimeValue = 101,
    FFDateAndTime = 102,
    FFDuration = 103,
    FFValueArray = 104,
};

enum class ValueClass : std::uint8_t
{
    Unsigned,
    Signed,
    Floating,
    Text,
    Calendar,
    Custom,
};

struct ValueTypeInfo
{
    EValueType type;
    /// User interfaces write the type like this: "EUInt8".
    std::u16string_view name;
    ValueClass valueClass;
    /// Says how many bytes the value takes. It is 0 when this depends on the parameter's definition.
    std::uint8_t size;
    /// These are the smallest and the largest number that the type can hold.
    double minimum = 0;
    double maximum = 0;
};

/// Throws `std::invalid_argument` for a number that names no type.
const ValueTypeInfo& GetValueTypeInfo(EValueType type);

constexpr bool IsCustom(EValueType type)
{
    return type >= EValueType::FFVisible && type <= EValueType::FFValueArray;
}
constexpr bool IsIndex(EValueType type)
{
    return type >= EValueType::Index8 && type <= EValueType::Index32;
}
constexpr bool IsEnumeration(EValueType type)
{
    return type >= EValueType::Enum8 && type <= EValueType::Enum32;
}
constexpr bool IsBitEnumeration(EValueType type)
{
    return type >= EValueType::BitEnum8 && type <= EValueType::BitEnum32;
}
