/*
 * Checks the system name and the version text made from a SystemVersion. The two Windows helpers
 * build a 64-bit NT record, and the second lets a callback change it, so that each case spells out
 * only what sets it apart. One test leaves the record out and asks the machine it runs on.
 */
#include "platform/text/Utf8.h"
#include "runtime/WinOSInfo.h"

#include <gtest/gtest.h>

namespace {

SystemVersion Windows(int major, int minor)
{
    SystemVersion version;
    version.family = SystemFamily::WindowsNt;
    version.major = major;
    version.minor = minor;
    version.architecture = ProcessorArchitecture::X64;
    version.edition = 26;
    return version;
}

template <typename Change>
SystemVersion Windows(int major, int minor, Change change)
{
    SystemVersion version = Windows(major, minor);
    change(version);
    return version;
}

TEST(WinOSInfoTests, NamesTheSystem)
{
    const std::u16string other = u"Microsoft OS other than Windows 2000, XP, 2003 Server, 2008 Server, Vista, 7";
    const auto onServer = [](SystemVersion& version) { version.isWorkstation = false; };
    // Edition 1 is the one that the first case expects to be named Ultimate.
    const auto ultimate = [](SystemVersion& version) {
        version.edition = 1;
        version.servicePack = u"Service Pack 1";
    };
    // The same number can name two systems: 5.2 is XP Professional on a workstation and Server
    // 2003 otherwise. 6.2 gets the general text with the architecture behind it, while 4.0 and a
    // family other than NT get it bare.
    const struct
    {
        SystemVersion version;
        std::u16string name;
    } cases[] = {
        {Windows(6, 1, ultimate), u"Microsoft Windows 7 Ultimate Edition, 64-bit,Service Pack 1"},
        {Windows(6, 0, onServer), u"Microsoft Windows Server 2008, 64-bit"},
        {Windows(6, 0, [](auto& version) { version.edition = 25; }),
         u"Microsoft Windows Vista Small Business Server Premium Edition, 64-bit"},
        {Windows(6, 2), other + u", 64-bit"},
        {Windows(5, 2), u"Microsoft Windows XP Professional, 64-bit"},
        {Windows(5, 2, onServer), u"Microsoft Windows Server 2003, 64-bit"},
        {Windows(5, 1, [](auto& version) { version.isPersonalEdition = true; }),
         u"Microsoft Windows XP Home Edition, 64-bit"},
        {Windows(5, 0, onServer), u"Microsoft Windows 2000 Server"},
        {Windows(10, 0), u"Microsoft "},
        {Windows(4, 0), other},
        {Windows(6, 1, [](auto& version) { version.family = SystemFamily::OtherWindows; }), other},
    };
    for (const auto& [version, name] : cases)
        EXPECT_EQ(ToUtf8(name), ToUtf8(CWinOSInfo(version).GetOSName()));
}

TEST(WinOSInfoTests, KnowsThisMachine)
{
    // The values differ from machine to machine, so this asks only for a name and for a version
    // that was really filled in.
    EXPECT_NE(u"", CWinOSInfo().GetOSName());
    EXPECT_FALSE(CWinOSInfo().GetOSVersion().starts_with(u"0.0.0"));
}

TEST(WinOSInfoTests, RepeatsTheBuildNumber)
{
    // The build number appears twice, as the third part of the version and again after the word
    // build.
    EXPECT_EQ(u"6.1.7601 build 7601",
              CWinOSInfo(Windows(6, 1, [](auto& version) { version.build = 7601; })).GetOSVersion());
}

} // namespace
