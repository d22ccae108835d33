#pragma once

#include "platform/com/Guid.h"

#include <filesystem>
#include <map>
#include <string>

/// Reads the version of a program or library.
///
/// The version is in a file beside it, whose name has ".version" added. It has lines like "ProductName=Some Tool".
class CFileVersionReader
{
public:
    /// Returns whether there is something to read. The values of an earlier file are forgotten.
    bool Open(const std::filesystem::path& file);
    /// Opens the program or library that contains this address.
    bool OpenModule(const void* address);
    /// Opens the library that a class is registered with.
    bool OpenByCLSID(const Guid& classId);

    // These return an empty text when the value is missing.
    std::u16string GetFileVersion() const { return GetVersion("FileVersion"); }
    std::u16string GetProductVersion() const { return GetVersion("ProductVersion"); }
    std::u16string GetProductName() const { return GetValue("ProductName"); }

private:
    std::u16string GetValue(const std::string& name) const;
    /// Also understands "1, 2, 0, 5", which some tools write.
    std::u16string GetVersion(const std::string& name) const;

    std::map<std::string, std::u16string> m_values;
};
