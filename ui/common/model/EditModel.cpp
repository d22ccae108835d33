/*
 * Carries events and core notifications to the handlers of a derived edit model and brings the
 * status area up to date after each of them. HandleEvent and UpdateUI log what a handler throws,
 * so UpdateAreas still runs afterwards. Handlers mark stale views through SetOutdated, and
 * UpdateUI rebuilds them once the model isn't busy, so a mark set by an event waits for the next
 * notification. Init must come first, since the areas and texts are reached through the stored
 * context.
 */
#include "ui/common/model/EditModel.h"

#include "interfaces/ui/PropertyNames.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/IdentificationArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <algorithm>
#include <utility>

namespace {

CStatusArea::ViewsState ShownState(DataState worst)
{
    switch (worst) {
    case DataState::NotAvailable:
        return CStatusArea::ViewsState::Insecure;
    case DataState::SemanticError:
        return CStatusArea::ViewsState::Invalid;
    case DataState::Modified:
        return CStatusArea::ViewsState::Modified;
    default:
        return CStatusArea::ViewsState::None;
    }
}

constexpr std::size_t mostRecentViews = 20;
constexpr std::size_t keptViews = 5;

} // namespace

void CEditModelBase::Init(const EditModelContext& context)
{
    m_context.emplace(context);
    m_baseServices = context.dtm.Query<IDTMBaseServices>();
}

// Lets go of the core but keeps the rest of the context, so GetController still works for late
// calls, while GetBaseServices throws. It can also be called without Init.
void CEditModelBase::Shutdown()
{
    m_baseServices = nullptr;
    if (m_context)
        m_context->dtm = nullptr;
}

bool CEditModelBase::HandleEvent(CUIEventBase& event)
{
    // Comes before the handler, because CloseBy may set m_closedBy while this event is processed.
    if (dynamic_cast<const CValueEvent*>(&event) || dynamic_cast<const CActionEvent*>(&event))
        m_closedBy.reset();
    bool isHandled = false;
    try {
        isHandled = ProcessEvent(event);
    } catch (...) {
        LogCurrentException(u"");
    }
    UpdateAreas();
    return isHandled;
}

void CEditModelBase::UpdateUI(UpdateCode code, const std::u16string& text)
{
    try {
        ProcessNotification(code, text);
        // The mark is cleared before Refresh runs. So a SetOutdated made during Refresh is kept,
        // and a Refresh that throws isn't repeated with the next notification.
        if (m_outdated != Outdated::Nothing && !IsBusy())
            Refresh(std::exchange(m_outdated, Outdated::Nothing));
    } catch (...) {
        LogCurrentException(u"");
    }
    UpdateAreas();
}

bool CEditModelBase::IsEditAllowed() const
{
    return GetController().GetUserLevel() != u"observer" && GetController().IsDataSetLocked();
}

void CEditModelBase::UpdateAreas()
{
    DataState worst = DataState::Normal;
    // Relies on DataState being ordered from best to worst. Without views, Normal remains and the
    // status area gets None.
    for (const auto& [id, view] : GetController().GetViews())
        worst = std::max(worst, view->GetViewState());
    GetController().GetStatusArea().SetDataState(ShownState(worst));
}

std::u16string CEditModelBase::GetText(std::u16string_view key) const
{
    return GetContext().texts.GetText(key);
}

void CEditModelBase::ShowDevice(const CoreAccess& core) const
{
    CIdentificationArea& area = GetController().GetIdentificationArea();
    area.SetLogoFile(core.GetTextProperty(Ui::Property::CompanyLogoPath));
    area.SetDevicePictureFile(core.GetTextProperty(Ui::Property::DeviceImagePath));
    area.SetDeviceDescription(core.GetTextProperty(Ui::Property::DeviceCategory));
    area.SetManufacturer(core.GetTextProperty(Ui::Property::Manufacturer));
    area.SetLogoLink(core.GetTextProperty(Ui::Property::CompanyHomePageURL));
}

void CEditModelBase::AddEndActions() const
{
    constexpr std::pair<std::int32_t, TextKey> actions[] = {
        {OkAction, TextKey{u"BUTTON_LABEL_OK"}},
        {CancelAction, TextKey{u"BUTTON_LABEL_CANCEL"}},
        {ApplyAction, TextKey{u"BUTTON_LABEL_APPLY"}},
    };
    CActionArea& area = GetController().GetActionArea();
    for (const auto& [id, key] : actions) {
        // Tries to rename an existing button first, so that a repeated call doesn't add a second
        // one.
        if (!area.SetActionText(GetText(key), id))
            area.AddActionButton(id, GetText(key), CActionArea::Side::Right, true);
    }
}

void CEditModelBase::CloseBy(WindowAction button)
{
    m_closedBy = button;
    RequestClose();
}

// The context is read when the posted call runs. After a Shutdown in between, it throws instead of
// asking the frame.
void CEditModelBase::RequestClose() const
{
    GetController().GetDispatcher().Post(
        [this] { ThrowIfFailed(GetBaseServices().CloseRequest(GetContext().invokeId)); });
}

// The twentieth different view triggers the removal: of views 1 to 20, opened in turn, 16 to 20
// stay. The next removal then comes with the fifteenth new view. The view just opened is in front,
// so it is never among those removed.
void CEditModelBase::RememberView(std::int32_t viewId)
{
    std::erase(m_recentViews, viewId);
    m_recentViews.push_front(viewId);
    if (m_recentViews.size() < mostRecentViews)
        return;
    for (; m_recentViews.size() > keptViews; m_recentViews.pop_back())
        GetController().RemoveView(m_recentViews.back());
}

IDTMBaseServices& CEditModelBase::GetBaseServices() const
{
    return m_baseServices ? *m_baseServices.Get() : throw ComError(E_POINTER);
}
