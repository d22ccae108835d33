/*
 * Translates between the bytes of a command and the parameters in the device's memory. For a
 * request, each item is resolved to a parameter, placed in the data, stored and then checked,
 * until one fails. For an answer, the same walk copies the parameters into a growing buffer. Both
 * directions take their layout from one byte counter, so they agree on which items share a byte. A
 * failed request leaves the earlier items and a rejected value in the memory, so callers should
 * pass a copy that they can drop.
 */
#include "frame/positioner/CommandData.h"

#include "positioner/ParameterIds.h"
#include "positioner/commands/ResponseCodes.h"

#include <algorithm>
#include <bit>
#include <chrono>
#include <stdexcept>

namespace {

/// Finds the place of each item in the data. Neighbours with masks share a byte as long as they have no bit in common.
class ByteCounter
{
public:
    /// Returns where the item begins.
    std::size_t Place(const CTransactionItem& item, std::size_t size)
    {
        if (item.mask > 0xFF)
            throw std::invalid_argument("No values of this device share more than one byte");
        // Masks 0xF0, 0x0F and 0xF0 in a row take two bytes: the second fits beside the first, but
        // the third overlaps and opens a new byte. An item without a mask leaves no used bits, so
        // nothing can join its bytes.
        const bool sharesByte = m_usedBits != 0 && item.mask != 0 && (m_usedBits & item.mask) == 0;
        if (!sharesByte) {
            m_begin = m_end;
            m_end += item.mask != 0 ? 1 : size;
            m_usedBits = 0;
        }
        m_usedBits |= item.mask;
        return m_begin;
    }
    std::size_t GetEnd() const { return m_end; }

private:
    std::size_t m_begin = 0;
    std::size_t m_end = 0;
    std::uint32_t m_usedBits = 0;
};

bool IsDate(std::span<const std::uint8_t> bytes)
{
    using namespace std::chrono;
    // The bytes are day, month and years since 1900. So 29, 2, 100 is valid, as 2000 was a leap
    // year, but 29, 2, 0 is not.
    return (year(1900 + bytes[2]) / month(bytes[1]) / day(bytes[0])).ok();
}

/// Returns the response code for a value outside the range, or 0 when the value is valid.
std::uint8_t CheckRange(double value, const CNumericRange& range)
{
    // The last part of the range decides between too large and too small. With parts 0 to 10 and
    // 20 to 30, 15 counts as too small and 35 as too large. NaN fails each comparison and counts
    // as too large.
    bool isTooLarge = false;
    for (const CNumericRange* part = &range; part; part = part->next) {
        if (value >= part->minimum && value <= part->maximum)
            return 0;
        isTooLarge = !(value < part->minimum);
    }
    return isTooLarge ? ResponseCodes::valueTooLarge.code : ResponseCodes::valueTooSmall.code;
}

/// Returns the range that applies to this variant of the device.
const CNumericRange& GetRange(const DeviceMemory& memory, const ParameterDefinition& definition)
{
    using namespace ParameterIds;
    static constexpr CNumericRange range16Bit{0, 65'535};
    // A sensor with 16 bits needs a wider range for its two end points than the parameter's
    // definition gives.
    const bool isOfPositionSensor = definition.id == vDevCalibParm00 || definition.id == vDevCalibParm01;
    const bool has16Bits = memory.GetNumber(vDevInfoParm01) == 1;
    return isOfPositionSensor && has16Bits ? range16Bit : definition.attributes.range;
}

std::uint8_t CheckValue(const DeviceMemory& memory, std::int32_t id)
{
    const ParameterDefinition& definition = DeviceMemory::GetDefinition(id);
    const ParameterAttributes& attributes = definition.attributes;
    const ValueClass valueClass = GetValueTypeInfo(definition.type).valueClass;
    // Texts and bit enumerations accept any bytes.
    if (valueClass == ValueClass::Text || IsBitEnumeration(definition.type))
        return 0;
    if (valueClass == ValueClass::Calendar)
        return IsDate(memory.GetBytes(id)) ? 0 : ResponseCodes::invalidSelection.code;

    // This is the raw number, so the ranges and listed values are compared without scale or
    // offset.
    const double value = memory.GetNumber(id);
    if (IsEnumeration(definition.type)) {
        const bool isListed = std::ranges::count(attributes.values, value, &CPossibleEnumValue::value) > 0;
        return isListed ? 0 : ResponseCodes::invalidSelection.code;
    }
    if (IsIndex(definition.type)) {
        const bool exists = DeviceMemory::HasElement(attributes.arrayId, static_cast<std::int32_t>(value));
        return exists ? 0 : ResponseCodes::invalidSelection.code;
    }
    return CheckRange(value, GetRange(memory, definition));
}

// With mask 0xF0, the byte 0x3A stores the number 3. The number replaces the whole parameter, not
// just some of its bits.
void StoreValue(DeviceMemory& memory, std::int32_t id, std::span<const std::uint8_t> bytes, std::uint32_t mask)
{
    if (mask == 0)
        memory.SetBytes(id, bytes);
    else
        memory.SetNumber(id, (bytes.front() & mask) >> std::countr_zero(mask));
}

} // namespace

std::optional<RequestFault> StoreRequest(DeviceMemory& memory, TransactionItems items,
                                         std::span<const std::uint8_t> data)
{
    ByteCounter counter;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const CTransactionItem& item = items[i];
        // The lookup reads indexes from the memory. So an index stored by an earlier item of this
        // request already selects the parameter here.
        const auto id = item.constant ? std::nullopt : memory.FindParameter(item);
        if (!item.constant && !id)
            return RequestFault{ResponseCodes::invalidSelection.code, i};

        const std::size_t begin = counter.Place(item, id ? memory.GetBytes(*id).size() : 1);
        // Only missing bytes are a fault. Bytes after the last item are ignored.
        if (counter.GetEnd() > data.size())
            return RequestFault{ResponseCodes::tooFewBytes.code, i};
        if (!id) {
            if (data[begin] != *item.constant)
                return RequestFault{ResponseCodes::invalidSelection.code, i};
            continue;
        }
        // The value has to be stored before the check, which reads it back from the memory.
        StoreValue(memory, *id, data.subspan(begin, counter.GetEnd() - begin), item.mask);
        if (const std::uint8_t code = CheckValue(memory, *id))
            return RequestFault{code, i};
    }
    return std::nullopt;
}

std::vector<std::uint8_t> CreateAnswer(const DeviceMemory& memory, TransactionItems items)
{
    std::vector<std::uint8_t> data;
    ByteCounter counter;
    for (const CTransactionItem& item : items) {
        if (item.constant) {
            // The counter must pass the constant's byte too, or the next item would be placed on
            // top of it.
            counter.Place(item, 1);
            data.push_back(*item.constant);
            continue;
        }
        // `value()` throws `std::bad_optional_access` when an index selects nothing, so the
        // indexes must be valid before an answer is created.
        const auto bytes = memory.GetBytes(memory.FindParameter(item).value());
        const std::size_t begin = counter.Place(item, bytes.size());
        // New bytes start as zero, which lets items with masks add their bits with OR. For a
        // shared byte, the size stays the same.
        data.resize(counter.GetEnd());
        // The value 3 with mask 0x30 becomes 0x30. Bits that don't fit under the mask are cut off,
        // so they can't disturb a neighbour.
        if (item.mask == 0)
            std::ranges::copy(bytes, data.begin() + static_cast<std::ptrdiff_t>(begin));
        else
            data[begin] |= static_cast<std::uint8_t>((bytes.back() << std::countr_zero(item.mask)) & item.mask);
    }
    return data;
}
