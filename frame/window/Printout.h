#pragma once

#include "platform/text/Text.h"

#include <filesystem>

/// Saves the documentation of an instance as a PDF file. Returns false when it is no valid document. Throws
/// when the file can't be written.
bool SavePrintout(const Text& documentation, const std::filesystem::path& file);
