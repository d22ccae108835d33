#include "frame/HartChannel.h"
#include "frame/Session.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "platform/files/Paths.h"
#include "platform/threads/Apartment.h"

#include <iostream>
#include <span>
#include <string_view>

namespace {

enum ExitCode
{
    Done = 0,
    StepFailed = 1,
    WrongArgument = 2,
};

void PrintHelp()
{
    std::cout << "Plays an engineering tool that works with a simulated ZV-Q50 through its driver:\n\n";
    Session::PrintSteps(std::cout);
    std::cout
        << "\nusage: ./run [--help]\n\n"
           "It takes no other arguments and leaves no files behind. The exit code is 0 when all went well, 1 when a\n"
           "step has failed (the output says which and why), and 2 for a wrong argument.\n";
}

} // namespace

int main(int argumentCount, char** arguments)
{
    for (const std::string_view argument : std::span(arguments, argumentCount).subspan(1)) {
        if (argument != "--help") {
            std::cerr << "Unknown argument \"" << argument << "\". --help says what there is.\n";
            return WrongArgument;
        }
    }
    if (argumentCount > 1) {
        PrintHelp();
        return Done;
    }

    const Threading::ApartmentScope apartment;
    const std::filesystem::path folder = GetModulePath(reinterpret_cast<const void*>(&PrintHelp)).parent_path();
    SimulatedPositioner positioner;
    const auto channel = MakeCom<HartChannel>(positioner);
    return Session(folder / DRIVER_LIBRARY, channel, std::cout).Run() ? Done : StepFailed;
}
