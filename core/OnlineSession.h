#pragma once

#include "device_model/WriteOrder.h"
#include "runtime/LanguageSupport.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <string_view>
#include <utility>

class CDevice;
class CDeviceWorker;

/// Holds what the user has chosen, together with the device that he has chosen it for.
class CDeviceOrder
{
public:
    /// Orders everything that he has entered.
    explicit CDeviceOrder(CDevice& device);
    /// Orders one parameter.
    CDeviceOrder(CDevice& device, std::int32_t parameterId);

    /// Returns whether the device was replaced since. The order must not reach the next one.
    bool IsForFormerDevice(const CDevice& device) const;
    // These do the same as in `CWriteOrder`, unless the device was replaced.

    void Begin(const CDevice& device);
    bool IsCancelledTooLate(const CDevice& device) const;

    CWriteOrder& GetChanges() { return m_changes; }

private:
    const int m_exchangeCount; // This comes first: what is entered after an exchange isn't for the former device.
    CWriteOrder m_changes;
};

/// Holds the orders that wait for the worker. Its queue serves the last request first, but the device must get the
/// changes in the order in which the user has applied them.
class CWaitingOrders
{
public:
    void Add(CDevice& device)
    {
        auto order = std::make_unique<CDeviceOrder>(device);
        const std::lock_guard lock(m_lock);
        m_orders.push_back(std::move(order));
    }
    std::unique_ptr<CDeviceOrder> TakeFirst()
    {
        const std::lock_guard lock(m_lock);
        auto order = std::move(m_orders.front());
        m_orders.pop_front();
        return order;
    }

private:
    std::mutex m_lock;
    std::deque<std::unique_ptr<CDeviceOrder>> m_orders;
};

/// Does what a user interface wants from the device itself. Use it only on the worker thread.
class COnlineSession
{
public:
    explicit COnlineSession(CDeviceWorker& worker) : m_worker(worker) {}

    // These do nothing unless the expected device is there.
    void ReadParameter(std::int32_t parameterId);
    void ExecuteCommand(std::u16string_view commandIdentifier);
    void WriteParameter(CDeviceOrder& order, std::int32_t parameterId);
    /// Writes the order, and tells the user interfaces how far it is. One message names all changes that the device
    /// doesn't have, or may not have. If the user has cancelled the order too late, it also names the others.
    void ApplyModifedOnlineParameters(CDeviceOrder& order);
    /// Ends an order that can't be written, because the connection was closed. Any thread may call it.
    void GiveUpChanges(CDeviceOrder& order);

    // These run the device methods that belong before or after an edit of the online data set. The user is told when
    // the device can't be reached.
    void ExecutePreEditAction(std::u16string_view controls);
    void ExecutePostEditAction(std::int32_t parameterId);

private:
    bool IsDeviceReady();
    bool TryToRead(std::int32_t parameterId);
    /// Returns whether the expected device answers. Tells the user when it doesn't.
    bool IsDeviceAnswering(TextKey refusal);

    CDeviceWorker& m_worker;
};
