#include "platform/files/ScratchFolder.h"
#include "tests/support/FullDisk.h"
#include "ui/compare/GraphFiles.h"
#include "ui/compare/GraphView.h"

#include <fstream>
#include <gtest/gtest.h>

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using Compare::CGraphView;

namespace {

void Write(const fs::path& file, std::string_view content)
{
    std::ofstream(file) << content;
}

std::size_t CountFiles(const fs::path& folder)
{
    return static_cast<std::size_t>(std::distance(fs::directory_iterator(folder), fs::directory_iterator()));
}

TEST(GraphFileTests, BringBackEveryPointAndAxis)
{
    const ScratchFolder folder;
    const fs::path file = folder.Path() / "current_trace.zvq50graphdata";
    CGraphView recorded(nullptr);
    recorded.SetTimes(0, 45, 0.1);
    recorded.SetTravel({80, 30}, {70, 40});
    for (const double position : {100.0, 99.9, 1.0 / 3})
        recorded.AddSample(100, position);
    recorded.SetResults({{u"435", u"  4.2"}, {u"766", u"2(Time Out)"}});
    recorded.Save(file);

    CGraphView loaded(nullptr);
    ASSERT_EQ(loaded.Load(file), CGraphView::LoadResult::Loaded);
    EXPECT_EQ(loaded.GetChannel(1).points, recorded.GetChannel(1).points);
    EXPECT_EQ(loaded.GetResults(), recorded.GetResults());
    EXPECT_EQ(loaded.GetXAxis().span, 45);
    EXPECT_EQ(loaded.GetChannel(1).valueAxis.minimum, 70);
}

TEST(GraphFileTests, RefuseAFileThatIsNoneAndShowNothingOfIt)
{
    const ScratchFolder folder;
    const fs::path file = folder.Path() / "file";
    constexpr std::string_view start =
        "<GraphData xAxisMin='0' xAxisSpan='10'><TpChannel><data x='0' y='1'/></TpChannel>";
    const std::pair<const char*, std::string> cases[] = {
        {"cut off", std::string(start)},
        {"no number", std::string(start) + "<ApChannel><data x='0' y='?'/></ApChannel></GraphData>"},
        {"more than a test can record", std::string(start) + std::string(9'000'000, ' ') + "<ApChannel/></GraphData>"},
        {"a channel is missing", std::string(start) + "</GraphData>"},
        {"an axis without length", "<GraphData xAxisSpan='0'><TpChannel/><ApChannel/></GraphData>"},
        {"something else", "<html/>"},
    };
    for (const auto& [description, content] : cases) {
        SCOPED_TRACE(description);
        Write(file, content);
        CGraphView graph(nullptr);
        graph.AddSample(1, 1);
        EXPECT_EQ(graph.Load(file), CGraphView::LoadResult::Damaged);
        EXPECT_TRUE(graph.GetChannel(0).points.empty());
        EXPECT_TRUE(fs::exists(file));
    }
    EXPECT_EQ(CGraphView(nullptr).Load(folder.Path() / "none"), CGraphView::LoadResult::NoFile);
}

TEST(GraphFileTests, FailWhenTheyCannotBeWritten)
{
    const ScratchFolder folder;
    CGraphView graph(nullptr);
    const fs::path file = folder.Path() / "new folder" / "file";
    graph.Save(file);
    EXPECT_THROW(graph.Save(file / "file"), std::exception);
}

TEST(GraphFileTests, FullDiskLeavesNoCopyInParts)
{
    const ScratchFolder folder;
    const fs::path current = folder.Path() / MakeGraphFileName(testTypes[6], GraphKind::Current);
    Write(current, std::string(2000, ' '));
    {
        const FullDisk disk(1000);
        EXPECT_FALSE(ArchiveGraphFile(current));
    }
    EXPECT_EQ(CountFiles(folder.Path()), 1u);
}

TEST(GraphFileTests, KeepTheNewestCopiesAndEverythingThatIsNone)
{
    const ScratchFolder folder;
    const fs::path current = folder.Path() / MakeGraphFileName(testTypes[6], GraphKind::Current);
    EXPECT_EQ(current.filename(), "current_trace.zvq50graphdata");
    const auto now = fs::file_time_type::clock::now();
    const auto makeCopy = [&](int number) {
        const std::string second = (number < 10 ? "0" : "") + std::to_string(number);
        const fs::path copy = folder.Path() / ("current_trace 2024-05-17 14-03-" + second + ".zvq50graphdata");
        Write(copy, "");
        fs::last_write_time(copy, now - 100h + number * 1h);
        return copy;
    };
    const fs::path oldest = makeCopy(0);
    for (int number = 1; number < 25; ++number)
        makeCopy(number);
    // These files are older than all copies, but aren't copies themselves.
    for (const char* const name :
         {"my current_trace notes.zvq50graphdata", "current_trace.zvq50graphdata", "baseline_trace.zvq50graphdata"}) {
        Write(folder.Path() / name, "");
        fs::last_write_time(folder.Path() / name, now - 1000h);
    }
    PruneArchive(current);
    EXPECT_FALSE(fs::exists(oldest));
    EXPECT_TRUE(fs::exists(current));
    EXPECT_EQ(CountFiles(folder.Path()), 18u + 3);

    // Two within a second are two files.
    EXPECT_TRUE(ArchiveGraphFile(current));
    EXPECT_TRUE(ArchiveGraphFile(current));
    EXPECT_EQ(CountFiles(folder.Path()), 18u + 3 + 2);
}

} // namespace
