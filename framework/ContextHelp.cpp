#include "framework/ContextHelp.h"

#include "platform/system/HostSystem.h"

#include <string>
#include <system_error>
#include <utility>

bool ShowHtmlHelpContext(const std::filesystem::path& folder, std::uint32_t contextId, std::function<void()> onFailure)
{
    const std::filesystem::path page = folder / (std::to_string(contextId) + ".html");
    std::error_code error;
    if (!std::filesystem::is_regular_file(page, error))
        return false;
    GetHostSystem().OpenFile(page, std::move(onFailure));
    return true;
}
