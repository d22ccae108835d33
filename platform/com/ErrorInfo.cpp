#include "platform/com/ErrorInfo.h"

#include <utility>

namespace {

thread_local std::optional<ErrorInfo> infoOfThread;

} // namespace

void SetErrorInfo(ErrorInfo info)
{
    infoOfThread = std::move(info);
}

std::optional<ErrorInfo> TakeErrorInfo()
{
    return std::exchange(infoOfThread, std::nullopt);
}
