#include "core/GraphTests.h"

#include "core/DeviceWorker.h"
#include "core/ProcedureCount.h"
#include "core/TestResponseDataCallback.h"
#include "device_model/DataMethods.h"
#include "device_model/methods/IMethod.h"
#include "device_model/methods/MethodExceptions.h"
#include "interfaces/ui/DeviceIds.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/MethodNames.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>

struct CGraphTests::State
{
    int openWindows = 0;
    /// The tests that were queued since a window was last closed share it.
    std::shared_ptr<std::atomic<bool>> isWatched = std::make_shared<std::atomic<bool>>(false);
    /// Counts queued tests, too.
    CProcedureCount tests;
};

// Windows ask for a test by the id of its method, and for its settings by the ids of their parameters.
static_assert(Ui::TestMethod::FullStroke == FindMethodName(u"fFullStrokeTime").id);
static_assert(Ui::TestMethod::NormalStep == FindMethodName(u"fNormalStep").id);
static_assert(Ui::TestMethod::LargeStep == FindMethodName(u"fLargeStep").id);
static_assert(Ui::TestMethod::SmallStep == FindMethodName(u"fSmallStep").id);
static_assert(Ui::TestMethod::Trace == FindMethodName(u"fValveTraceTest").id);
static_assert(Ui::TestMethod::BaselinePartialStroke == FindMethodName(u"fPstBaseLine").id);
static_assert(Ui::TestMethod::NormalPartialStroke == FindMethodName(u"fPstNormalTest").id);
static_assert(Ui::Parameter::TraceStart == ParameterIds::lvTestModeStartPoint);
static_assert(Ui::Parameter::TraceEnd == ParameterIds::lvTestModeEndPoint);
static_assert(Ui::Parameter::TraceSpeed == ParameterIds::lvTraceScanTime);
static_assert(Ui::Parameter::LargeStepStart == ParameterIds::lvLargeStepStartPoint);
static_assert(Ui::Parameter::SmallStepStart == ParameterIds::lvSmallStepStartPoint);
static_assert(Ui::Parameter::HoldTime == ParameterIds::lvTestModeHoldTime);
static_assert(Ui::Parameter::StrokeOperatingTime == ParameterIds::lvViewPstTicks);
static_assert(Ui::Parameter::StrokeResponseTime == ParameterIds::lvViewPstResponseTime);
static_assert(Ui::Parameter::StrokeDeadTime == ParameterIds::lvViewPstDeadTime);
static_assert(Ui::Parameter::StrokeResult == ParameterIds::vPstResultCodeMsg);

namespace {

void RunTest(CDeviceWorker& worker, std::int32_t methodId, int exchangeCount,
             const std::atomic<bool>& isCompareViewOpen)
{
    CDevice& device = worker.GetDevice();
    if (!device.IsCommunicationSet() || !device.IsExpectedDevice(exchangeCount))
        return;
    CTestResponseDataCallback callback(worker.GetInstance(), isCompareViewOpen);
    try {
        device.GetModel().GetOperations().UseMethod(methodId, [&](IMethod& method) {
            if (auto* test = dynamic_cast<IGraphTest*>(&method))
                test->RunTest(callback, device.GetDataSet(DataSetId::Online));
        });
    } catch (const cancel_exception&) {
        // The user has cancelled it and needs no message.
    } catch (...) {
        const CBaseException error = CaptureCurrentException();
        if (!callback.HasUserEndedTest())
            worker.GetInstance().GetNotification().SignalError(
                error.FormatText(GetLanguageText(TextKey{u"GRAPH_TEST_FAILED"})));
    }
}

} // namespace

CGraphTests::CGraphTests(CDeviceWorker& worker) : m_worker(worker), m_state(std::make_shared<State>()) {}

void CGraphTests::QueueStepTest(std::int32_t methodId)
{
    auto request = std::make_unique<CommandRequest>(CommandRequest::Kind::ValveTest, Text(),
                                                    [&worker = m_worker, methodId, isWatched = m_state->isWatched,
                                                     exchangeCount = m_worker.GetDevice().GetExchangeCount()] {
                                                        RunTest(worker, methodId, exchangeCount, *isWatched);
                                                    });
    request->onEnd = [&instance = m_worker.GetInstance(), state = m_state](bool) {
        instance.GetUIManager().NotifyAllControls(UpdateCode::GraphTestFinished, {});
        state->tests.Remove();
        instance.GetNotification().SignalFunctionChanged();
    };

    m_state->tests.Add();
    m_worker.GetInstance().GetNotification().SignalFunctionChanged();
    // The controls must hear of the start before the test can end.
    m_worker.GetInstance().GetUIManager().NotifyAllControls(UpdateCode::TestMethodQueued, {});
    m_worker.QueueRequest(std::move(request));
}

bool CGraphTests::IsTestRunning() const
{
    return m_state->tests.IsAnyLeft();
}

void CGraphTests::SetCompareViewStatus(bool isOpen)
{
    m_state->openWindows = std::max(m_state->openWindows + (isOpen ? 1 : -1), 0);
    if (!isOpen) {
        *m_state->isWatched = false;
        m_worker.RemoveRequests(CommandRequest::Kind::ValveTest);
        m_state->isWatched = std::make_shared<std::atomic<bool>>(false);
    }
    *m_state->isWatched = m_state->openWindows > 0;
}
