/*
 * Connects a simulated positioner to a channel, then either shows the main window on it or saves
 * pictures to a folder, depending on the arguments. The window gets switches that change the
 * faults of the running positioner and unplug the line. Both ways look for the driver and control
 * libraries beside the program, which needs the `QApplication` to exist first.
 */
#include "frame/FastClock.h"
#include "frame/HartChannel.h"
#include "frame/Session.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "frame/window/MainWindow.h"
#include "frame/window/Pictures.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Apartment.h"
#include "platform/window/EventLoop.h"
#include "runtime/BaseException.h"

#include <QApplication>
#include <QTimer>
#include <iostream>
#include <sstream>
#include <string_view>

namespace {

const std::vector<const char*> controlLibraries{CONTROL_LIBRARIES};

// A menu text and what it changes. A plain function pointer is enough, as the lambdas capture
// nothing, and it lets the table be `constexpr`.
struct FaultSwitch
{
    const char* name;
    void (*set)(DeviceFaults& faults, bool isOn);
};

// Each entry sets a member of its own, so the switches can be combined in any order. Switching off
// sets the normal value again, for example 100 for the upper stop.
constexpr FaultSwitch faultSwitches[] = {
    {"No air", [](DeviceFaults& faults, bool isOn) { faults.hasAir = !isOn; }},
    {"Sticking valve", [](DeviceFaults& faults, bool isOn) { faults.stiction = isOn ? 5 : DeviceFaults().stiction; }},
    {"Blocked at 60 %", [](DeviceFaults& faults, bool isOn) { faults.upperStop = isOn ? 60 : 100; }},
    {"Hunting", [](DeviceFaults& faults, bool isOn) { faults.isUnstable = isOn; }},
    {"Position sensor drifts", [](DeviceFaults& faults, bool isOn) { faults.zeroDrift = isOn ? 3 : 0; }},
    {"Defective position sensor", [](DeviceFaults& faults, bool isOn) { faults.hasSensorDefect = isOn; }},
    {"Tests miss their target", [](DeviceFaults& faults, bool isOn) { faults.targetError = isOn ? 3 : 0; }},
    {"Defective memory", [](DeviceFaults& faults, bool isOn) { faults.hasMemoryDefect = isOn; }},
    {"Device malfunction", [](DeviceFaults& faults, bool isOn) { faults.hasMalfunction = isOn; }},
};

std::filesystem::path GetFolder()
{
    return QCoreApplication::applicationDirPath().toStdString();
}

int ShowWindow(SimulatedPositioner& positioner, const ComPtr<HartChannel>& channel)
{
    const ScratchFolder installation;
    ClassRegistry& registry = ClassRegistry::Instance();
    registry.SetFile(installation.Path() / "classes");
    ClassRegistry::RegisterLibrary(GetFolder() / DRIVER_LIBRARY);
    for (const char* const library : controlLibraries)
        ClassRegistry::RegisterLibrary(GetFolder() / library);

    // A timer sends the data later instead of blocking, so the window stays alive meanwhile. 100
    // ms on the line become 25 ms here.
    channel->SetLine([](std::chrono::microseconds duration, const std::function<void()>& send) {
        constexpr int hurry = 4; // users shouldn't wait as long as they do on a real line
        QTimer::singleShot(std::chrono::round<std::chrono::milliseconds>(duration / hurry), send);
    });
    MainWindow window(registry.FindCategory(IDtm::Category).at(0).classId, channel);
    // The handlers keep references. That works because the table is static and the positioner
    // belongs to `main`, so both outlive the window.
    for (const FaultSwitch& fault : faultSwitches)
        window.AddSwitch("&Valve", fault.name, [&](bool isOn) { fault.set(positioner.GetFaults(), isOn); });
    window.AddSwitch("&Valve", "Line unplugged", [&](bool isOn) { channel->SetPluggedIn(!isOn); });
    QTimer note; // the channel notes its calls for tests
    QObject::connect(&note, &QTimer::timeout, [&] { channel->TakeCalls(); });
    note.start(std::chrono::minutes(1));
    QApplication::setFont(window.font()); // of menus and tooltips, too
    QApplication::setPalette(window.palette());
    window.show();
    // The window is shown first, so the user can follow the progress and read the messages of this
    // long step.
    window.Start();
    return QApplication::exec();
}

// The function try block also covers the scratch folder and the session, so a failure in either
// ends as a text and exit code 1.
int TakePictures(SimulatedPositioner& positioner, const ComPtr<HartChannel>& channel,
                 const std::filesystem::path& folder)
try {
    const ScratchFolder graphs; // those of the user stay as they are
    qputenv("XDG_DATA_HOME", graphs.Path().c_str());
    FastClock clock;
    std::ostringstream progress;
    Session session(GetFolder() / DRIVER_LIBRARY, channel, clock, progress);
    const Instance* const instance = session.ReadDevice();
    // The progress is only printed when the device could not be read. Otherwise it is dropped.
    if (!instance) {
        std::cerr << progress.view();
        return 1;
    }
    for (const char* const library : controlLibraries)
        ClassRegistry::RegisterLibrary(GetFolder() / library);
    std::cout << SavePictures(*instance, *channel.Get(), clock, positioner.GetFaults(), folder) << " pictures\n";
    return 0;
} catch (...) {
    std::cerr << ToUtf8(CaptureCurrentException().GetErrorText()) << '\n';
    return 1;
}

} // namespace

/// `./run` starts this program: with "pictures" and a folder, with "try" to test whether a window can be opened, or
/// without arguments.
int main(int argumentCount, char** argumentTexts)
{
    // Copied before `QApplication` removes the options it knows from the array. The first text is
    // skipped, as it is the program itself.
    const std::vector<std::string> arguments(argumentTexts + 1, argumentTexts + argumentCount);
    const bool takesPictures = arguments.size() == 2 && arguments[0] == "pictures";
    if (takesPictures) {
        // Qt reads this variable while the application is constructed, so it must be set before.
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& message) {
            if (!message.contains("propagateSizeHints")) // which means nothing without a screen
                std::cerr << message.toStdString() << '\n';
        });
    }

    const QApplication application(argumentCount, argumentTexts); // ends the program when no display answers
    if (arguments == std::vector<std::string>{"try"})
        return 0;
    QApplication::setStyle("fusion");
    const Threading::ApartmentScope apartment;
    EventLoop::Join();

    SimulatedPositioner positioner;
    // Declared last, so that its reference is released first, before the positioner, the apartment
    // and the application go.
    const auto channel = MakeCom<HartChannel>(positioner);
    return takesPictures ? TakePictures(positioner, channel, arguments[1]) : ShowWindow(positioner, channel);
}
