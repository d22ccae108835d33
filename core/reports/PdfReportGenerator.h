#pragma once

#include "platform/xml/Document.h"

#include <filesystem>
#include <string>
#include <string_view>

class IVirtualMemory;
struct Report;

struct CreatedReport
{
    std::filesystem::path file;
    /// Says whether all values were known.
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

    /// Throws when the file can't be created.
    CreatedReport CreateReport(std::u16string_view request) const;

private:
    Xml::Document LoadStylesheet(std::u16string_view name) const;
    std::string TransformToHtml(const Report& report, std::u16string_view date) const;
    /// Returns the content of the PDF file. The file itself is beside the HTML.
    std::string ConvertToPdf(const std::filesystem::path& html, const Report& report) const;

    const std::u16string m_folder;
    const IVirtualMemory& m_dataSet;
};
