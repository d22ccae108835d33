/*
 * Rethrows the current exception to choose its text by type; file errors also name the path.
 */
#include "frame/Failure.h"

#include "platform/com/ComError.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"

#include <filesystem>

Text GetReasonOfFailure()
try {
    // Outside a handler, this would end the program.
    throw;
} catch (const std::filesystem::filesystem_error& error) {
    return Format(u"%s (%s)", FromUtf8(error.code().message()), PathText(error.path1()));
} catch (const ComError& error) {
    return error.Description().IsEmpty() ? error.ErrorMessage() : error.Description();
} catch (...) {
    return CaptureCurrentException().GetErrorText();
}
