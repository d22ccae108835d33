#include "device_model/ValueType.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace {

using enum EValueType;
using ValueClass::Custom, ValueClass::Floating, ValueClass::Signed, ValueClass::Unsigned;

constexpr double largestFloat = std::numeric_limits<float>::max();
constexpr double largestDouble = std::numeric_limits<double>::max();

constexpr ValueTypeInfo valueTypes[] = {
    {UInt8, u"EUInt8", Unsigned, 1, 0, 0xFF},
    {UInt16, u"EUInt16", Unsigned, 2, 0, 0xFFFF},
    {UInt24, u"EUInt24", Unsigned, 3, 0, 0xFFFFFF},
    {UInt32, u"EUInt32", Unsigned, 4, 0, 0xFFFFFFFF},
    {Int8, u"EInt8", Signed, 1, -128, 127},
    {Int16, u"EInt16", Signed, 2, -32768, 32767},
    {Int24, u"EInt24", Signed, 3, -8388608, 8388607},
    {Int32, u"EInt32", Signed, 4, -2147483648.0, 2147483647},
    {Index8, u"EIndex8", Unsigned, 1, 0, 0xFF},
    {Index16, u"EIndex16", Unsigned, 2, 0, 0xFFFF},
    {Index24, u"EIndex24", Unsigned, 3, 0, 0xFFFFFF},
    {Index32, u"EIndex32", Unsigned, 4, 0, 0xFFFFFFFF},
    {Float, u"EFloat", Floating, 4, -largestFloat, largestFloat},
    {Double, u"EDouble", Floating, 8, -largestDouble, largestDouble},
    {Enum8, u"EEnum8", Unsigned, 1, 0, 0xFF},
    {Enum16, u"EEnum16", Unsigned, 2, 0, 0xFFFF},
    {Enum24, u"EEnum24", Unsigned, 3, 0, 0xFFFFFF},
    {Enum32, u"EEnum32", Unsigned, 4, 0, 0xFFFFFFFF},
    {BitEnum8, u"EBitEnum8", Unsigned, 1, 0, 0xFF},
    {BitEnum16, u"EBitEnum16", Unsigned, 2, 0, 0xFFFF},
    {BitEnum24, u"EBitEnum24", Unsigned, 3, 0, 0xFFFFFF},
    {BitEnum32, u"EBitEnum32", Unsigned, 4, 0, 0xFFFFFFFF},
    {PackedAscii, u"EPackedAscii", ValueClass::Text, 0},
    {Ascii, u"EAscii", ValueClass::Text, 0},
    {BitString, u"EBitString", ValueClass::Text, 0},
    {OctetString, u"EOctetString", ValueClass::Text, 0},
    {Date, u"EDate", ValueClass::Calendar, 3},
    {FFVisible, u"EFFVisible", Custom, 0},
    {FFTimeValue, u"EFFTimeValue", Custom, 0},
    {FFDateAndTime, u"EFFDateAndTime", Custom, 0},
    {FFDuration, u"EFFDuration", Custom, 0},
    {FFValueArray, u"EFFValueArray", Custom, 0},
};

} // namespace

const ValueTypeInfo& GetValueTypeInfo(EValueType type)
{
    const auto* info = std::ranges::find(valueTypes, type, &ValueTypeInfo::type);
    if (info == std::end(valueTypes))
        throw std::invalid_argument("Unknown value type");
    return *info;
}
