#include "device_model/services/HARTIdentificationService.h"

#include "device_model/services/HartConnection.h"
#include "platform/text/Format.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"
#include "runtime/BinaryData.h"
#include "runtime/LanguageSupport.h"

using namespace std::chrono_literals;

bool CHARTIdentificationService::IsExpectedDeviceTypeConnected()
try {
    HartResponse response = Identify();
    // A device that reports an error identifies itself all the same, unless it was too busy to.
    for (int i = 0; i < MaximumRepetitions && response.status.IsBusy() && response.data.empty(); ++i) {
        GetClock().Sleep(RepetitionDelay);
        response = Identify();
    }
    m_deviceStatus = response.status.deviceStatus;
    return CompareIdentification(response.data);
} catch (...) {
    m_error = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
    LogCurrentException(u"");
    return false;
}

HartResponse CHARTIdentificationService::Identify()
{
    constexpr std::uint8_t readUniqueIdentifier = 0;
    const CAutoHARTAccessRelease ownership(m_hartAccess, m_parameters, 10s);
    return m_hartAccess.DataExchange(readUniqueIdentifier, {});
}

bool CHARTIdentificationService::CompareIdentification(std::span<const std::uint8_t> response)
{
    if (response.empty()) {
        m_error = GetLanguageText(TextKey{u"ERROR_IDENTIFICATION"}).ToString();
        return false;
    }

    CBinaryData data;
    data.SetData(response);
    const DeviceIdentification found = {.manufacturer = data[1], .deviceType = data[2], .deviceRevision = data[5]};
    if (found == m_expected)
        return true;
    m_error =
        Format(GetLanguageText(TextKey{u"ERROR_MISMATCH_COMMAND_0"}), m_expected.manufacturer, m_expected.deviceType,
               m_expected.deviceRevision, found.manufacturer, found.deviceType, found.deviceRevision);
    return false;
}
