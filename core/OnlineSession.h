#pragma once

#include "runtime/LanguageSupport.h"

#include <cstdint>
#include <string_view>
#include <vector>

class CDeviceWorker;

/// Does what a user interface wants from the device itself. Use it only on the worker thread.
class COnlineSession
{
public:
    explicit COnlineSession(CDeviceWorker& worker) : m_worker(worker) {}

    // These do nothing unless the expected device is there.
    void ReadParameter(std::int32_t parameterId);
    /// The value is meant for the device that was there at this `CDevice::GetExchangeCount`.
    void WriteParameter(std::int32_t parameterId, int exchangeCount);
    void ExecuteCommand(std::u16string_view commandIdentifier);
    /// Writes what was edited in the online data set. The user interfaces are told how far it is. What can't be written
    /// is taken back, or it would reach the device with the next change. One message tells the user all of it.
    void ApplyModifedOnlineParameters();
    /// Does the same for changes that can't be written, because the connection was closed. Any thread may call it.
    void GiveUpChanges();

    // These run the device methods that belong before or after an edit of the online data set. The user is told when
    // the device can't be reached.
    void ExecutePreEditAction(std::u16string_view controls);
    void ExecutePostEditAction(std::int32_t parameterId);

private:
    bool IsDeviceReady();
    bool TryToRead(std::int32_t parameterId);
    /// Returns false and tells the user when another device answers now. It must not get what was changed for the
    /// former one.
    bool IsDeviceKept();
    /// Returns whether the expected device answers. Tells the user when it doesn't.
    bool IsDeviceAnswering(TextKey refusal);
    std::vector<std::int32_t> CollectModifiedOnlineParameters();

    CDeviceWorker& m_worker;
};
