#pragma once

#include "runtime/LanguageSupport.h"

#include <cstdint>
#include <string_view>
#include <vector>

class CDeviceWorker;

/// What a user interface wants from the device itself. Everything runs on the worker thread.
class COnlineSession
{
public:
    explicit COnlineSession(CDeviceWorker& worker) : m_worker(worker) {}

    // These do nothing unless the expected device is there.
    void ReadParameter(std::int32_t parameterId);
    void WriteParameter(std::int32_t parameterId);
    void ExecuteCommand(std::u16string_view commandIdentifier);
    /// Writes what was edited in the online data set. The user interfaces are told how far it is.
    void ApplyModifedOnlineParameters();

    // Device methods around edits of the online data set. The user is told when the device can't be reached.
    void ExecutePreEditAction(std::u16string_view controls);
    void ExecutePostEditAction(std::int32_t parameterId);

private:
    bool IsDeviceReady();
    /// What was changed for one device must not go to another that answers now. The user is told.
    bool IsDeviceKept();
    /// The user is told when the expected device doesn't answer.
    bool IsDeviceAnswering(TextKey refusal);
    std::vector<std::int32_t> CollectModifiedOnlineParameters();

    CDeviceWorker& m_worker;
};
