#pragma once

#include "device_model/Command.h"
#include "device_model/ParameterDefinition.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

/// Holds the values of all parameters, in the bytes that are sent over the line. Copies are cheap. To change several
/// values at once, change a copy and keep it only if all went well.
class DeviceMemory
{
public:
    /// Sets every parameter to its default value.
    DeviceMemory();

    std::span<const std::uint8_t> GetBytes(std::int32_t id) const;
    void SetBytes(std::int32_t id, std::span<const std::uint8_t> bytes);

    // Raw numbers of any type

    double GetNumber(std::int32_t id) const;
    void SetNumber(std::int32_t id, double value);
    bool HasBits(std::int32_t id, std::uint8_t bits) const { return (GetBytes(id).back() & bits) != 0; }
    void SetBits(std::int32_t id, std::uint8_t bits, bool isSet);

    // Values as a user sees them

    double GetValue(std::int32_t id) const;
    void SetValue(std::int32_t id, double value);

    /// Sets a text, which is cut or padded to the length of the parameter.
    void SetText(std::int32_t id, std::string_view text);

    /// Returns the parameter that the item currently stands for, or nothing when its index selects none.
    std::optional<std::int32_t> FindParameter(const CTransactionItem& item) const;

    static const ParameterDefinition& GetDefinition(std::int32_t id);
    /// Throws `std::out_of_range` when the name is unknown.
    static std::int32_t GetId(std::u16string_view name);
    /// Returns whether the array has the element. It is always true for logs, as their elements aren't parameters.
    static bool HasElement(std::int32_t arrayId, std::int32_t number);

    friend bool operator==(const DeviceMemory&, const DeviceMemory&) = default;

private:
    std::vector<std::uint8_t> m_bytes;
};
