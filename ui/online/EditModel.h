#pragma once

#include "ui/common/model/ConsistencyUploaderProxy.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/model/MethodProxy.h"
#include "ui/common/model/ParameterDescription.h"
#include "ui/common/shell/LayoutDescriptionParser.h"
#include "ui/online/EditSession.h"
#include "ui/online/PageValues.h"

#include <memory>
#include <optional>

class CApplicationViewBase;

namespace Online {

class CCustomViewBase;

/// Reads the values of the shown view from the device, writes the applied changes, and runs methods.
class CEditModel : public CEditModelBase, public ICustomViewFactory, private IConsistencyUploadOwner
{
public:
    CEditModel();
    ~CEditModel() override;

    // IUIEditModel
    void OnInitialized() override;
    void Shutdown() override;
    void UpdateUI(UpdateCode code, const std::u16string& text) override;
    bool IsEditAllowed() const override;
    bool HasEditRight() const override;
    bool CanClose() override;
    void UpdateDataSetState(std::int32_t viewId) override;

    // ICustomViewFactory
    std::unique_ptr<CApplicationViewBase> CreateCustomView(std::int32_t viewId, const Xml::Node& element) override;

protected:
    bool ProcessEvent(CUIEventBase& event) override;
    void ProcessNotification(UpdateCode code, const std::u16string& text) override;
    bool IsBusy() const override { return m_methods.IsRunning() || m_consistency.IsRunning(); }
    void Refresh(Outdated outdated) override;
    void UpdateAreas() override;

    // IUIEventCallback
    bool OnAction(CActionEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewChanging(CViewChangingEvent& event) override;
    bool OnValueEntered(CValueEvent& event) override;

private:
    /// Whether the shown view has to be refreshed after an event.
    enum class Page
    {
        IsOutdated,
        IsUpToDate,
    };

    // IConsistencyUploadOwner
    void RestoreUserInterface() override;

    static bool NeedsDevice(const CUIEventBase& event);
    void OnDTMInfo(const std::u16string& text);
    std::u16string ReadState() const;
    void StartConsistencyCheck();

    void RefreshCurrentView();
    bool MayLeave(const CApplicationViewBase& view);
    bool HasEntries(const CApplicationViewBase& view) const;
    bool MayLoseEntries(const CApplicationViewBase& view);
    bool IsOnline() const;
    bool CanWrite() const;
    bool IsMethodRunning() const;
    void CloseDiscardingEdits();
    Fdt::PressedButton Ask(std::u16string_view key, Fdt::MessageButtons buttons,
                           Fdt::DefaultButton defaultButton) const;

    void SetUpUserInterface(std::u16string_view layout);
    void SetUpToolbar();
    void ReloadLayout();
    void Rebuild(Outdated outdated);
    CCustomViewBase* GetCurrentCustomView() const;

    CoreAccess m_core;
    CParameterDescriptionFactory m_descriptions{m_core};
    CMethodProxy m_methods;
    CConsistencyUploaderProxy m_consistency;
    // These exist once the user interface has started.
    std::optional<CEditSession> m_session;
    std::optional<CPageValues> m_values;

    Page m_page = Page::IsOutdated;
    /// The view whose values the device has prepared for editing.
    std::optional<std::int32_t> m_preparedView;
    std::unique_ptr<CApplicationViewBase> m_keptView;
    std::optional<bool> m_isNavigationHidden;
    bool m_isRebuilding = false;
    /// Current events come from a notification, not from the user.
    bool m_isNotified = false;
};

} // namespace Online
