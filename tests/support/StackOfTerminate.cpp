#include <exception>
#include <execinfo.h>
#include <unistd.h>

namespace {

/// An uncaught exception prints its text, but "terminate called without an active exception" says nothing about the
/// place. `addr2line -Cfe PROGRAM +0x...` finds the lines of these addresses.
const std::terminate_handler formerTerminateHandler = std::set_terminate([] {
    void* calls[64];
    backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), STDERR_FILENO);
    formerTerminateHandler();
});

} // namespace
