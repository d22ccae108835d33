#pragma once

#include "platform/text/Text.h"

#include <filesystem>
#include <string_view>

class CDeviceWorker;

// These do what users can do with printed reports, and have the frame tell them the result. Call them on the frame's
// thread.

/// Reads the tag and the descriptor. Every report shows them, but not every page has read them. What can't be read
/// stays unknown. Returns false when another device has answered, as the report would bear its name. The user has then
/// been told. This waits for the worker, so nothing that runs there may wait for the user.
bool ReadNameOfDevice(CDeviceWorker& worker);
/// Creates a report. `request` comes from a control or is the instance's documentation, which is empty when the device
/// couldn't be read. `moduleFolder` is the folder of the library.
void CreateParametersReport(CDeviceWorker& worker, std::u16string_view moduleFolder, const Text& request);
/// Returns whether the user has agreed.
bool AskWhetherToCreateReport(CDeviceWorker& worker, const Text& question);
/// Opens the folder, which is created first if needed. When the frame doesn't allow other windows, the user is told
/// where it is.
void OpenFolderInExplorer(CDeviceWorker& worker, const std::filesystem::path& folder);
