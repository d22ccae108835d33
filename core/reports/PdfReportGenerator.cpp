/*
 * Creates PDF reports in two steps. `PrepareReport` collects the data, stamps it with the time and
 * checks the pictures. `WriteReport` then fills in the stylesheet, transforms the data to HTML in
 * a scratch folder, has an external program convert that to PDF and stores the result in the
 * report folder. The rows about the device and the tag are read from the data set only in this
 * second step. Failures along the way are thrown as exceptions, so a report is stored only if its
 * PDF was complete.
 */
#include "core/reports/PdfReportGenerator.h"

#include "core/ValueText.h"
#include "core/reports/DirManager.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "platform/files/AtomicFile.h"
#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/files/ReadFile.h"
#include "platform/files/ScratchFolder.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Format.h"
#include "platform/threads/ThreadInfo.h"
#include "platform/threads/Wait.h"
#include "positioner/ParameterIds.h"
#include "runtime/BaseException.h"
#include "runtime/FormatTime.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

#include <algorithm>
#include <optional>
#include <vector>

using namespace std::chrono_literals;

namespace {

/// Even the longest report takes only seconds.
constexpr std::chrono::milliseconds longestConversion = 2min;

/// Each report shows these.
constexpr std::pair<std::u16string_view, std::int32_t> deviceRows[] = {
    {u"Tag:", ParameterIds::tag},
    {u"Dev id:", ParameterIds::device_id},
    {u"Polling Address:", ParameterIds::polling_address},
    {u"Description:", ParameterIds::descriptor},
};

/// Fills in the template's rows about the device. They have two cells, such as "Tag:" and its value.
void FillDeviceRows(const Xml::Document& stylesheet, const IVirtualMemory& dataSet)
{
    for (const Xml::Node& row : stylesheet.SelectNodes(u"//xsl:template[@match='fdt:VersionInformation']/table/tr")) {
        const std::vector<Xml::Node> cells = row.SelectNodes(u"td");
        if (cells.size() != 2)
            continue;
        // The label must match exactly, including the colon. A row with another label keeps the
        // text of the template.
        const auto* const known =
            std::ranges::find(deviceRows, cells[0].InnerText(), &std::pair<std::u16string_view, std::int32_t>::first);
        if (known != std::end(deviceRows))
            Xml::Node(cells[1]).SetInnerText(GetValueText(dataSet.GetPrimitiveParameter(known->second)).value);
    }
}

/// Serves the calls of other threads while the converter runs.
std::optional<int> RunConverter(const std::filesystem::path& program, const std::vector<std::u16string>& arguments)
{
    // The thread writes this and the caller reads it after the wait. It stays empty if the thread
    // can't be started, which `ConvertToPdf` reports like a missing program.
    std::optional<int> exitCode;
    const auto thread = Threading::ThreadInfo::Start(
        [&] { exitCode = GetHostSystem().RunProgram(program, arguments, longestConversion); });
    // The thread uses local variables by reference, so this function mustn't return before the
    // thread has ended.
    if (thread.IsValid())
        WaitForHandlePumping(thread.GetHandle());
    return exitCode;
}

bool HasContent(const std::filesystem::path& file)
{
    // With an error code, a missing file gives false instead of an exception.
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    return !error && size != 0;
}

std::u16string FormatDate(std::chrono::system_clock::time_point time)
{
    return FormatTime(time, u"%04d-%02d-%02d %02d:%02d:%02d");
}

/// Returns nothing when the end of the file is missing. The converter doesn't notice that a disk is full.
std::string ReadPdf(const std::filesystem::path& file)
{
    // A file that can't be read is treated like an empty one, which has no end marker either.
    std::string content = ReadFile(file).value_or("");
    constexpr std::size_t longestEnd = 1024;
    // Only the last 1024 bytes are searched for the marker. The maximum keeps the unsigned
    // subtraction from wrapping: with 5000 bytes the search starts at 3976, with 300 bytes at 0.
    const bool isComplete = content.find("%%EOF", std::max(content.size(), longestEnd) - longestEnd) != content.npos;
    return isComplete ? content : std::string();
}

/// Throws if a picture is missing, as the converter would just leave a gap.
void RequirePictures(const std::vector<std::filesystem::path>& pictures)
{
    for (const std::filesystem::path& picture : pictures) {
        // An empty picture file counts as missing, too.
        if (!HasContent(picture))
            throw CBaseException(SourceLocation(), GetLanguageText(TextKey{u"REPORT_PICTURE_MISSING"}),
                                 PathText(picture));
    }
}

} // namespace

Report CPdfReportGenerator::PrepareReport(std::u16string_view request) const
{
    // The time is taken once and kept in the report, so the date in its data, the date in the HTML
    // and the file name agree, however much later the report is written.
    const auto now = GetClock().CurrentTime();
    Report report = BuildReport(request, m_dataSet, FormatDate(now));
    report.time = now;
    RequirePictures(report.pictures);
    return report;
}

