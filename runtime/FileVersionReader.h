#pragma once

#include "platform/com/Guid.h"

#include <filesystem>
#include <map>
#include <string>

/// Reads what a program or library says about its version.
///
/// That stands in a file beside it, with ".version" behind its name and lines like "ProductName=Some Tool".
class CFileVersionReader
{
public:
    /// Returns whether there is something to read. Forgets what an earlier file said.
    bool Open(const std::filesystem::path& file);
    /// Opens the module that holds this address.
    bool OpenModule(const void* address);
    /// Opens the library that a class is registered with.
    bool OpenByCLSID(const Guid& classId);

    // A value that is missing is an empty text.
    std::u16string GetFileVersion() const { return GetVersion("FileVersion"); }
    std::u16string GetProductVersion() const { return GetVersion("ProductVersion"); }
    std::u16string GetProductName() const { return GetValue("ProductName"); }

private:
    std::u16string GetValue(const std::string& name) const;
    /// Some tools write "1, 2, 0, 5".
    std::u16string GetVersion(const std::string& name) const;

    std::map<std::string, std::u16string> m_values;
};
