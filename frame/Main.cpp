/*
 * Checks the command line first and then runs one command on a session with a simulated device.
 * The tour writes its steps straight to the standard output. The other commands collect the steps
 * in a buffer, which is shown, if at all, on the error output after a failure, so that the
 * standard output holds just the result. Exceptions and null results of the session end up as an
 * exit code.
 */
#include "frame/FastClock.h"
#include "frame/PageBrowser.h"
#include "frame/Session.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "platform/files/Paths.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Apartment.h"
#include "runtime/BaseException.h"

#include <iostream>
#include <optional>
#include <sstream>
#include <string_view>
#include <vector>

namespace {

// `PrintHelp` tells users these numbers, so both must change together. The enumeration is
// unscoped, so `main` can return its values as an `int` without a cast.
enum ExitCode
{
    Done = 0,
    StepFailed = 1,
    WrongArgument = 2,
};

void PrintHelp()
{
    std::cout << "Plays an engineering tool that works with a simulated ZV-Q50 through its driver.\n\n"
                 "  ./run                   opens a window; where there is no display, takes the steps below\n"
                 "  ./run tour              takes the steps below\n"
                 "  ./run pages             lists the pages of the driver's user interfaces\n"
                 "  ./run page NAME         shows a page with live values, such as: ./run page \"Process values\"\n"
                 "  ./run report FOLDER     makes a PDF file of the device's parameters there\n"
                 "  ./run pictures FOLDER   saves a picture of each page of the driver's windows\n\n"
                 "The steps:\n";
    Session::PrintSteps(std::cout);
    std::cout
        << "\nAll that it leaves behind is the driver's log, \"ZV Q50\" in the user's folder for settings. The exit\n"
           "code is 0 when all went well, 1 when a step has failed (the output says which and why), and 2 for a\n"
           "wrong argument.\n";
}

/// Shows one page, or the tree of all pages.
ExitCode ShowPages(Session& session, const std::ostringstream& progress, const std::optional<std::u16string>& name)
try {
    // A null result means that a step has failed. The reason is already in the progress text, so
    // that is what gets printed.
    const Instance* const instance = session.ReadDevice();
    if (!instance) {
        std::cerr << progress.view();
        return StepFailed;
    }
    PageBrowser browser(*instance);
    // False means that the name fits no page or several, so the argument is at fault. Values that
    // the device hasn't sent still give `Done`.
    if (name)
        return browser.PrintPage(*name, std::cout, std::cerr) ? Done : WrongArgument;
    browser.PrintTree(std::cout);
    return Done;
} catch (...) {
    std::cerr << ToUtf8(CaptureCurrentException().GetErrorText()) << '\n';
    return StepFailed;
}

ExitCode PrintReport(Session& session, const std::ostringstream& progress, const std::filesystem::path& folder)
try {
    std::cout << session.PrintParameters(folder).string() << '\n';
    return Done;
} catch (...) {
    std::cerr << progress.view() << ToUtf8(CaptureCurrentException().GetErrorText()) << '\n';
    return StepFailed;
}

} // namespace

int main(int argumentCount, char** argumentTexts)
{
    const std::vector<std::string_view> arguments(argumentTexts + 1, argumentTexts + argumentCount);
    // The count is compared first, so `front()` isn't called on an empty list.
    const auto isCommand = [&](std::string_view name, std::size_t count) {
        return arguments.size() == count && arguments.front() == name;
    };
    if (isCommand("--help", 1)) {
        PrintHelp();
        return Done;
    }
    const bool isPage = isCommand("page", 2);
    const bool isTour = isCommand("tour", 1);
    const bool isReport = isCommand("report", 2);
    if (!isTour && !isPage && !isReport && !isCommand("pages", 1)) {
        std::cerr << "These arguments don't fit. `./run --help` says what there is.\n";
        return WrongArgument;
    }

    // Locals are destroyed in reverse order. The session and the channel's line callback refer to
    // this clock, so it must be declared before them, just as the positioner comes before its
    // channel.
    FastClock clock;
    const Threading::ApartmentScope apartment;
    // The address of a function in this program leads to the program's own folder. The driver's
    // library is expected there, whatever the working directory is.
    const std::filesystem::path folder = GetModulePath(reinterpret_cast<const void*>(&PrintHelp)).parent_path();
    SimulatedPositioner positioner;
    const auto channel = MakeCom<HartChannel>(positioner);
    if (isTour)
        return Session(folder / DRIVER_LIBRARY, channel, clock, std::cout).Run() ? Done : StepFailed;

    std::ostringstream progress;
    Session session(folder / DRIVER_LIBRARY, channel, clock, progress);
    if (isReport)
        return PrintReport(session, progress, arguments.back());
    return ShowPages(session, progress, isPage ? std::optional(FromUtf8(arguments.back())) : std::nullopt);
}
