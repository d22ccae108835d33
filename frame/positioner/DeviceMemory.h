#pragma once

#include "device_model/Command.h"
#include "device_model/ParameterDefinition.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

/// The values of all parameters, each in the bytes in which it travels. A copy is cheap: whoever changes several values
/// changes a copy, and keeps it when all went well.
class DeviceMemory
{
public:
    /// Every parameter has its default value.
    DeviceMemory();

    std::span<const std::uint8_t> GetBytes(std::int32_t id) const;
    void SetBytes(std::int32_t id, std::span<const std::uint8_t> bytes);

    // Raw numbers, of whichever type

    double GetNumber(std::int32_t id) const;
    void SetNumber(std::int32_t id, double value);
    bool HasBits(std::int32_t id, std::uint8_t bits) const { return (GetBytes(id).back() & bits) != 0; }
    void SetBits(std::int32_t id, std::uint8_t bits, bool isSet);

    // As a user sees them

    double GetValue(std::int32_t id) const;
    void SetValue(std::int32_t id, double value);

    /// Cuts it, or fills it up.
    void SetText(std::int32_t id, std::string_view text);

    /// The parameter that the item stands for now; none when it selects what doesn't exist.
    std::optional<std::int32_t> FindParameter(const CTransactionItem& item) const;

    static const ParameterDefinition& GetDefinition(std::int32_t id);
    /// Throws `std::out_of_range` for an unknown name.
    static std::int32_t GetId(std::u16string_view name);
    /// Always for logs, whose elements are no parameters.
    static bool HasElement(std::int32_t arrayId, std::int32_t number);

    friend bool operator==(const DeviceMemory&, const DeviceMemory&) = default;

private:
    std::vector<std::uint8_t> m_bytes;
};
