#pragma once

#include "interfaces/UserRoles.h"
#include "platform/text/Text.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <string>
#include <utility>

class CDeviceWorker;

/// Creates the reports of an instance, and has the frame tell the user the result. Other threads do the work, so that
/// the windows of all instances stay usable meanwhile. Call it on the frame's thread.
class CReports
{
public:
    explicit CReports(CDeviceWorker& worker) : m_worker(worker) {}

    /// `folder` holds the stylesheets and the program that makes PDF files.
    void SetTemplateFolder(std::u16string folder) { m_folder = std::move(folder); }

    /// Creates the report that a window describes (see `interfaces/ui/ReportNames.h`), with the values and the pictures
    /// of this moment. The window may delete its pictures afterwards. `exchangeCount` is that of the device whose data
    /// it shows. While a procedure keeps the worker busy, pass false for `isWorkerFree`. The report then doesn't wait,
    /// and shows only what was read before.
    void CreateForWindow(const Text& description, int exchangeCount, bool isWorkerFree);
    /// Reads all parameters that a user with these roles can see, and creates a report of them. The frame is told the
    /// end of the function.
    void CreateOfParameters(UserRoles roles, const Text& invokeId);
    /// Returns whether the parameters for a report are being read, which takes long.
    bool IsReadingParameters() const { return *m_readingCount > 0; }

private:
    CDeviceWorker& m_worker;
    std::u16string m_folder;
    /// The requests share it.
    const std::shared_ptr<std::atomic<int>> m_readingCount = std::make_shared<std::atomic<int>>(0);
};

// Call these on the frame's thread, too.

/// Returns whether the user has agreed.
bool AskWhetherToCreateReport(CDeviceWorker& worker, const Text& question);
/// Opens the folder, which is created first if needed. When the frame doesn't allow other windows, the user is told
/// where it is.
void OpenFolderInExplorer(CDeviceWorker& worker, const std::filesystem::path& folder);
