#pragma once

#include "device_model/services/IIdentificationService.h"
#include "interfaces/HartAccess.h"
#include "runtime/LanguageSupport.h"

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

/// Only the worker thread may use it, except for `IsDeviceLost`.
class CHARTIdentificationService final : public IIdentificationService
{
public:
    explicit CHARTIdentificationService(IHartAccess& hartAccess) : m_hartAccess(hartAccess) {}

    void SetExpectedIdentification(const DeviceIdentification& expected) override { m_expected = expected; }
    bool IsExpectedDeviceTypeConnected() override;
    bool TakeExchange() override { return std::exchange(m_isExchanged, false); }
    DeviceId GetDeviceId() const override { return m_deviceId; }
    std::optional<DeviceId> FindExpectedDevice() override;
    bool IsSameDeviceConnected() override;
    bool IsDeviceKept(std::chrono::milliseconds longestPause) override;
    void NoteLostAnswer() override;
    bool IsDeviceLost() const override { return m_isDeviceLost; }
    void NoteAnswer(std::uint8_t deviceStatus) override;
    int GetRestartCount(const DeviceId& device) const override;
    int GetInterruptionCount() const override { return m_interruptionCount; }
    void SetRestartHandler(std::function<void()> handler) override { m_onRestart = std::move(handler); }
    bool HasOtherTypeAnswered() const override { return m_hasOtherTypeAnswered; }
    std::u16string GetIdentificationError() const override { return m_error; }

private:
    std::optional<DeviceId> AskDevice();
    HartResponse Identify();
    bool CompareIdentification(std::span<const std::uint8_t> response);

    IHartAccess& m_hartAccess;
    DeviceIdentification m_expected;
    DeviceId m_deviceId;
    /// This device has answered the last question.
    DeviceId m_answeringDevice;
    std::chrono::milliseconds m_lastAnswer{};
    /// Holds the id of the device once for each restart.
    std::vector<DeviceId> m_restarts;
    int m_interruptionCount = 0;
    std::function<void()> m_onRestart = [] {};
    bool m_isExchanged = false;
    /// The last check found another device, or none, or a command got no answer since.
    std::atomic<bool> m_isDeviceLost = false;
    bool m_hasOtherTypeAnswered = false;
    std::u16string m_error = GetLanguageText(TextKey{u"ERROR_IDENTIFICATION"}).ToString();
};
