#pragma once

#include "platform/text/Text.h"

#include <filesystem>
#include <string_view>

class CDeviceWorker;

// These do what users can do with printed reports, and have the frame tell them the result. Call them on the frame's
// thread.

/// Creates a report. `request` comes from a control or is the instance's documentation. `moduleFolder` is the folder of
/// the library.
void CreateParametersReport(CDeviceWorker& worker, std::u16string_view moduleFolder, const Text& request);
/// Returns whether the user has agreed.
bool AskWhetherToCreateReport(CDeviceWorker& worker, const Text& question);
/// Opens the folder, which is created first if needed. When the frame doesn't allow other windows, the user is told
/// where it is.
void OpenFolderInExplorer(CDeviceWorker& worker, const std::filesystem::path& folder);
