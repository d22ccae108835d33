#include "core/CustomViews.h"

#include "core/DeviceWorker.h"
#include "device_model/DataMethods.h"
#include "device_model/IHistogramDataCallback.h"
#include "device_model/methods/IMethod.h"
#include "framework/LogFailure.h"
#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DeviceIds.h"
#include "interfaces/ui/UserInterfaces.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/MethodNames.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XmlBuilder.h"

#include <algorithm>
#include <utility>
#include <vector>

// Windows know these parameters by their ids.
static_assert(Ui::Parameter::PollingAddress == ParameterIds::polling_address);
static_assert(Ui::Parameter::ActualPosition == ParameterIds::vApValue);
static_assert(Ui::Parameter::Temperature == ParameterIds::vTemp);
static_assert(Ui::Parameter::SetPoint == ParameterIds::vSp);

namespace {

class CHistogramDataCallback final : public IHistogramDataCallback
{
public:
    void AddValues(std::span<const float> xValues, std::span<const float> yValues) override
    {
        for (std::size_t i = 0; i < std::min(xValues.size(), yValues.size()); ++i)
            m_points.emplace_back(xValues[i], yValues[i]);
    }

    std::u16string GetGraphData(std::int32_t viewId) const
    {
        CXmlBuilder builder;
        builder.AddElement(Ui::Element::GraphData);
        builder.SetAttribute(Ui::Attribute::ViewId, viewId);
        builder.AddElement(Ui::Element::Channel1);
        for (const auto& [x, y] : m_points) {
            builder.AddElement(Ui::Element::StepValue);
            builder.SetAttribute(Ui::Attribute::X, CConversions::double_to_string(x));
            builder.SetAttribute(Ui::Attribute::Y, CConversions::double_to_string(y));
            builder.CloseElement();
        }
        return builder.GetXml();
    }

private:
    std::vector<std::pair<float, float>> m_points;
};

/// Does the work with the device method if it is of this kind. Returns whether the work was done. The user is told of a
/// failure.
template <typename Kind, typename Work>
bool UseMethodAs(CDeviceWorker& worker, std::int32_t methodId, const Work& work)
{
    CDevice& device = worker.GetDevice();
    bool isDone = false;
    LogFailure(worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        if (!device.IsCommunicationSet() || !device.IsExpectedDevice())
            return;
        device.GetModel().GetOperations().UseMethod(methodId, [&](IMethod& method) {
            auto* const kind = dynamic_cast<Kind*>(&method);
            if (!kind)
                return;
            try {
                work(*kind, device.GetDataSet(DataSetId::Online));
                isDone = true;
            } catch (const CBaseException& error) {
                worker.GetInstance().GetNotification().SignalError(error.GetErrorText());
                throw;
            }
        });
    });
    return isDone;
}

struct CustomView
{
    std::int32_t viewId;
    /// The method with this id reads what the view shows.
    std::int32_t methodId;
    /// Returns whether the view got its data.
    bool (*refresh)(CDeviceWorker& worker, const CustomView& view);
    UpdateCode dataCode;
    std::u16string_view documentName;
    /// The method with this id clears what the view shows.
    std::int32_t resetMethodId = 0;
};

bool RefreshHistogram(CDeviceWorker& worker, const CustomView& view)
{
    CHistogramDataCallback callback;
    const bool isRead = UseMethodAs<IHistogramReader>(
        worker, view.methodId, [&](auto& reader, IVirtualMemory& dataSet) { reader.ReadHistogram(callback, dataSet); });
    if (isRead)
        worker.GetInstance().GetUIManager().NotifyAllControls(view.dataCode, callback.GetGraphData(view.viewId));
    return isRead;
}

bool RefreshLog(CDeviceWorker& worker, const CustomView& view)
{
    IControlNotifier& controls = worker.GetInstance().GetUIManager();
    controls.NotifyControl(OnlineControl, UpdateCode::BusyText, GetLanguageText(TextKey{u"RECEIVING_LOG_DATA"}));
    const bool isRead = UseMethodAs<IGridDataReader>(
        worker, view.methodId, [&](auto& reader, IVirtualMemory& dataSet) { reader.ReadGridData(controls, dataSet); });
    controls.NotifyControl(OnlineControl, UpdateCode::BusyText, {});
    return isRead;
}

/// Returns the document that tells a waiting view that nothing could be read.
std::u16string DescribeFailure(const CustomView& view)
{
    CXmlBuilder builder;
    builder.AddElement(view.documentName);
    builder.SetAttribute(Ui::Attribute::ViewId, view.viewId);
    builder.SetAttribute(Ui::Attribute::Available, 0);
    return builder.GetXml();
}

constexpr CustomView customViews[] = {
    {Ui::Page::ErrorLog, FindMethodName(u"fReadLogDataRecord").id, &RefreshLog, UpdateCode::DeviceRecords,
     Ui::Element::GridView},
    {Ui::Page::StrokeTestLog, FindMethodName(u"fPstEventLog").id, &RefreshLog, UpdateCode::DeviceRecords,
     Ui::Element::GridView},
    {Ui::Page::TravelHistogram, FindMethodName(u"fTvlHistogram").id, &RefreshHistogram, UpdateCode::HistogramData,
     Ui::Element::GraphData, FindMethodName(u"fTravelHistogramReset").id},
    {Ui::Page::TemperatureHistogram, FindMethodName(u"fTempHistogram").id, &RefreshHistogram, UpdateCode::HistogramData,
     Ui::Element::GraphData, FindMethodName(u"fTempHistogramReset").id},
};

const CustomView* FindCustomView(std::int32_t viewId)
{
    const auto* const view = std::ranges::find(customViews, viewId, &CustomView::viewId);
    return view == std::end(customViews) ? nullptr : view;
}

} // namespace

void QueueRefreshCustomView(CDeviceWorker& worker, std::int32_t viewId)
{
    const CustomView* const view = FindCustomView(viewId);
    if (!view)
        return;

    auto request = std::make_unique<CommandRequest>([&worker, view] { return view->refresh(worker, *view); });
    request->onEnd = [&controls = worker.GetInstance().GetUIManager(), view](bool isRefreshed) {
        if (!isRefreshed)
            controls.NotifyAllControls(view->dataCode, DescribeFailure(*view));
    };
    worker.QueueRequest(std::move(request));
}

void QueueRefreshAfterReset(CDeviceWorker& worker, std::int32_t methodId)
{
    const auto* const view = std::ranges::find(customViews, methodId, &CustomView::resetMethodId);
    if (view != std::end(customViews))
        QueueRefreshCustomView(worker, view->viewId);
}

void ReadHistogram(IDeviceModel& model, std::int32_t viewId)
{
    const CustomView* const view = FindCustomView(viewId);
    if (!view)
        return;
    model.GetOperations().UseMethod(view->methodId, [&](IMethod& method) {
        CHistogramDataCallback points; // Only windows need the points.
        if (auto* const histogram = dynamic_cast<IHistogramReader*>(&method))
            histogram->ReadHistogram(points, model.GetParameters().GetVirtualMemory(DataSetId::Online));
    });
}
