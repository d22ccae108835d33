#pragma once

#include "interfaces/UpdateUI.h"

#include <QTimer>
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class CoreAccess;
class CUIController;
class ITextResource;

/// Lets the edit model react to a consistency upload.
class IConsistencyUploadOwner
{
public:
    virtual ~IConsistencyUploadOwner() = default;
    virtual void RestoreUserInterface() {}
    /// Called when the device is there and the online data match it.
    virtual void OnDeviceReady() {}
};

/// Makes the core identify the device and read its data, and shows the progress.
///
/// A window needs the device as long as it is open. When the device doesn't answer, the window tries again and again.
class CConsistencyUploaderProxy
{
public:
    /// Tells who wants the device. When the user does, he is told of each failure. When a window does, he is told only
    /// of the first.
    enum class Requester
    {
        Window,
        User,
    };

    explicit CConsistencyUploaderProxy(IConsistencyUploadOwner& owner);
    void Init(CUIController& controller, const CoreAccess& core, const ITextResource& texts);

    /// Returns whether a check runs, so that the user has to wait.
    bool IsRunning() const { return m_isRunning; }
    /// Returns whether a check is expected or runs. The user can go on until it runs.
    bool IsAwaited() const { return m_isAwaited; }
    bool IsIdle() const { return !m_isAwaited && !m_isRunning; }

    /// Returns whether the core still has to identify the device or read its values.
    bool IsNeeded() const;
    /// Makes the core connect, if necessary, and check the device. Attempts are at least a few seconds apart, so that a
    /// device that doesn't answer isn't called all the time.
    void Request(Requester requester);
    /// Takes the core's name of a new state. A window looks for a lost device by itself.
    void OnDeviceState(std::u16string_view state);
    /// Shows that the window waits for the check that it has requested.
    void Expect();
    /// Returns whether the notification was about the upload.
    bool UpdateUI(UpdateCode code, const std::u16string& text);

    /// Sets the view that is shown again at the end.
    void SetViewToRestore(std::int32_t viewId) { m_viewToRestore = viewId; }
    void RestoreView();

private:
    void RequestLater();
    void StartPause();
    void ContinuePause();
    void RequestWhatIsOwed();
    void Begin(std::u16string_view textKey);
    void ShowText(std::u16string_view key) const;
    void OnIdentityCheckEnded(bool isExpected);
    void OnUploadEnded(const std::u16string& result);
    void ReportFailure() const;
    void Finish();

    IConsistencyUploadOwner& m_owner;
    CUIController* m_controller = nullptr;
    const CoreAccess* m_core = nullptr;
    const ITextResource* m_texts = nullptr;
    QTimer m_pause;
    std::chrono::milliseconds m_endOfPause{};
    /// Names who waits for the end of the pause, if anybody does.
    std::optional<Requester> m_owed;
    bool m_isAwaited = false;
    bool m_isRunning = false;
    std::int32_t m_viewToRestore = 0;
};