CreatedReport CPdfReportGenerator::WriteReport(const Report& report) const
{
    const ScratchFolder folder;
    const std::filesystem::path html = folder.Path() / "report.html";
    WriteFileAtomically(html, TransformToHtml(report, FormatDate(report.time)));
    // The PDF comes back as bytes in memory, so nothing after this needs the files in the scratch
    // folder.
    const std::string content = ConvertToPdf(html, report);

    const std::filesystem::path reports = GetReportFolder();
    // The folder may not exist yet. It is created only after the conversion has succeeded.
    MakeFolder(reports);
    // The path that is returned here goes to the caller, rather than the one that was asked for.
    const std::filesystem::path pdf = WriteNewFile(
        reports / (report.title + FormatTime(report.time, u" %04d-%02d-%02d %02d-%02d-%02d.pdf")), content);
    // One unknown value among the device rows is enough to mark the report as incomplete, even if
    // its own data is complete.
    const bool isDeviceKnown = std::ranges::all_of(
        deviceRows, [&](const auto& row) { return GetValueText(m_dataSet.GetPrimitiveParameter(row.second)).isKnown; });
    return {pdf, report.isComplete && isDeviceKnown};
}

/// Merges the common stylesheet into that of the report, as a stylesheet can't refer to others.
Xml::Document CPdfReportGenerator::LoadStylesheet(std::u16string_view name) const
{
    CXMLLoader& loader = GetXMLLoader();
    const Xml::Document stylesheet = loader.LoadFromFile(CombinePath(m_folder, u"Common.xlst"), Validation::Off);
    const Xml::Document own = loader.LoadFromFile(CombinePath(m_folder, name), Validation::Off);
    // This node belongs to the common stylesheet, so the changes below show up in the document
    // that is returned.
    Xml::Node target = stylesheet.DocumentElement();
    const Xml::Node source = own.DocumentElement();
    // Where both stylesheets have an attribute of the same name, that of the report wins.
    for (std::size_t i = 0; i < source.AttributeCount(); ++i)
        target.SetAttribute(source.AttributeAt(i).Name(), source.AttributeAt(i).Value());
    // The report's own templates are placed after the common ones and keep their order.
    for (const Xml::Node& child : source.Children())
        target.AppendChild(child);
    return stylesheet;
}

std::string CPdfReportGenerator::TransformToHtml(const Report& report, std::u16string_view date) const
{
    const Xml::Document stylesheet = LoadStylesheet(report.templateName);
    // The values are written into the stylesheet itself, so this must happen before the
    // transformation.
    FillDeviceRows(stylesheet, m_dataSet);
    // An unknown tag is passed on as an empty text, while the device rows show the text for values
    // that weren't read.
    const ValueText tag = GetValueText(m_dataSet.GetPrimitiveParameter(ParameterIds::tag));
    return Xml::TransformToText(
        report.data, stylesheet,
        {{u"tag", tag.isKnown ? tag.value : u""}, {u"title", report.title}, {u"date", std::u16string(date)}});
}

std::string CPdfReportGenerator::ConvertToPdf(const std::filesystem::path& html, const Report& report) const
{
    // The result is placed beside the HTML file, so "report.html" leads to "report.pdf" in the
    // same scratch folder.
    const std::filesystem::path pdf = std::filesystem::path(html).replace_extension("pdf");
    std::vector<std::u16string> arguments = {PathText(html), PathText(pdf)};
    // After the input and output files, the converter gets the folder of each picture. Two
    // pictures from one folder pass it twice.
    for (const std::filesystem::path& picture : report.pictures)
        arguments.push_back(PathText(picture.parent_path()));

    const std::filesystem::path program = NativePath(CombinePath(m_folder, u"html_to_pdf"));
    const std::optional<int> exitCode = RunConverter(program, arguments);
    // No exit code means that the program didn't run to its end, which is told apart from a
    // program that ran and reported an error.
    if (!exitCode)
        throw CBaseException(GetLanguageText(TextKey{u"PDF_PROGRAM_MISSING"}), PathText(program));
    if (exitCode != 0) {
        throw CBaseException(GetLanguageText(TextKey{u"PDF_PROGRAM_FAILED"}),
                             Format(u"%s (%d)", PathText(program), *exitCode));
    }
    // An exit code of zero isn't enough, so the file is checked as well. An unreadable, empty or
    // truncated file gives empty content and ends in the exception below.
    std::string content = ReadPdf(pdf);
    if (content.empty())
        throw CBaseException(GetLanguageText(TextKey{u"PDF_FILE_INCOMPLETE"}), PathText(pdf));
    return content;
}
