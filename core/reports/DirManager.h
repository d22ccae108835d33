#pragma once

#include <filesystem>

class IVirtualMemory;

// These return the folders of reports and recorded tests, which may not exist yet. Whoever writes to one creates it.

std::filesystem::path GetReportFolder();
/// Each device has its own folder once its id is known.
std::filesystem::path GetTestResponseFolder(const IVirtualMemory& dataSet);

/// Creates the folder unless it exists. Throws a `CBaseException` when it can't.
void MakeFolder(const std::filesystem::path& folder);
/// Returns the name of a new file in which a user interface can pass on a picture. The caller deletes the file. Throws
/// a `CBaseException` when it can't be created.
std::filesystem::path GetTempImagePath();
