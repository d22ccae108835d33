#pragma once

#include "ui/common/model/ConsistencyUploaderProxy.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/EditModel.h"

namespace Compare {

class CMainView;

/// Runs valve tests and compares their answers with a baseline, all on one page.
class CEditModel : public CEditModelBase, private IConsistencyUploadOwner
{
public:
    CEditModel();

    void OnInitialized() override;
    void Shutdown() override;
    bool CanClose() override;

protected:
    bool ProcessEvent(CUIEventBase& event) override;
    void ProcessNotification(UpdateCode code, const std::u16string& text) override;
    bool IsBusy() const override { return !m_consistency.IsIdle(); }
    void Refresh(Outdated) override { ShowInstance(); }

    bool OnAction(CActionEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
    bool OnValueEntered(CValueEvent& event) override;

private:
    // IConsistencyUploadOwner
    void OnDeviceReady() override;

    void ShowInstance();
    void OnDeviceState(std::u16string_view state);
    CMainView& GetMainView() const;

    CoreAccess m_core;
    CConsistencyUploaderProxy m_consistency;
};

} // namespace Compare
