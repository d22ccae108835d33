#pragma once

#include "device_model/IndexStep.h"
#include "device_model/ValueType.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The constant part of parameters: rows of tables that read like the device's manual and that every data set shares.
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
// A "*" in front of a text key stands for the name of the parameter that uses it, so that parameters can share keys
// that are formed alike. Tables must live as long as the program.

/// The key with the name in place of a "*" in front.
std::u16string ExpandKey(std::u16string_view key, std::u16string_view name);

/// What a device allows with a parameter.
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

/// The status that a set bit reports.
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

/// One value of an enumeration, or one bit of a bit enumeration.
struct CPossibleEnumValue
{
    std::uint32_t value;
    std::u16string_view description;
    std::u16string_view help = u"";
    BitClass bitClass = BitClass::Ok;
};

using EnumValues = std::span<const CPossibleEnumValue>;

/// Allowed raw values. A value may lie in any range of the chain.
struct CNumericRange
{
    static constexpr double Unbounded = std::numeric_limits<double>::max();

    double minimum = -Unbounded;
    double maximum = Unbounded;
    const CNumericRange* next = nullptr;

    constexpr bool HasMinimum() const { return minimum != -Unbounded; }
    constexpr bool HasMaximum() const { return maximum != Unbounded; }
};

/// The device methods that run around edits and transfers; 0 is none.
struct ParameterActions
{
    std::int32_t preEdit = 0;
    std::span<const std::int32_t> postEdit{};
    std::int32_t preRead = 0;
    std::int32_t preWrite = 0;
    std::int32_t postRead = 0;
    std::int32_t postWrite = 0;
};

/// Attributes for which most parameters use the default. The displayed value is scale x (raw value + offset).
struct ParameterAttributes
{
    /// As for `printf`. Without one, it depends on the type.
    std::u16string_view format = u"";
    /// How the value is edited, where that differs from how it is shown.
    std::u16string_view editFormat = u"";
    /// A text key.
    std::u16string_view unit = u"";
    /// The enumeration whose current value is the unit.
    std::int32_t unitParameter = 0;
    /// The value is read again and again while it is shown.
    bool isDynamic = false;
    double scale = 1.0;
    double offset = 0.0;
    /// The raw value to start with. Without one, an enumeration starts with its first value, all others with 0.
    std::optional<double> defaultValue = std::nullopt;
    /// The same for a text.
    std::u16string_view defaultText = u"";
    CNumericRange range{};
    EnumValues values{};
    /// Of a text: characters; bits of a bit string; bytes of an octet string.
    std::uint32_t length = 0;
    /// The array that an index selects from.
    std::int32_t arrayId = 0;
    std::u16string_view label = u"*_Label";
    std::u16string_view help = u"*_Help";
    /// How the user interface shows an enumeration: 2 is a group of option buttons.
    std::int32_t controlStyle = 0;
    std::int32_t itemsPerLine = -1;
    /// The parameters that the device changes when this one is written.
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

/// An element of an array or a member of a collection: what its number stands for.
struct GroupMember
{
    std::int32_t number;
    std::int32_t parameterId;
    // Text keys; a "*" in front stands for the name of the array or collection.
    std::u16string_view description = u"";
    std::u16string_view help = u"";
    /// The next step, when the parameter is itself an array or a collection.
    IndexStep step = NoStep;
};

/// A collection or an array over parameters that have their own definitions. Numbers are unique in it.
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
    /// A text key whose text names the picture file.
    const char16_t* path = u"";
};
