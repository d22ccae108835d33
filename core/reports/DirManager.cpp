/*
 * Finds the folders for reports, recorded tests and pictures, and creates folders and temporary
 * files on demand.
 */
#include "core/reports/DirManager.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "platform/files/Paths.h"
#include "platform/system/HostSystem.h"
#include "positioner/ParameterIds.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <string_view>
#include <unistd.h>

namespace {

std::filesystem::path GetBaseFolder(KnownFolder folder)
{
    return GetHostSystem().GetFolder(folder) / "Varnet Zorvik" / "ZV-Q50";
}

} // namespace

std::filesystem::path GetReportFolder()
{
    return GetBaseFolder(KnownFolder::Documents);
}

std::filesystem::path GetTestResponseFolder(const IVirtualMemory& dataSet)
{
    const ValueBytes id = dataSet.GetPrimitiveParameter(ParameterIds::device_id).GetRawValue();
    // An id whose bytes are all zero, or that has no bytes, counts as unknown. Tests then go to
    // the common folder itself, without a subfolder for the device.
    const bool isKnown = std::ranges::any_of(id, [](std::uint8_t byte) { return byte != 0; });
    const std::filesystem::path folder = GetBaseFolder(KnownFolder::CommonData);
    return isKnown ? folder / CConversions::bytes_to_hex_string(id) : folder;
}

void MakeFolder(const std::filesystem::path& folder)
{
    // With an error code, the library reports a failure here instead of throwing its own exception
    // type. A folder that already exists is no error.
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error)
        throw CBaseException(SourceLocation(), PathText(folder), error.value());
}

std::filesystem::path GetTempImagePath()
{
    constexpr std::string_view extension = ".png";
    const std::filesystem::path folder = GetHostSystem().GetFolder(KnownFolder::LocalData);
    MakeFolder(folder);
    std::string name = folder / "ZV-Q50-XXXXXX.png";
    // `mkstemps` replaces the six X in place, so the name must be a writable string. The length 4
    // tells it that ".png" follows them. It also creates the file, so no one else can get the same
    // name.
    const int file = mkstemps(name.data(), extension.size());
    if (file < 0)
        throw CBaseException(SourceLocation(), PathText(name), errno);
    // Only the descriptor is closed. The empty file stays and keeps the name taken.
    close(file);
    return name;
}
