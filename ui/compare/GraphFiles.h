#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string_view>

/// A valve test with a response graph. The tests are in the order of the list from which users choose.
struct TestType
{
    std::u16string_view label;
    std::uint32_t methodId;
    // Parts of the file names. Both partial stroke tests have the same baseline.
    std::u16string_view baselineName;
    std::u16string_view currentName;
};

constexpr std::array<TestType, 7> testTypes{{
    {u"Full Stroke Time", 20027, u"stroke_time", u"stroke_time"},
    {u"Normal Step Test", 20028, u"normal_step", u"normal_step"},
    {u"Large Step Test", 20029, u"large_step", u"large_step"},
    {u"Small Step Test", 20030, u"small_step", u"small_step"},
    {u"Baseline PST", 20050, u"pst_base", u"pst_base"},
    {u"Normal PST", 20051, u"pst_base", u"pst_normal"},
    {u"Trace Test", 20044, u"trace", u"trace"},
}};

enum class GraphKind
{
    Baseline,
    Current,
};

std::filesystem::path MakeGraphFileName(const TestType& type, GraphKind kind);

/// Copies the current data, which have just been saved, to a file with the time in its name. Returns false when that
/// fails; the current file is as it was then.
bool ArchiveGraphFile(const std::filesystem::path& currentFile);

/// Deletes the oldest archive copies of the current data, so that 19 files remain. The current file is one of them.
void PruneArchive(const std::filesystem::path& currentFile);
