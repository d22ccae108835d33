#pragma once

#include <cstdint>
#include <filesystem>

/// Opens the help page of a topic, such as "17.html" for 17. Returns whether there is one in the folder.
bool ShowHtmlHelpContext(const std::filesystem::path& folder, std::uint32_t contextId);
