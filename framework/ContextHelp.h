#pragma once

#include <cstdint>
#include <filesystem>

/// Shows the page of a context from a folder of help pages ("17.html"). Answers whether there is one.
bool ShowHtmlHelpContext(const std::filesystem::path& folder, std::uint32_t contextId);
