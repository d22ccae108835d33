#pragma once

#include <filesystem>

class IVirtualMemory;

// Where reports and recorded tests are kept. The folders are made when they are missing; what goes wrong is a
// `CBaseException`.

std::filesystem::path GetReportFolder();
/// Each device has one of its own, once its id is known.
std::filesystem::path GetTestResponseFolder(const IVirtualMemory& dataSet);
/// A new file in which a user interface can hand over a picture. Whoever asked for it removes it.
std::filesystem::path GetTempImagePath();
