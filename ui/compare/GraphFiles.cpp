#include "ui/compare/GraphFiles.h"

#include "platform/files/AtomicFile.h"
#include "platform/files/ReadFile.h"
#include "platform/text/Numbers.h"
#include "platform/window/QtText.h"

#include <QDateTime>
#include <QRegularExpression>
#include <algorithm>
#include <vector>

namespace fs = std::filesystem;

namespace {

constexpr std::u16string_view extension = u".zvq50graphdata";
constexpr std::size_t keptFiles = 19;

fs::path MakeArchiveName(const fs::path& currentFile)
{
    const QString time = QDateTime::currentDateTime().toString(QStringLiteral("yyyy-MM-dd HH-mm-ss"));
    const std::u16string base = (currentFile.parent_path() / currentFile.stem()).u16string() + u" " + FromQt(time);
    fs::path name = base + std::u16string(extension);
    for (int number = 1; fs::exists(name); ++number)
        name = base + u" (" + PrintNumber(number) + u")" + std::u16string(extension);
    return name;
}

/// Checks the whole name, so that a user's own file is never mistaken for an archive copy.
bool IsArchiveOf(const fs::path& currentFile, const fs::path& file)
{
    const QRegularExpression pattern(
        QRegularExpression::anchoredPattern(QRegularExpression::escape(ToQt(currentFile.stem().u16string())) +
                                            QStringLiteral(" \\d{4}-\\d\\d-\\d\\d \\d\\d-\\d\\d-\\d\\d( \\(\\d+\\))?") +
                                            QRegularExpression::escape(ToQt(extension))));
    return pattern.match(ToQt(file.filename().u16string())).hasMatch();
}

} // namespace

fs::path MakeGraphFileName(const TestType& type, GraphKind kind)
{
    const bool isBaseline = kind == GraphKind::Baseline;
    return std::u16string(isBaseline ? u"baseline_" : u"current_") +
           std::u16string(isBaseline ? type.baselineName : type.currentName) + std::u16string(extension);
}

bool ArchiveGraphFile(const fs::path& currentFile)
try {
    const fs::path copy = MakeArchiveName(currentFile);
    WriteFileAtomically(copy, ReadFile(currentFile).value());
    // The copy keeps the time of the data, as the oldest copies are deleted first.
    std::error_code error;
    fs::last_write_time(copy, fs::last_write_time(currentFile, error), error);
    return true;
} catch (const std::exception&) {
    return false;
}

void PruneArchive(const fs::path& currentFile)
{
    using File = std::pair<fs::file_time_type, fs::path>;
    std::vector<File> copies;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(currentFile.parent_path(), error)) {
        if (IsArchiveOf(currentFile, entry.path()))
            copies.emplace_back(entry.last_write_time(error), entry.path());
    }
    std::ranges::sort(copies);
    constexpr std::size_t keptCopies = keptFiles - 1;
    const std::size_t surplus = copies.size() > keptCopies ? copies.size() - keptCopies : 0;
    // Files that can't be deleted now are tried again after the next save.
    for (std::size_t index = 0; index < surplus; ++index)
        fs::remove(copies[index].second, error);
}
