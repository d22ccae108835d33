/*
 * Reads name and value lines from a version file into a map, which the getters then search. The
 * three ways to open differ only in how they find the path, and a failed one leaves the map empty.
 */
#include "runtime/FileVersionReader.h"

#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <fstream>

bool CFileVersionReader::Open(const std::filesystem::path& file)
{
    m_values.clear();
    std::ifstream lines(file.native() + ".version");
    for (std::string line; std::getline(lines, line);) {
        // Only the first "=" separates. In "ProductName=Some Tool" it is at 11, so the value
        // starts at 12. Lines without one are skipped.
        const std::size_t end = line.find('=');
        if (end != line.npos)
            m_values[line.substr(0, end)] = FromUtf8(line.substr(end + 1));
    }
    return !m_values.empty();
}

bool CFileVersionReader::OpenModule(const void* address)
{
    return Open(GetModulePath(address));
}

bool CFileVersionReader::OpenByCLSID(const Guid& classId)
{
    const auto entry = ClassRegistry::Instance().Find(classId);
    return Open(entry ? entry->library : std::filesystem::path());
}

std::u16string CFileVersionReader::GetValue(const std::string& name) const
{
    const auto value = m_values.find(name);
    return value == m_values.end() ? std::u16string() : value->second;
}

std::u16string CFileVersionReader::GetVersion(const std::string& name) const
{
    std::u16string version = GetValue(name);
    std::ranges::replace(version, u',', u'.');
    return version;
}
