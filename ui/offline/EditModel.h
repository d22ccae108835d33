#pragma once

#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/model/MethodProxy.h"
#include "ui/common/model/ParameterDescription.h"

namespace Offline {

/// Edits the stored data set. The core keeps what the user changes until he applies it.
class CEditModel : public CEditModelBase
{
public:
    void OnInitialized() override;
    void Shutdown() override;
    void UpdateUI(UpdateCode code, const std::u16string& text) override;
    /// Returns false during a transfer, too, as it discards all unapplied changes.
    bool IsEditAllowed() const override;
    bool CanClose() override;

protected:
    bool ProcessEvent(CUIEventBase& event) override;
    void ProcessNotification(UpdateCode code, const std::u16string& text) override;
    bool IsBusy() const override { return m_methods.IsRunning() || m_isTransferring; }
    void Refresh(Outdated outdated) override;
    void UpdateAreas() override;

    bool OnAction(CActionEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewChanging(CViewChangingEvent& event) override;
    bool OnValueEntered(CValueEvent& event) override;

private:
    void RebuildViews();
    void ReloadActiveView();
    void UpdateNavigationStates();
    void SetTransferring(bool isTransferring);
    void RefreshView(std::int32_t viewId);

    /// Returns whether the shown page has a wrong value, which can't be stored.
    bool IsBlocked() const;
    void ApplyChanges();
    /// Asks what to do with unsaved changes. Returns whether the window may close.
    bool EndEdits();
    void Refuse(std::u16string_view key);
    Fdt::PressedButton Ask(std::u16string_view key, Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton);

    CoreAccess m_core;
    CParameterDescriptionFactory m_descriptions{m_core};
    CMethodProxy m_methods;
    /// Parameters are being read from the device or written to it.
    bool m_isTransferring = false;
};

} // namespace Offline
