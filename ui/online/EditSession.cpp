#include "ui/online/EditSession.h"

#include "interfaces/ui/PropertyNames.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/UIController.h"

namespace Online {

void CEditSession::Apply()
{
    // This comes first, so that nothing stays locked when it fails.
    m_core.ManageEditSession(EditSessionAction::Commit);
    m_isApplying = true;
    const bool mustWait = CConversions::to_bool(m_core.GetTextProperty(Ui::Property::IsDeviceBusy));
    ShowText(mustWait ? TextKey{u"changesWait_label"} : TextKey{u"applyModifiedParameters_label"});
}

void CEditSession::ShowText(std::u16string_view key) const
{
    m_controller.GetStatusArea().SetText(m_controller.GetTextResource().GetText(key));
}

void CEditSession::ShowProgress(UpdateCode code, const std::u16string& text)
{
    CStatusArea& status = m_controller.GetStatusArea();
    const auto number = static_cast<std::int32_t>(TextToULong(text));
    if (code == UpdateCode::WritingProgress)
        return status.SetProgressPos(number);
    if (code == UpdateCode::WritingStarted) {
        ShowText(TextKey{u"applyModifiedParameters_label"});
        status.SetProgressRange(0, number);
        status.SetProgressPos(0);
        return status.ShowProgress(true);
    }
    m_isApplying = false;
    status.ShowProgress(false);
    status.SetText({});
}

void CEditSession::DiscardEntries()
{
    m_core.ManageEditSession(EditSessionAction::ConfirmClose);
}

void CEditSession::Cancel()
{
    m_core.ManageEditSession(EditSessionAction::Cancel);
}

} // namespace Online
