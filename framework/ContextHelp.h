#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

/// Opens the help page of a topic, such as "17.html" for 17. Returns whether there is one in the folder.
/// `onFailure` is called on another thread when the user has no program that shows it.
bool ShowHtmlHelpContext(
    const std::filesystem::path& folder, std::uint32_t contextId, std::function<void()> onFailure = [] {});
