#include "device_model/methods/DeviceRestorer.h"

#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/WayBack.h"
#include "device_model/services/IHARTCommunication.h"
#include "interfaces/DTMNotification.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"

#include <algorithm>

using namespace std::chrono_literals;

bool CDeviceRestorer::Restore(std::span<const RestoringCommand> commands, TextKey warning) noexcept
try {
    const DeviceId device = m_identification.GetDeviceId();
    std::erase_if(m_steps, [this](const Step& step) { return HasRestartEnded(step); });
    for (const RestoringCommand& command : commands)
        Add(device, command);

    constexpr int mostTries = 5;
    for (int tries = 1;; ++tries) {
        SendSteps(m_identification.IsDeviceLost() ? Signs::Check : Signs::Ignore);
        if (!IsAnythingLeftFor(device))
            return true;
        if (tries == mostTries || WaitForHandlePumping(m_closing, 1s))
            break;
    }
    // A device that answers but refuses hasn't restarted, so it is still in our states. If the user unlocks it now,
    // that doesn't end the others.
    if (!m_identification.IsDeviceLost())
        ForgetSigns(device);
    m_notification.SignalError(GetLanguageText(warning));
    return false;
} catch (...) {
    LogCurrentException(u"");
    return false;
}

void CDeviceRestorer::SendSteps(Signs signs) noexcept
try {
    if (m_steps.empty())
        return;
    // Another device may have been connected without a sign of it, so ask which one is there.
    const std::optional<DeviceId> device = m_identification.FindExpectedDevice();
    if (!device)
        return;
    if (signs == Signs::Check)
        DropEndedSteps(*device);
    // If the device refuses one command, try the others all the same. It shouldn't stay locked because it can't leave
    // its test mode.
    for (auto step = m_steps.begin(); step != m_steps.end();) {
        const bool isDone =
            HasRestartEnded(*step) || (IsSameDevice(step->device, *device) && !MustWait(*step) && Send(*step));
        step = isDone ? m_steps.erase(step) : step + 1;
    }
} catch (...) {
    LogCurrentException(u"");
}

void CDeviceRestorer::Add(const DeviceId& device, const RestoringCommand& command)
{
    // A command that is left from an earlier run brings back the state that the user knows, so it stays.
    const bool isKnown = std::ranges::any_of(m_steps, [&](const Step& step) {
        return step.command.number == command.number && IsSameDevice(step.device, device);
    });
    if (!isKnown)
        m_steps.push_back({device, command});
}

bool CDeviceRestorer::IsAnythingLeftFor(const DeviceId& device) const
{
    return std::ranges::any_of(m_steps, [&](const Step& step) { return IsSameDevice(step.device, device); });
}

void CDeviceRestorer::DropEndedSteps(const DeviceId& device)
{
    const auto hasSign = [&](const Step& step) { return step.command.sign && IsSameDevice(step.device, device); };
    const auto signedStep = std::ranges::find_if(m_steps, hasSign);
    if (signedStep == m_steps.end())
        return;
    const auto& [readCommand, parameterId, bit] = *signedStep->command.sign;
    const HartResponse response = m_communication.ExecuteCommandWithResponse({readCommand, 0});
    const CPrimitiveParameter& status = m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId);
    if (response.status.IsSuccess() && (status.GetValueWrapper().GetUInt32(ImageView::Stored) & bit) == 0)
        std::erase_if(m_steps, hasSign);
}

void CDeviceRestorer::ForgetSigns(const DeviceId& device, const Step* except)
{
    for (Step& step : m_steps) {
        if (&step != except && IsSameDevice(step.device, device))
            step.command.sign = nullptr;
    }
}

bool CDeviceRestorer::HasRestartEnded(const Step& step) const
{
    return step.command.restartCount != m_identification.GetRestartCount(step.device);
}

bool CDeviceRestorer::MustWait(const Step& step) const
{
    const bool bringsBackLock = step.command.value.value != 0; // All others switch something off.
    return bringsBackLock && std::ranges::any_of(m_steps, [&](const Step& other) {
               return &other != &step && IsSameDevice(other.device, step.device);
           });
}

bool CDeviceRestorer::Send(const Step& step)
{
    // The command may clear the bit, so the others must no longer depend on it. A refusal leaves the bit alone:
    // somebody else may have locked the device after a restart. But a busy device may have obeyed when the line first
    // sent this.
    bool mayHaveObeyed = true;
    const CWayBack forgetSigns([&] {
        if (mayHaveObeyed)
            ForgetSigns(step.device, &step);
    });
    const RestoringCommand& command = step.command;
    if (const auto [parameterId, number] = command.value; parameterId != 0)
        m_parameters.GetActiveVirtualMemory().GetPrimitiveParameter(parameterId).GetValueWrapper().StoreNumber(number);
    const CCommandIdentifier identifier = {command.number, 0};
    const CDataExchangeStatus status = m_communication.ExecuteCommandWithResponse(identifier).status;
    if (status.kind == CDataExchangeStatus::Kind::CommunicationStatus && status.value != 0)
        throw CBaseException(ErrorCode::NoResponse);
    const bool isCarriedOut = m_communication.IsCarriedOut(identifier, status);
    mayHaveObeyed = isCarriedOut || status.IsBusy();
    return isCarriedOut;
}
