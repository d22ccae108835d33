#pragma once

#include "platform/xml/Document.h"

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

class IVirtualMemory;

/// What a printed report is made of.
struct Report
{
    /// Its file is named after it.
    std::u16string title;
    /// The stylesheet that turns the data into pages.
    std::u16string_view templateName;
    Xml::Document data;
    std::vector<std::filesystem::path> pictures;
};

/// The report that the request asks for; see `interfaces/ui/ReportNames.h`. Throws a `CBaseException` when there is no
/// such report.
Report BuildReport(std::u16string_view request, const IVirtualMemory& dataSet, std::u16string_view date);
