// What pages cost the thread of the windows. A command takes a line about half a second, so that is what a page may be
// compared with.

#include "frame/FastClock.h"
#include "frame/HartChannel.h"
#include "frame/Session.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "frame/window/HostedControl.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/threads/Apartment.h"
#include "platform/window/EventLoop.h"
#include "platform/xml/Document.h"
#include "ui/common/controls/ControlFactory.h"
#include "ui/common/views/ApplicationViewBase.h"
#include "ui/common/views/LayoutManager.h"

#include <QApplication>
#include <QEventLoop>
#include <QTimer>
#include <QTreeWidget>
#include <benchmark/benchmark.h>
#include <sstream>

namespace {

/// The thread of the windows, for the life of the program: nobody leaves it, as its own data go before all statics.
void JoinWindows()
{
    struct Windows
    {
        Windows() { EventLoop::Join(); }

        const bool isOffscreen = qputenv("QT_QPA_PLATFORM", "offscreen");
        int argumentCount = 1;
        char name[1] = "";
        char* arguments[2] = {name, nullptr};
        const QApplication application{argumentCount, arguments};
        const Threading::ApartmentScope apartment;
    };
    static const Windows& windows = *new Windows;
    static_cast<void>(windows);
}

/// Builds a page with so many fields, and gives them their values. Twice the fields cost twice the time.
void BuildPage(benchmark::State& state)
{
    JoinWindows();
    const auto count = static_cast<int>(state.range(0));
    std::u16string layout = u"<GenericView>";
    std::u16string values = u"<ViewData>";
    for (int tag = 0; tag < count; ++tag) {
        layout += Format(u"<FdtNumericControl tag='%d' label='Limit %d' unit='%%'/>", tag, tag);
        values += Format(u"<ControlData tag='%d' value='%d' valueType='EFloat' min='0' max='100' editFormat='%%.1f'/>",
                         tag, tag);
    }
    const Xml::Document page = Xml::Parse(layout + u"</GenericView>").document;
    values += u"</ViewData>";

    for (auto _ : state) {
        CApplicationViewBase view(1, nullptr);
        view.SetLayoutManager(CreateLayoutManager(u"SingleColumnLayout", view, false));
        for (const Xml::Node& control : page.DocumentElement().Children())
            view.RegisterControl(CFdtControlFactory::CreateControl(control, view, nullptr));
        view.Arrange();
        view.SetControlData(ReadViewData(values));
        view.grab();
    }
    state.SetComplexityN(count);
}
BENCHMARK(BuildPage)->RangeMultiplier(2)->Range(16, 256)->Complexity(benchmark::oN)->Unit(benchmark::kMillisecond);

/// Gives a page the same values again, as each read of a live value does.
void RefreshPage(benchmark::State& state)
{
    JoinWindows();
    CApplicationViewBase view(1, nullptr);
    std::u16string values = u"<ViewData>";
    for (int tag = 0; tag < state.range(0); ++tag) {
        const Xml::Document control = Xml::Parse(Format(u"<FdtNumericControl tag='%d'/>", tag)).document;
        view.RegisterControl(CFdtControlFactory::CreateControl(control.DocumentElement(), view, nullptr));
        values += Format(u"<ControlData tag='%d' value='1' valueType='EFloat' label='Limit %d' unit='%%'"
                         u" tooltip='The valve stays below it' refreshing='1' editFormat='%%.1f'/>",
                         tag, tag);
    }
    values += u"</ViewData>";
    for (auto _ : state)
        view.SetControlData(ReadViewData(values));
}
BENCHMARK(RefreshPage)->Arg(64)->Unit(benchmark::kMicrosecond);

/// The window of a connected device, from the libraries as they are installed.
class OnlineWindow
{
public:
    OnlineWindow()
    {
        const auto folder = GetModulePath(reinterpret_cast<const void*>(&BuildPage)).parent_path();
        m_session.emplace(folder / "libVarnetZorvikQ50.so", m_channel, m_clock, m_progress);
        const Instance* const instance = m_session->ReadDevice();
        for (const char* library : {CONTROL_LIBRARIES})
            ClassRegistry::RegisterLibrary(folder / library);
        m_control.emplace(*instance, MakeFunctionCall(OnlineFunction), u"Online", &m_frame);
        m_control->GetWindow()->resize(1240, 860);
        m_frame.resize(1240, 860);
        m_frame.show();
        Wait(2000);
    }
    ~OnlineWindow() { m_control->PrepareToClose(); }

    static void Wait(int milliseconds)
    {
        QEventLoop loop; // unlike `processEvents` with a time limit, it sleeps when there is nothing to do
        QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
        loop.exec();
    }

    void OpenPage(const char* title)
    {
        auto& tree = *m_control->GetWindow()->findChild<QTreeWidget*>();
        tree.setCurrentItem(tree.findItems(title, Qt::MatchExactly | Qt::MatchRecursive).at(0));
        m_control->GetWindow()->grab();
    }

private:
    FastClock m_clock;
    SimulatedPositioner m_positioner;
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_positioner);
    std::ostringstream m_progress;
    std::optional<Session> m_session;
    QWidget m_frame;
    std::optional<HostedControl> m_control;
};

/// From a click in the navigation until the page shows the values that the driver knows. The page has the most fields.
void OpenLargestPage(benchmark::State& state)
{
    JoinWindows();
    OnlineWindow window;
    for (auto _ : state) {
        window.OpenPage("NE 107 categories");
        state.PauseTiming();
        window.OpenPage("ZV-Q50");
        OnlineWindow::Wait(50);
        state.ResumeTiming();
    }
}
BENCHMARK(OpenLargestPage)->Iterations(20)->Unit(benchmark::kMillisecond);

/// How much of one processor a page with live values takes, all threads together and with the device's own work.
void WatchLiveValues(benchmark::State& state)
{
    JoinWindows();
    OnlineWindow window;
    window.OpenPage("Process values");
    OnlineWindow::Wait(500);
    for (auto _ : state)
        OnlineWindow::Wait(10000);
}
BENCHMARK(WatchLiveValues)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
