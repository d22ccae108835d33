#pragma once

#include "device_model/ValueBytes.h"

#include <cstdint>
#include <optional>
#include <set>
#include <span>
#include <vector>

class CPrimitiveParameter;
class IVirtualMemory;

/// Holds the values that the user has chosen for the device, as they are when the order is made. Nothing that happens
/// later changes them.
///
/// The data set keeps the device's own values meanwhile. Only an answer changes them. The entries stay in their fields
/// until the order ends, but no longer count as edited. What the user enters from now on is for the next order.
class CWriteOrder
{
public:
    struct Change
    {
        std::int32_t parameterId;
        ValueBytes value;
        /// This is the unit in which the user has entered the value.
        std::optional<std::uint32_t> unit;
        /// The device may have the value from here on, even if its answer is lost.
        bool isSent = false;
        /// The device has begun to write the value, but hasn't said how this has ended.
        bool isDelayed = false;
        bool isWritten = false;
    };

    /// Orders everything that the user has entered. He can't have meant what he can't see.
    explicit CWriteOrder(IVirtualMemory& memory);
    /// Orders this parameter, whether or not the user has entered something. He can't cancel it.
    CWriteOrder(IVirtualMemory& memory, std::int32_t parameterId);
    ~CWriteOrder() { End(); }
    CWriteOrder(const CWriteOrder&) = delete;
    CWriteOrder& operator=(const CWriteOrder&) = delete;

    const std::vector<Change>& GetAll() const { return m_changes; }
    /// Returns null when the order doesn't have the parameter.
    Change* Find(std::int32_t parameterId);
    /// Call it when a change can't be written. No other command carries it then.
    void Remove(std::int32_t parameterId);
    /// Call it before the first change is written, or before the user is told of a loss. Removes what the user has
    /// given up since, and what a later order writes anew. From here on, he can't cancel it.
    void Begin();
    /// Returns whether the user has tried to cancel it since.
    bool IsCancelledTooLate() const;
    /// Removes the entries from their fields, except those that the user has changed again.
    void End();

    // Before a command is sent for the first time, the values that it carries besides the changes are read.

    bool HasRead(std::int32_t parameterId) const { return m_readParameters.contains(parameterId); }
    void MarkAsRead(std::span<const std::int32_t> parameterIds);
    void ForgetReads() { m_readParameters.clear(); }

private:
    void Add(CPrimitiveParameter& parameter);

    IVirtualMemory& m_memory;
    /// Later orders have higher numbers.
    const int m_number;
    std::vector<CPrimitiveParameter*> m_parameters;
    /// Holds what is left to write of them.
    std::vector<Change> m_changes;
    std::set<std::int32_t> m_readParameters;
};
