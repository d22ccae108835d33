#pragma once

#include <cstdint>
#include <filesystem>

/// Opens the help page of a topic: "17.html" in the folder. Returns whether there is one.
bool ShowHtmlHelpContext(const std::filesystem::path& folder, std::uint32_t contextId);
