#pragma once

#include "ui/compare/TestTypes.h"

#include <filesystem>

enum class GraphKind
{
    Baseline,
    Current,
};

std::filesystem::path MakeGraphFileName(const TestType& type, GraphKind kind);

/// Copies the current data, which have just been saved, to a file with the time in its name. Returns false when that
/// fails; the current file is as it was then.
bool ArchiveGraphFile(const std::filesystem::path& currentFile);

/// Deletes the oldest archive copies of the current data, so that 19 files remain. The current file is one of them.
void PruneArchive(const std::filesystem::path& currentFile);
