#include "ui/online/PageValues.h"

#include "interfaces/ui/DeviceIds.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Numbers.h"
#include "runtime/Conversions.h"
#include "ui/common/model/ConsistencyUploaderProxy.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <algorithm>
#include <set>
#include <utility>

using namespace std::chrono_literals;

namespace Online {

namespace {

constexpr auto defaultReadPeriod = 5000ms;

/// Makes write-only values visible and editable, and read-only values not editable.
void PrepareViewData(ViewData& data, const CApplicationViewBase& view)
{
    std::set<std::u16string_view> storedTags;
    for (const auto& [id, control] : view.GetControls()) {
        if (control->IsShowInstanceDatasetIcon())
            storedTags.insert(control->GetTag());
    }
    const std::u16string yes = CConversions::bool_to_string(true);
    const std::u16string no = CConversions::bool_to_string(false);
    const std::u16string pollingAddress = CConversions::long_to_string(Ui::Parameter::PollingAddress);
    for (ControlData& item : data) {
        if (item.parameterId.empty())
            continue;
        if (item.handling == u"ParameterHandlingWrite") {
            item.enabled = yes;
        } else if (item.handling != u"ParameterHandlingNone") {
            if (storedTags.contains(item.parameterId))
                continue;
            if (item.enabled)
                item.enabled = no;
        }
        // An entered value never counts as outdated before it is applied.
        if (item.modified == yes)
            item.available = yes;
        // The frame connects to the device by this address, so no page may change it.
        if (item.parameterId == pollingAddress)
            item.enabled = no;
    }
}

std::vector<std::int32_t> FindLiveParameters(const ViewData& data)
{
    std::vector<std::int32_t> ids;
    for (const ControlData& item : data) {
        const auto parameterId = ParseNumber<std::int32_t>(item.parameterId);
        if (item.refreshing == u"1" && parameterId)
            ids.push_back(parameterId.value);
    }
    return ids;
}

std::chrono::milliseconds GetReadPeriod(const CoreAccess& core)
try {
    const auto period = ToNumber<std::int32_t>(core.GetProperty(Ui::Property::CyclicTimeInterval));
    return period > 0 ? std::chrono::milliseconds(period) : defaultReadPeriod;
} catch (const ComError&) {
    return defaultReadPeriod;
}

} // namespace

CPageValues::CPageValues(CUIController& controller, const CoreAccess& core, const CConsistencyUploaderProxy& upload)
    : m_controller(controller), m_core(core), m_upload(upload)
{
    // Each tick posts a task, unless the last one is still waiting.
    QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [this] {
        if (!std::exchange(m_isReadQueued, true))
            m_controller.GetDispatcher().Post([this] { ReadLiveValues(); });
        else if (m_controller.GetDispatcher().IsHandling()) // The user is being asked something, for example.
            TellOfMissedRead();
    });
    m_timer.setInterval(GetReadPeriod(core));
}

std::u16string CPageValues::Show()
{
    const CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!view)
        return {};
    std::u16string controls = view->BuildListOfControls();
    ViewData data = m_core.GetViewData(controls);
    PrepareViewData(data, *view);
    m_liveParameters = FindLiveParameters(data);
    m_controller.SetControlData(view->GetViewId(), data);
    return controls;
}

void CPageValues::Read()
{
    const CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!view)
        return;
    // Several controls can show bits of one parameter.
    std::set<std::int32_t> ids;
    for (const auto& [controlId, control] : view->GetControls()) {
        if (control->IsShowInstanceDatasetIcon())
            continue;
        if (const auto id = ParseNumber<std::int32_t>(control->GetTag()))
            ids.insert(id.value);
    }
    for (const std::int32_t id : ids)
        m_core.RequestParameterRead(id);
    if (!m_liveParameters.empty())
        m_timer.start();
}

void CPageValues::ReadLiveValues()
{
    m_isReadQueued = false;
    if (!m_upload.IsIdle())
        return TellOfMissedRead();
    // The reads wait until a procedure or a transfer has ended, and the valve may move meanwhile.
    if (CConversions::to_bool(m_core.GetTextProperty(Ui::Property::IsDeviceBusy))) {
        TellOfMissedRead();
        ShowOldValues();
    }
    for (const std::int32_t id : m_liveParameters)
        m_core.RequestParameterRead(id);
}

void CPageValues::ShowOldValues()
{
    const CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!view)
        return;
    for (const std::int32_t id : m_liveParameters) {
        ViewData data = m_core.GetParameterData(id);
        PrepareViewData(data, *view);
        if (!data.empty() && data.front().available == u"0") // A trend would take the others for new values.
            m_controller.SetControlData(view->GetViewId(), data);
    }
}

void CPageValues::TellOfMissedRead()
{
    if (CApplicationViewBase* const view = m_controller.GetActiveView())
        view->OnReadMissed();
}

void CPageValues::StopReading()
{
    m_timer.stop();
    m_core.CancelParameterReads();
}

void CPageValues::ShowParameter(const std::u16string& parameterId)
{
    // Reading one live value updates about fifty parameters, and most of them aren't on the page.
    const CApplicationViewBase* const view = m_controller.GetActiveView();
    const auto id = ParseNumber<std::int32_t>(parameterId);
    if (!view || !id || !view->HasControlWithTag(parameterId))
        return;
    ViewData data = m_core.GetParameterData(id.value);
    PrepareViewData(data, *view);
    m_controller.SetControlData(view->GetViewId(), data);
}

} // namespace Online
