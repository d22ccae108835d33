#pragma once

#include "platform/text/Text.h"

#include <filesystem>

/// Writes what an instance has to print as a PDF file. Returns false when the file can't be written.
bool SavePrintout(const Text& documentation, const std::filesystem::path& file);
