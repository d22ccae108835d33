/*
 * Turns the version data of the system into readable texts. GetOSName first sorts out systems that
 * it can't name in detail, then picks a product name by major and minor version and finally adds
 * the service pack. The helpers for versions 5 and 6 add edition and bitness themselves, as not
 * every product shows them.
 */
#include "runtime/WinOSInfo.h"

#include "platform/text/Format.h"

#include <iterator>
#include <string_view>
#include <utility>

namespace {

constexpr std::u16string_view OtherWindows =
    u"Microsoft OS other than Windows 2000, XP, 2003 Server, 2008 Server, Vista, 7";

/// The index is the product type of Windows.
constexpr std::u16string_view editions[] = {
    u"An unknown NAME_PRODUCT",
    u"Ultimate Edition",
    u"Home Basic Edition",
    u"Home Premium Edition",
    u"Enterprise Edition",
    u"Home Basic Edition",
    u"Business Edition",
    u"Server Standard Edition (full installation)",
    u"Server Datacenter Edition (full installation)",
    u"Small Business Server",
    u"Server Enterprise Edition (full installation)",
    u"Starter Edition",
    u"Server Datacenter Edition (core installation)",
    u"Server Standard Edition (core installation)",
    u"Server Enterprise Edition (core installation)",
    u"Server Enterprise Edition for Itanium-based Systems",
    u"Business Edition",
    u"Web Server Edition (full installation)",
    u"Cluster Server Edition",
    u"Home Server Edition",
    u"Storage Server Express Edition",
    u"Storage Server Standard Edition",
    u"Storage Server Workgroup Edition",
    u"Storage Server Enterprise Edition",
    u"Server for Small Business Edition",
    u"Small Business Server Premium Edition",
};

// The text brings its own separator, so callers can append it directly. Other architectures add
// nothing.
std::u16string_view BitnessOf(const SystemVersion& version)
{
    switch (version.architecture) {
    case ProcessorArchitecture::X64:
        return u", 64-bit";
    case ProcessorArchitecture::X86:
        return u", 32-bit";
    default:
        return u"";
    }
}

// For example, minor version 1 with edition 1 on X64 gives "Microsoft Windows 7 Ultimate Edition,
// 64-bit".
std::u16string NameVersion6(const SystemVersion& version)
{
    std::u16string name(OtherWindows);
    if (version.minor == 0)
        name = version.isWorkstation ? u"Microsoft Windows Vista" : u"Microsoft Windows Server 2008";
    else if (version.minor == 1)
        name = u"Microsoft Windows 7";

    // The table covers the product types 0 to 25. The check keeps larger values from reading past
    // its end, and the name then has no edition.
    if (version.edition < std::size(editions))
        name.append(u" ").append(editions[version.edition]);
    return name.append(BitnessOf(version));
}

std::u16string NameVersion5(const SystemVersion& version)
{
    // Returns early, so the Windows 2000 names carry no bitness.
    if (version.minor == 0)
        return version.isWorkstation ? u"Microsoft Windows 2000 Professional" : u"Microsoft Windows 2000 Server";

    // Version 5.2 is shared by the 64-bit Windows XP Professional and Windows Server 2003, so the
    // minor version alone isn't enough there and `isWorkstation` decides.
    std::u16string name = u"Microsoft ";
    if (version.minor == 1)
        name += version.isPersonalEdition ? u"Windows XP Home Edition" : u"Windows XP Professional";
    else if (version.isWorkstation)
        name += u"Windows XP Professional";
    else
        name += version.isServerRelease2 ? u"Windows Server 2003 R2" : u"Windows Server 2003";
    return name.append(BitnessOf(version));
}

std::u16string NameWindows(const SystemVersion& version)
{
    switch (version.major) {
    case 5:
        return NameVersion5(version);
    case 6:
        return NameVersion6(version);
    default:
        return u"Microsoft ";
    }
}

} // namespace

CWinOSInfo::CWinOSInfo(SystemVersion version) : m_version(std::move(version)) {}

std::u16string CWinOSInfo::GetOSName() const
{
    // Such a system supplies its complete name, to which nothing is added.
    if (m_version.family == SystemFamily::OtherSystem)
        return m_version.name;
    if (m_version.family == SystemFamily::OtherWindows || m_version.major < 5)
        return std::u16string(OtherWindows);

    std::u16string name = NameWindows(m_version);
    if (!m_version.servicePack.empty())
        name.append(u",").append(m_version.servicePack);
    return name;
}

std::u16string CWinOSInfo::GetOSVersion() const
{
    // Version 6.1 with build 7601 gives "6.1.7601 build 7601".
    return Format(u"%d.%d.%d build %d", m_version.major, m_version.minor, m_version.build, m_version.build);
}
