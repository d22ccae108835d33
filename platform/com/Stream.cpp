#include "platform/com/Stream.h"

#include "platform/com/ComObject.h"
#include "platform/files/NativePath.h"

#include <algorithm>
#include <bit>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <new>
#include <stdexcept>
#include <unistd.h>
#include <vector>

static_assert(std::endian::native == std::endian::little, "streams hold numbers as they stand in memory");

namespace {

template <typename Number, typename Value>
void SetResult(Number* result, Value value)
{
    if (result)
        *result = static_cast<Number>(value);
}

class MemoryStream : public ComObject<IStream>
{
public:
    HRESULT Read(void* bytes, std::uint32_t size, std::uint32_t* read) override
    {
        const std::uint64_t left = m_bytes.size() - std::min<std::uint64_t>(m_position, m_bytes.size());
        const auto count = static_cast<std::uint32_t>(std::min<std::uint64_t>(size, left));
        if (count > 0)
            std::memcpy(bytes, m_bytes.data() + m_position, count);
        m_position += count;
        SetResult(read, count);
        return S_OK;
    }

    HRESULT Write(const void* bytes, std::uint32_t size, std::uint32_t* written) override
    {
        SetResult(written, 0);
        if (size == 0)
            return S_OK;
        try {
            m_bytes.resize(std::max<std::uint64_t>(m_bytes.size(), m_position + size));
        } catch (const std::bad_alloc&) {
            return E_OUTOFMEMORY;
        } catch (const std::length_error&) {
            return E_OUTOFMEMORY;
        }
        std::memcpy(m_bytes.data() + m_position, bytes, size);
        m_position += size;
        SetResult(written, size);
        return S_OK;
    }

    HRESULT Seek(std::int64_t offset, Origin origin, std::uint64_t* position) override
    {
        const std::uint64_t start = origin == Origin::Start     ? 0
                                    : origin == Origin::Current ? m_position
                                                                : m_bytes.size();
        std::int64_t target = 0;
        if (__builtin_add_overflow(static_cast<std::int64_t>(start), offset, &target) || target < 0)
            return E_INVALIDARG;
        m_position = static_cast<std::uint64_t>(target);
        SetResult(position, m_position);
        return S_OK;
    }

private:
    std::vector<std::uint8_t> m_bytes;
    std::uint64_t m_position = 0;
};

class FileStream : public ComObject<IStream>
{
public:
    explicit FileStream(int file) : m_file(file) {}
    ~FileStream() override { close(m_file); }

    HRESULT Read(void* bytes, std::uint32_t size, std::uint32_t* read) override
    {
        return Answer(TEMP_FAILURE_RETRY(::read(m_file, bytes, size)), read);
    }

    HRESULT Write(const void*, std::uint32_t, std::uint32_t*) override { return E_FAIL; }

    HRESULT Seek(std::int64_t offset, Origin origin, std::uint64_t* position) override
    {
        const int whence = origin == Origin::Start ? SEEK_SET : origin == Origin::Current ? SEEK_CUR : SEEK_END;
        return Answer(lseek(m_file, offset, whence), position);
    }

private:
    template <typename Number>
    static HRESULT Answer(std::int64_t value, Number* result)
    {
        SetResult(result, std::max<std::int64_t>(value, 0));
        return value < 0 ? E_FAIL : S_OK;
    }

    int m_file;
};

} // namespace

ComPtr<IStream> CreateMemoryStream()
{
    return MakeCom<MemoryStream>();
}

ComPtr<IStream> OpenFileStream(std::u16string_view path)
{
    const std::filesystem::path name = NativePath(path);
    const int file = TEMP_FAILURE_RETRY(open(name.c_str(), O_RDONLY | O_CLOEXEC));
    if (file < 0)
        throw std::filesystem::filesystem_error("cannot open", name, {errno, std::generic_category()});
    return MakeCom<FileStream>(file);
}

HRESULT ReadAvailable(IStream& stream, void* bytes, std::uint32_t size, std::uint32_t& read)
{
    for (read = 0; read < size;) {
        std::uint32_t count = 0;
        const HRESULT result = stream.Read(static_cast<std::uint8_t*>(bytes) + read, size - read, &count);
        read += count;
        if (result != S_OK)
            return result;
        if (count == 0)
            break;
    }
    return S_OK;
}

HRESULT ReadExactly(IStream& stream, void* bytes, std::uint32_t size)
{
    std::uint32_t read = 0;
    const HRESULT result = ReadAvailable(stream, bytes, size, read);
    return result == S_OK && read < size ? E_FAIL : result;
}

HRESULT WriteExactly(IStream& stream, const void* bytes, std::uint32_t size)
{
    std::uint32_t written = 0;
    const HRESULT result = stream.Write(bytes, size, &written);
    return result == S_OK && written != size ? E_FAIL : result;
}

HRESULT ReadCharacters(IStream& stream, std::uint32_t size, std::u16string& text)
{
    constexpr std::uint32_t unit = sizeof(char16_t);
    constexpr std::uint32_t block = 65536;
    text.clear();
    if (size % unit != 0)
        return E_FAIL;
    for (std::uint32_t left = size; left > 0;) {
        const std::uint32_t count = std::min(left, block);
        const std::size_t end = text.size();
        text.resize(end + count / unit);
        const HRESULT result = ReadExactly(stream, text.data() + end, count);
        if (result != S_OK)
            return result;
        left -= count;
    }
    return S_OK;
}
