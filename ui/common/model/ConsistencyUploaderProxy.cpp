#include "ui/common/model/ConsistencyUploaderProxy.h"

#include "interfaces/ui/PropertyNames.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/UIController.h"

void CConsistencyUploaderProxy::Init(CUIController& controller, const CoreAccess& core, const ITextResource& texts)
{
    m_controller = &controller;
    m_core = &core;
    m_texts = &texts;
}

void CConsistencyUploaderProxy::ShowText(std::u16string_view key) const
{
    m_controller->GetStatusArea().SetText(m_texts->GetText(key));
}

bool CConsistencyUploaderProxy::IsNeeded() const
{
    const auto isTrue = [this](std::u16string_view property) {
        const std::u16string answer = m_core->GetTextProperty(property);
        return answer.empty() || CConversions::to_bool(answer);
    };
    return isTrue(Ui::Property::IsIdentityCheckNeeded) || isTrue(Ui::Property::IsConsistencyUploadNeeded);
}

void CConsistencyUploaderProxy::Expect()
{
    if (!IsIdle())
        return;
    m_isAwaited = true;
    ShowText(TextKey{u"ONLINE_CONSISTENCY_LOADING"});
}

void CConsistencyUploaderProxy::Begin(std::u16string_view textKey)
{
    m_isRunning = true;
    m_controller->GetStatusArea().ShowProgress(true);
    m_controller->GetStatusArea().SetProgressPos(0);
    ShowText(textKey);
}

bool CConsistencyUploaderProxy::UpdateUI(UpdateCode code, const std::u16string& text)
{
    CStatusArea& status = m_controller->GetStatusArea();
    switch (code) {
    case UpdateCode::ConsistencyCheckStarted:
        status.SetProgressRange(0, 100);
        Begin(TextKey{u"ONLINE_CONSISTENCY_START"});
        return true;
    case UpdateCode::ConsistencyCheckProgress:
        m_isRunning = true;
        status.SetProgressPos(static_cast<std::int32_t>(TextToULong(text)));
        ShowText(TextKey{u"ONLINE_CONSISTENCY_INPROGRESS"});
        return true;
    case UpdateCode::ConsistencyCheckFinished:
        OnUploadEnded(text);
        return true;
    case UpdateCode::IdentityCheckStarted:
        Begin(TextKey{u"ONLINE_CHECKING_IDENTITY_START"});
        return true;
    case UpdateCode::IdentityCheckFinished:
        status.SetProgressPos(100);
        ShowText(text == u"2" ? TextKey{u"ONLINE_CONSISTENCY_FAILURE"} : TextKey{u"ONLINE_CHECKING_IDENTITY_END"});
        Finish();
        return true;
    default:
        return false;
    }
}

void CConsistencyUploaderProxy::OnUploadEnded(const std::u16string& result)
{
    if (result == u"success") {
        ShowText(TextKey{u"ONLINE_CONSISTENCY_SUCCESS"});
        m_owner.OnUploadSucceeded();
    } else if (result == u"error") {
        ShowText(TextKey{u"ONLINE_CONSISTENCY_FAILURE"});
        ReportFailure();
    }
    Finish();
}

void CConsistencyUploaderProxy::ReportFailure() const
{
    // The check must end even if showing the message fails.
    try {
        const std::u16string message = m_texts->GetText(TextKey{u"ERROR_CREATING_ONLINE_CONSISTENCY"});
        m_core->ShowMessage(Fdt::MessageType::Exclamation, m_texts->GetText(TextKey{u"ONLINEUI_MSGBOX_TITLE"}),
                            message);
        m_core->ManageEditSession(EditSessionAction::ReportUploadFailure, message);
    } catch (...) {
        LogCurrentException(u"");
    }
}

void CConsistencyUploaderProxy::Finish()
{
    m_isAwaited = false;
    m_isRunning = false;
    m_controller->GetStatusArea().ShowProgress(false);
    RestoreView();
}

void CConsistencyUploaderProxy::RestoreView()
{
    m_owner.RestoreUserInterface();
    CNavigationArea& navigation = m_controller->GetNavigationArea();
    if (!m_controller->GetView(m_viewToRestore) || !navigation.SelectByViewId(m_viewToRestore))
        navigation.Select(navigation.GetFirstItem());
}
