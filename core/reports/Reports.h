#pragma once

#include "platform/text/Text.h"

#include <filesystem>
#include <string_view>

class CDeviceWorker;

// What users do with printed reports. They hear of the end from the frame. All of it belongs on the frame's thread.

/// The request is that of a control, or a documentation of the instance. The folder is that of the library.
void CreateParametersReport(CDeviceWorker& worker, std::u16string_view moduleFolder, const Text& request);
/// Returns whether the user has agreed.
bool AskWhetherToCreateReport(CDeviceWorker& worker, const Text& question);
/// Shows the folder, or says where it is when the frame allows no windows of others.
void OpenFolderInExplorer(CDeviceWorker& worker, const std::filesystem::path& folder);
