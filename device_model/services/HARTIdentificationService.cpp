#include "device_model/services/HARTIdentificationService.h"

#include "device_model/ParameterBase.h"
#include "device_model/services/HartConnection.h"
#include "platform/text/Format.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"
#include "runtime/BinaryData.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

/// Returns an empty id when the answer is too short for one.
DeviceId ReadDeviceId(std::span<const std::uint8_t> identification)
{
    constexpr std::size_t position = 9;
    constexpr std::size_t size = 3;
    if (identification.size() < position + size)
        return {};
    const auto id = identification.subspan(position, size);
    return {id.begin(), id.end()};
}

} // namespace

bool CHARTIdentificationService::IsExpectedDeviceTypeConnected()
{
    const std::optional<DeviceId> found = FindExpectedDevice();
    if (!found)
        return false;
    m_isExchanged = m_isExchanged || m_isDeviceLost;
    m_isDeviceLost = false;
    m_deviceId = *found;
    return true;
}

bool CHARTIdentificationService::IsSameDeviceConnected()
{
    if (FindExpectedDevice() && m_isDeviceLost)
        m_error = GetLanguageText(TextKey{u"ERROR_DEVICE_EXCHANGED"}).ToString();
    return !m_isDeviceLost;
}

bool CHARTIdentificationService::IsDeviceKept(std::chrono::milliseconds longestPause)
{
    const bool isLost = !m_hartAccess.IsConnected() || m_isDeviceLost;
    // The channel may keep its connection while the device is exchanged. Nobody does that between two quick commands.
    const bool isLeftAlone = GetClock().Now() - m_lastAnswer > longestPause;
    if (m_deviceId.empty() || (!isLost && !isLeftAlone) || IsSameDeviceConnected())
        return true;
    // The channel may have given up a connection that nobody used. Then ask once more on a new one.
    return !isLost && !m_hartAccess.IsConnected() && IsSameDeviceConnected();
}

std::optional<DeviceId> CHARTIdentificationService::FindExpectedDevice()
{
    const std::optional<DeviceId> found = AskDevice();
    if (found)
        m_isDeviceLost = !IsSameDevice(*found, m_deviceId);
    else
        NoteLostAnswer();
    return found;
}

void CHARTIdentificationService::NoteLostAnswer()
{
    m_isDeviceLost = true;
    ++m_interruptionCount;
}

std::optional<DeviceId> CHARTIdentificationService::AskDevice()
try {
    m_error = GetLanguageText(TextKey{u"ERROR_IDENTIFICATION"}).ToString();
    m_hasOtherTypeAnswered = false;
    HartResponse response = Identify();
    // A device that reports an error still identifies itself, unless it is too busy.
    std::uint8_t reported = response.status.deviceStatus;
    for (int i = 0; i < MaximumRepetitions && response.status.IsBusy() && response.data.empty(); ++i) {
        GetClock().Sleep(RepetitionDelay);
        response = Identify();
        reported |= response.status.deviceStatus;
    }
    if (response.status.IsAnswerLost())
        m_error = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
    if (!CompareIdentification(response.data))
        return std::nullopt;
    m_answeringDevice = ReadDeviceId(response.data);
    NoteAnswer(reported);
    m_error = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString(); // if it stops answering
    return m_answeringDevice;
} catch (...) {
    m_error = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
    LogCurrentException(u"");
    return std::nullopt;
}

void CHARTIdentificationService::NoteAnswer(std::uint8_t deviceStatus)
{
    m_lastAnswer = GetClock().Now();
    constexpr std::uint8_t coldStart = 0x20;
    if ((deviceStatus & coldStart) == 0)
        return;
    m_restarts.push_back(m_answeringDevice);
    ++m_interruptionCount;
    if (IsSameDevice(m_answeringDevice, m_deviceId))
        m_onRestart();
}

int CHARTIdentificationService::GetRestartCount(const DeviceId& device) const
{
    const auto isSame = [&](const DeviceId& restarted) { return IsSameDevice(restarted, device); };
    return static_cast<int>(std::ranges::count_if(m_restarts, isSame));
}

HartResponse CHARTIdentificationService::Identify()
{
    constexpr std::uint8_t readUniqueIdentifier = 0;
    // The channel asks the device when it connects, and so hears of a restart instead of us. A lost answer has counted
    // already.
    if (!m_hartAccess.IsConnected() && !m_isDeviceLost)
        ++m_interruptionCount;
    const CAutoHARTAccessRelease ownership(m_hartAccess, 10s);
    try {
        return m_hartAccess.DataExchange(readUniqueIdentifier, {});
    } catch (...) {
        // The channel may have forgotten the connection. It would then refuse everything until there is a new one.
        if (m_hartAccess.IsConnected())
            m_hartAccess.Abort();
        throw;
    }
}

bool CHARTIdentificationService::CompareIdentification(std::span<const std::uint8_t> response)
{
    if (response.empty())
        return false;

    CBinaryData data;
    data.SetData(response);
    const DeviceIdentification found = {.manufacturer = data[1], .deviceType = data[2], .deviceRevision = data[5]};
    if (found == m_expected)
        return true;
    m_hasOtherTypeAnswered = true;
    m_error =
        Format(GetLanguageText(TextKey{u"ERROR_MISMATCH_COMMAND_0"}), m_expected.manufacturer, m_expected.deviceType,
               m_expected.deviceRevision, found.manufacturer, found.deviceType, found.deviceRevision);
    return false;
}
