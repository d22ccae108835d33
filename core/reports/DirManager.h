#pragma once

#include <filesystem>

class IVirtualMemory;

// The folders of reports and recorded tests. Missing folders are created. Failures throw a `CBaseException`.

std::filesystem::path GetReportFolder();
/// Each device has its own folder once its id is known.
std::filesystem::path GetTestResponseFolder(const IVirtualMemory& dataSet);
/// Returns the name of a new file in which a user interface can pass on a picture. The caller deletes the file.
std::filesystem::path GetTempImagePath();
