#include "platform/files/AtomicFile.h"

#include "platform/com/Guid.h"
#include "platform/text/Utf8.h"

#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace {

bool CreateFile(const std::filesystem::path& path, std::string_view content)
{
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0)
        return false;
    bool isWritten = true;
    while (isWritten && !content.empty()) {
        const ssize_t count = TEMP_FAILURE_RETRY(write(file, content.data(), content.size()));
        isWritten = count > 0;
        content.remove_prefix(isWritten ? count : 0);
    }
    isWritten = isWritten && fsync(file) == 0;
    const int error = errno;
    close(file);
    errno = error;
    return isWritten;
}

} // namespace

void WriteFileAtomically(const std::filesystem::path& path, std::string_view content)
{
    // If the path is a link, its target is replaced, not the link.
    const std::filesystem::path target = std::filesystem::weakly_canonical(path);
    const std::filesystem::path newFile = target.native() + ToUtf8(Guid::Create().ToString());

    std::error_code error;
    if (!CreateFile(newFile, content))
        error.assign(errno, std::generic_category());
    std::error_code isNew;
    const auto permissions = std::filesystem::status(target, isNew).permissions();
    // Some network drives let nobody change permissions, and give all files the same.
    if (!error && !isNew && std::filesystem::status(newFile, error).permissions() != permissions)
        std::filesystem::permissions(newFile, permissions, error);
    if (!error)
        std::filesystem::rename(newFile, target, error);
    if (!error)
        return;

    std::error_code ignored;
    std::filesystem::remove(newFile, ignored);
    throw std::filesystem::filesystem_error("cannot write", target, error);
}

std::filesystem::path WriteNewFile(const std::filesystem::path& path, std::string_view content)
{
    std::filesystem::path free = path;
    // An empty file reserves the name.
    for (int number = 2; !CreateFile(free, {}); ++number) {
        if (errno != EEXIST)
            throw std::filesystem::filesystem_error("cannot write", free,
                                                    std::error_code(errno, std::generic_category()));
        free.replace_filename(path.stem().native() + " (" + std::to_string(number) + ")" + path.extension().native());
    }
    try {
        WriteFileAtomically(free, content);
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(free, ignored);
        throw;
    }
    return free;
}
