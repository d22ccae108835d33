#include "ui/online/PageValues.h"

#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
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
void PrepareViewData(const Xml::Document& answer, const CApplicationViewBase& view)
{
    std::set<std::u16string> storedTags;
    for (const auto& [id, control] : view.GetControls()) {
        if (control->IsShowInstanceDatasetIcon())
            storedTags.insert(control->GetTag());
    }
    for (Xml::Node element : answer.SelectNodes(u"//ControlData")) {
        // Pictures, buttons and unknown ids have no parameter.
        const std::u16string parameterId(element.GetAttribute(Ui::Attribute::ParameterId));
        if (parameterId.empty())
            continue;
        const std::u16string_view handling = element.GetAttribute(Ui::Attribute::Handling);
        if (handling == u"ParameterHandlingWrite") {
            element.SetAttribute(Ui::Attribute::Enabled, 1);
        } else if (handling == u"ParameterHandlingNone") {
            element.SetAttribute(Ui::Attribute::Available, 1);
        } else {
            if (storedTags.contains(parameterId))
                continue;
            if (element.FindAttribute(Ui::Attribute::Enabled))
                element.SetAttribute(Ui::Attribute::Enabled, 0);
        }
        // An entered value never counts as outdated before it is applied.
        if (element.GetAttribute(Ui::Attribute::Modified) == u"1")
            element.SetAttribute(Ui::Attribute::Available, 1);
        // The tag belongs to the stored data set.
        if (parameterId == u"1")
            element.SetAttribute(Ui::Attribute::Enabled, 0);
    }
}

std::vector<std::int32_t> FindLiveParameters(const Xml::Document& answer)
{
    std::vector<std::int32_t> ids;
    for (const Xml::Node& id : answer.SelectNodes(u"//*[@refreshing='1']/@parameterID")) {
        if (const auto parameterId = ParseNumber<std::int32_t>(id.Value()))
            ids.push_back(parameterId.value);
    }
    return ids;
}

} // namespace

CPageValues::CPageValues(CUIController& controller, const CoreAccess& core, const CConsistencyUploaderProxy& upload)
    : m_controller(controller), m_core(core), m_upload(upload)
{
    // Each tick posts a task, unless the last one is still waiting.
    QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [this] {
        if (!std::exchange(m_isReadQueued, true))
            m_controller.GetDispatcher().Post([this] { ReadLiveValues(); });
    });
    m_timer.setInterval(defaultReadPeriod);
    try {
        if (const auto period = ToNumber<std::int32_t>(m_core.GetProperty(Ui::Property::CyclicTimeInterval));
            period > 0)
            m_timer.setInterval(period);
    } catch (const ComError&) {
        // Keep the default period.
    }
}

std::u16string CPageValues::Show()
{
    const CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!view)
        return {};
    std::u16string controls = view->BuildListOfControls();
    if (const Xml::Document answer = Xml::Parse(m_core.GetViewData(controls)).document) {
        PrepareViewData(answer, *view);
        m_liveParameters = FindLiveParameters(answer);
        m_controller.SetControlData(view->GetViewId(), answer.DocumentElement().ToXml());
    }
    return controls;
}

void CPageValues::Read()
{
    const CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!view)
        return;
    // Several controls can show bits of one parameter. Skip changed ones, as reading would overwrite the user's entry.
    std::set<std::int32_t> ids;
    for (const auto& [controlId, control] : view->GetControls()) {
        if (control->IsShowInstanceDatasetIcon() || control->IsModified())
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
        return;
    for (const std::int32_t id : m_liveParameters)
        m_core.RequestParameterRead(id);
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
    if (const Xml::Document description = Xml::Parse(m_core.GetParameterDescription(id.value)).document) {
        PrepareViewData(description, *view);
        m_controller.SetControlData(view->GetViewId(), description.DocumentElement().ToXml());
    }
}

} // namespace Online
