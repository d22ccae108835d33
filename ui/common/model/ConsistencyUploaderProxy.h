#pragma once

#include "interfaces/UpdateUI.h"

#include <cstdint>
#include <string>

class CoreAccess;
class CUIController;
class ITextResource;

/// Lets the edit model react to a consistency upload.
class IConsistencyUploadOwner
{
public:
    virtual ~IConsistencyUploadOwner() = default;
    virtual void RestoreUserInterface() = 0;
    /// Called when the online data match the device.
    virtual void OnUploadSucceeded() {}
};

/// Shows the progress while the core identifies the device and reads its data.
class CConsistencyUploaderProxy
{
public:
    explicit CConsistencyUploaderProxy(IConsistencyUploadOwner& owner) : m_owner(owner) {}
    void Init(CUIController& controller, const CoreAccess& core, const ITextResource& texts);

    /// The user has to wait for the check that runs.
    bool IsRunning() const { return m_isRunning; }
    /// From the moment that a check is expected until its end. The user can go on until it runs.
    bool IsAwaited() const { return m_isAwaited; }
    bool IsIdle() const { return !m_isAwaited && !m_isRunning; }

    /// Returns whether the core still has to identify the device or read its values.
    bool IsNeeded() const;
    /// Call it when the core is about to check the device.
    void Expect();
    /// Returns whether the notification was about the upload.
    bool UpdateUI(UpdateCode code, const std::u16string& text);

    /// Sets the view that is shown again at the end.
    void SetViewToRestore(std::int32_t viewId) { m_viewToRestore = viewId; }
    void RestoreView();

private:
    void Begin(std::u16string_view textKey);
    void ShowText(std::u16string_view key) const;
    void OnUploadEnded(const std::u16string& result);
    void ReportFailure() const;
    void Finish();

    IConsistencyUploadOwner& m_owner;
    CUIController* m_controller = nullptr;
    const CoreAccess* m_core = nullptr;
    const ITextResource* m_texts = nullptr;
    bool m_isAwaited = false;
    bool m_isRunning = false;
    std::int32_t m_viewToRestore = 0;
};
