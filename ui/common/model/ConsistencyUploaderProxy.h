#pragma once

#include "interfaces/UpdateUI.h"

#include <cstdint>
#include <string>

class CoreAccess;
class CUIController;
class ITextResource;

/// What the end and the pauses of a consistency upload mean for the edit model.
class IConsistencyUploadOwner
{
public:
    virtual ~IConsistencyUploadOwner() = default;
    virtual void EnableToolbar(bool enable) = 0;
    /// Builds the shown view anew.
    virtual void ReloadLayout() = 0;
    virtual void RebuildViews() = 0;
    virtual void RestoreUserInterface() = 0;
    /// The online data are those of the device now.
    virtual void OnUploadSucceeded() {}
};

/// Shows the identity check and the upload by which the core makes sure of the device, and locks the views meanwhile.
class CConsistencyUploaderProxy
{
public:
    explicit CConsistencyUploaderProxy(IConsistencyUploadOwner& owner) : m_owner(owner) {}
    void Init(CUIController& controller, const CoreAccess& core, const ITextResource& texts);

    bool IsIdle() const { return m_state == State::Idle; }

    /// The core doesn't know the connected device yet, or not its values.
    bool IsNeeded() const;
    /// The core is about to check the device.
    void Expect();
    /// Returns whether the notification was about the upload.
    bool UpdateUI(UpdateCode code, const std::u16string& text);

    /// The view that the user has chosen last. It is shown again at the end.
    void SetViewToRestore(std::int32_t viewId) { m_viewToRestore = viewId; }
    void RestoreView();

private:
    enum class State
    {
        Idle,
        Started,
        InProgress,
    };
    enum class OwedRefresh
    {
        None,
        Layout,
        AllViews,
    };

    void Lock();
    void ShowText(std::u16string_view key) const;
    void OnUploadEnded(const std::u16string& result);
    void ReportFailure() const;
    void Finish();

    IConsistencyUploadOwner& m_owner;
    CUIController* m_controller = nullptr;
    const CoreAccess* m_core = nullptr;
    const ITextResource* m_texts = nullptr;
    State m_state = State::Idle;
    OwedRefresh m_owedRefresh = OwedRefresh::None;
    std::int32_t m_viewToRestore = 0;
};
