#pragma once

#include "device_model/IndexStep.h"
#include "device_model/ValueType.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The constant part of the parameters is in tables, which read like the device's manual. All data sets share them.
//
//     using enum EValueType;
//     using enum ParameterHandling;
//
//     constexpr CPossibleEnumValue temperatureUnits[] = {
//         {32, u"degC", u"degrees_celsius_help"},
//         {33, u"degF", u"degrees_fahrenheit_help"},
//     };
//     constexpr ParameterDefinition temperature[] = {
//         {67, u"vTemp", Float, Read, {.format = u"%5.1f", .unitParameter = 68, .isDynamic = true}},
//         {68, u"vTempUnit", Enum8, ReadWrite, {.values = temperatureUnits}},
//     };
//
// A "*" at the start of a text key stands for the name of the parameter, so parameters can share keys that are formed
// alike. The tables must live as long as the program.

/// Replaces a "*" at the start of the key by the name.
std::u16string ExpandKey(std::u16string_view key, std::u16string_view name);

/// Says whether the device lets a parameter be read or written.
enum class ParameterHandling : std::int32_t
{
    Read = 0,
    Write = 1,
    ReadWrite = 2,
    None = 3,
};

constexpr bool CanRead(ParameterHandling handling)
{
    return handling == ParameterHandling::Read || handling == ParameterHandling::ReadWrite;
}
constexpr bool CanWrite(ParameterHandling handling)
{
    return handling == ParameterHandling::Write || handling == ParameterHandling::ReadWrite;
}

/// Says what kind of status a bit reports when it is set.
enum class BitClass : std::int32_t
{
    Ok = 0,
    Warning = 1,
    Error = 2,
    Normal = 3,
    MaintenanceRequired = 4,
    OutOfSpec = 5,
    FunctionCheck = 6,
    Failure = 7,
};

/// Describes one value of an enumeration, or one bit of a bit enumeration.
struct CPossibleEnumValue
{
    std::uint32_t value;
    std::u16string_view description;
    std::u16string_view help = u"";
    BitClass bitClass = BitClass::Ok;
};

using EnumValues = std::span<const CPossibleEnumValue>;

/// Holds the limits of the raw value. Ranges can form a chain, and then the value must lie in one of them.
struct CNumericRange
{
    static constexpr double Unbounded = std::numeric_limits<double>::max();

    double minimum = -Unbounded;
    double maximum = Unbounded;
    const CNumericRange* next = nullptr;

    constexpr bool HasMinimum() const { return minimum != -Unbounded; }
    constexpr bool HasMaximum() const { return maximum != Unbounded; }
};

/// Names the device methods that run before and after edits and transfers. The id 0 means that there is none.
struct ParameterActions
{
    std::int32_t preEdit = 0;
    std::span<const std::int32_t> postEdit{};
    std::int32_t preRead = 0;
    std::int32_t preWrite = 0;
    std::int32_t postRead = 0;
    std::int32_t postWrite = 0;
};

/// Holds the attributes that most parameters leave at their defaults. The displayed value is scale x (raw value +
/// offset).
struct ParameterAttributes
{
    /// Formats the value as `printf` does. When it is empty, the format depends on the type.
    std::u16string_view format = u"";
    /// Formats the value in an entry field, if that differs from the displayed format.
    std::u16string_view editFormat = u"";
    /// This is a text key.
    std::u16string_view unit = u"";
    /// This is the enumeration whose current value is the unit.
    std::int32_t unitParameter = 0;
    /// This one is written together with the value and decides what it does, but the device never tells it. So the user
    /// chooses both.
    std::int32_t choiceParameter = 0;
    /// The texts or the range of this one depend on the values of these, so nobody can use it before they are known.
    /// You needn't list the unit.
    std::span<const std::int32_t> meaningParameters{};
    /// Says that the value is read again and again while it is shown.
    bool isDynamic = false;
    /// Says that a method works the value out from what the device tells. Until then, nobody knows it.
    bool isResult = false;
    double scale = 1.0;
    double offset = 0.0;
    /// The parameter starts with this raw value. Without it, an enumeration starts with its first listed value, and any
    /// other number with 0.
    std::optional<double> defaultValue = std::nullopt;
    /// A text starts with this value.
    std::u16string_view defaultText = u"";
    CNumericRange range{};
    EnumValues values{};
    /// Gives the length of a text in characters, of a bit string in bits, and of an octet string in bytes.
    std::uint32_t length = 0;
    /// An index selects an element of this array.
    std::int32_t arrayId = 0;
    std::u16string_view label = u"*_Label";
    std::u16string_view help = u"*_Help";
    /// Says how user interfaces show an enumeration. With 2, it is a group of option buttons.
    std::int32_t controlStyle = 0;
    std::int32_t itemsPerLine = -1;
    /// When this parameter is written, the device also changes these.
    std::span<const std::int32_t> dependentParameters{};
    ParameterActions actions{};
};

struct ParameterDefinition
{
    std::int32_t id;
    std::u16string_view name;
    EValueType type;
    ParameterHandling handling = ParameterHandling::ReadWrite;
    ParameterAttributes attributes{};
};

/// Says which parameter a number stands for in an array or a collection.
struct GroupMember
{
    std::int32_t number;
    std::int32_t parameterId;
    // These are text keys. A "*" at the start stands for the name of the array or collection.
    std::u16string_view description = u"";
    std::u16string_view help = u"";
    /// If the parameter is itself an array or a collection, this step leads on from there.
    IndexStep step = NoStep;
};

/// Describes an array or a collection. Its members are parameters that have their own definitions, and no number occurs
/// twice.
struct GroupDefinition
{
    std::int32_t id;
    std::u16string_view name;
    std::span<const GroupMember> members{};
};

struct ImageDefinition
{
    std::int32_t id;
    std::u16string_view name;
    /// This is a text key. Its text is the name of the picture file.
    const char16_t* path = u"";
};
