#pragma once

#include "ui/common/model/ConsistencyUploaderProxy.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/model/MethodProxy.h"
#include "ui/common/views/LayoutDescriptionParser.h"

#include <QTimer>
#include <vector>

class CApplicationViewBase;

namespace Online {

class CCustomViewBase;

/// Shows the device: reads what the shown view needs, writes what the user has applied, and runs methods.
class CEditModel : public CEditModelBase, public ICustomViewFactory, private IConsistencyUploadOwner
{
public:
    CEditModel();
    ~CEditModel() override;

    // IUIEditModel
    void OnInitialized() override;
    void Shutdown() override;
    bool HandleEvent(CUIEventBase& event) override;
    void UpdateUI(UpdateCode code, const std::u16string& text) override;
    bool IsEditAllowed() const override;
    bool CanClose() override;
    void UpdateDataSetState(std::int32_t viewId) override;
    void EnableToolbarButtons(bool enable) override;

    // ICustomViewFactory
    std::unique_ptr<CApplicationViewBase> CreateCustomView(std::int32_t viewId, const Xml::Node& element) override;

protected:
    // IUIEventCallback
    bool OnAction(CActionEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewChanging(CViewChangingEvent& event) override;
    bool OnBitEnumSet(CBitEnumSetEvent& event) override;
    bool OnComboBoxSet(CComboBoxSetEvent& event) override;
    bool OnTextDataSet(CTextDataSetEvent& event) override;
    bool OnGenericSet(CGenericSetEvent& event) override;
    bool OnOptionSet(COptionSetEvent& event) override;

private:
    /// What becomes of the shown view after an event.
    enum class Page
    {
        IsOutdated,
        IsUpToDate,
    };

    // IConsistencyUploadOwner
    void EnableToolbar(bool enable) override { EnableToolbarButtons(enable); }
    void ReloadLayout() override;
    void RebuildViews() override;
    void RestoreUserInterface() override;

    // The user interface around the views.
    void SetUpUserInterface(std::u16string_view layout);
    void SetUpToolbar();
    void StartConsistencyCheck();
    void RebuildKeepingDeviceView();

    // The connection.
    void OnDTMInfo(const std::u16string& text);
    void OnDeviceState(std::u16string_view state);
    void OpenEditSession();
    bool NeedsDevice(const CUIEventBase& event) const;

    // Values.
    bool SetValue(CValueEvent& event, std::u16string_view value);
    void RefreshCurrentView();
    void RequestReads(const CApplicationViewBase& view) const;
    void OnParameterChanged(const std::u16string& parameterId);
    void ReadRefreshingParameters();
    void ShowApplyProgress(UpdateCode code, const std::u16string& text);

    // The user's decisions.
    void ApplyEdits();
    void DiscardEdits();
    void DiscardView(CViewChangingEvent& event);
    void CloseDiscardingEdits();
    Fdt::PressedButton Ask(std::u16string_view key, Fdt::MessageButtons buttons,
                           Fdt::DefaultButton defaultButton) const;
    void EnableOkAndApply(bool enable);
    void UpdateOkAndApply();

    CCustomViewBase* GetCurrentCustomView() const;

    CoreAccess m_core;
    CMethodProxy m_methods;
    CConsistencyUploaderProxy m_consistency;
    QTimer m_readTimer;
    QTimer m_statusTimer;
    QTimer m_connectTimer;

    std::vector<std::int32_t> m_refreshingParameters;
    /// The shown view of the device, which outlives a rebuild of all views with its curves.
    std::unique_ptr<CApplicationViewBase> m_keptView;

    Page m_page = Page::IsOutdated;
    bool m_isOnline = false;
    bool m_hasOpenedSession = false;
    bool m_isApplying = false;
    bool m_isRebuilding = false;
    bool m_isReadQueued = false;
    /// The user has decided about his edits; nothing more is asked when the control closes.
    bool m_isClosing = false;
    std::optional<bool> m_isNavigationHidden;
};

} // namespace Online
