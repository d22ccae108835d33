#pragma once

#include "platform/xml/Document.h"

#include <chrono>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

class IVirtualMemory;

/// Holds the contents of a printed report.
struct Report
{
    /// The file's name begins with it, too.
    std::u16string title;
    /// This stylesheet turns the data into pages.
    std::u16string_view templateName;
    Xml::Document data;
    std::vector<std::filesystem::path> pictures;
    /// Says whether all values were known and up to date.
    bool isComplete = true;
    /// The data are from this moment.
    std::chrono::system_clock::time_point time{};
};

/// Builds the report that the request asks for; see `interfaces/ui/ReportNames.h`. Throws a `CBaseException` when
/// there is no such report.
Report BuildReport(std::u16string_view request, const IVirtualMemory& dataSet, std::u16string_view date);
