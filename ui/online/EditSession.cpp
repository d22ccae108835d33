#include "ui/online/EditSession.h"

#include "runtime/LanguageSupport.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/UIController.h"

#include <utility>

using namespace std::chrono_literals;

namespace Online {

CEditSession::CEditSession(CUIController& controller, const CoreAccess& core) : m_controller(controller), m_core(core)
{
    m_pause.setSingleShot(true);
    m_pause.setInterval(5000ms);
    QObject::connect(&m_pause, &QTimer::timeout, &m_pause, [this] {
        if (std::exchange(m_isOpeningOwed, false))
            m_controller.GetDispatcher().Post([this] { Open(); });
    });
}

void CEditSession::Start(std::u16string_view state)
{
    m_isOnline = state == u"Online";
    Open();
}

void CEditSession::Open()
{
    m_isOpeningOwed = m_pause.isActive();
    if (m_isOpeningOwed)
        return;
    m_pause.start();
    m_core.ManageEditSession(EditSessionAction::CheckConsistency);
}

void CEditSession::SetState(std::u16string_view state)
{
    m_isOnline = state == u"Online";
    if (m_isOnline)
        m_isOpeningOwed = false;
    else if (state == u"CommunicationSet")
        Open();
}

void CEditSession::Apply()
{
    // This comes first, so that nothing stays locked when it fails.
    m_core.ManageEditSession(EditSessionAction::Commit);
    m_isApplying = true;
    m_controller.GetStatusArea().SetText(
        m_controller.GetTextResource().GetText(TextKey{u"applyModifiedParameters_label"}));
}

void CEditSession::ShowProgress(UpdateCode code, const std::u16string& text)
{
    CStatusArea& status = m_controller.GetStatusArea();
    const auto number = static_cast<std::int32_t>(TextToULong(text));
    if (code == UpdateCode::WritingProgress)
        return status.SetProgressPos(number);
    if (code == UpdateCode::WritingStarted) {
        status.SetProgressRange(0, number);
        status.SetProgressPos(0);
        return status.ShowProgress(true);
    }
    m_isApplying = false;
    status.ShowProgress(false);
    status.SetText({});
}

void CEditSession::Discard()
{
    m_core.ManageEditSession(EditSessionAction::Cancel);
}

} // namespace Online
