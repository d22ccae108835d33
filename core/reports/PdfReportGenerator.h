#pragma once

#include "core/reports/ReportTypes.h"

struct CreatedReport
{
    std::filesystem::path file;
    /// Says whether all values were known and up to date.
    bool isComplete = true;
};

/// Creates reports from the data of user interfaces. A stylesheet beside the library turns the data into pages, and a
/// program beside it turns the pages into a PDF file.
class CPdfReportGenerator
{
public:
    /// `folder` holds the stylesheets and the program.
    CPdfReportGenerator(std::u16string_view folder, const IVirtualMemory& dataSet)
        : m_folder(folder), m_dataSet(dataSet)
    {
    }

    /// Collects what the report shows at this moment. Throws when there is no such report, or a picture is missing.
    Report PrepareReport(std::u16string_view request) const;
    /// Throws when the file can't be created.
    CreatedReport WriteReport(const Report& report) const;
    CreatedReport CreateReport(std::u16string_view request) const { return WriteReport(PrepareReport(request)); }

private:
    Xml::Document LoadStylesheet(std::u16string_view name) const;
    std::string TransformToHtml(const Report& report, std::u16string_view date) const;
    /// Returns the content of the PDF file. The file itself is beside the HTML.
    std::string ConvertToPdf(const std::filesystem::path& html, const Report& report) const;

    const std::u16string m_folder;
    const IVirtualMemory& m_dataSet;
};
