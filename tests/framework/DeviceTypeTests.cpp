/*
 * Checks how a device type reads, changes and writes its XML element. Most tests wrap a fragment
 * of XML in a device type, call the adders or getters, and compare the answers or the order of the
 * child elements. Copies work on one shared element while each keeps its own dirty mark, so a
 * change through one shows in the other. The file test also passes in a status, because the FDT
 * version decides whether the path of the information file is kept.
 */
#include "framework/DeviceType.h"
#include "platform/com/ComError.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "tests/framework/TestInstance.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/ErrorOf.h"

#include <gtest/gtest.h>

namespace {

using enum Fdt::DeviceGraphicState;

// Wraps the content in the root element and declares the fdt prefix, so that the cases can use it.
// There is no status, hence no FDT version.
CDeviceType Make(std::u16string_view content)
{
    return {Format(u"<fdt:DtmDeviceType xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>%s</fdt:DtmDeviceType>", content),
            nullptr};
}

/// The names of the children, with the value of one attribute.
std::string Children(const CDeviceType& deviceType, std::u16string_view query, std::u16string_view attribute)
{
    // Each child becomes "name:value " with a space behind it. A child without the attribute
    // leaves nothing after the colon, as in "BusCategories: ".
    std::string children;
    for (const Xml::Node& child : deviceType.GetElement().SelectSingleNode(query).Children())
        children += ToUtf8(child.BaseName()) + ":" + ToUtf8(child.GetAttribute(attribute)) + " ";
    return children;
}

} // namespace

TEST(DeviceTypeTests, KnowsWhetherItHasChanged)
{
    CDeviceType deviceType;
    // An empty device type counts as changed, but it has no element yet, so writing it and setting
    // a value both fail.
    EXPECT_TRUE(deviceType.IsDirty());
    EXPECT_EQ(ErrorOf([&] { deviceType.WriteToXML(); }), ErrorCode::NotInitialized);
    EXPECT_EQ(ErrorOf([&] { deviceType.SetDtmDevTypeID(u"1"); }), ErrorCode::NotInitialized);

    deviceType.ReadFromXML(TestInstance::DeviceType);
    EXPECT_FALSE(deviceType.IsDirty());
    // The constructor leaves the mark set where ReadFromXML clears it, although both take the same
    // XML.
    EXPECT_TRUE(CDeviceType(TestInstance::DeviceType, nullptr).IsDirty());
    EXPECT_EQ(ErrorOf([&] { deviceType.ReadFromXML(u"<other/>"); }), ErrorCode::InvalidXml);
    // A read that fails keeps the element that was there before.
    EXPECT_EQ(deviceType.GetVerInfo_Name(), u"Valve");

    // Copies share the element, not the mark.
    CDeviceType copy = deviceType;
    copy.SetSubDeviceType(u"rotary");
    EXPECT_EQ(deviceType.GetSubDeviceType(), u"rotary");
    EXPECT_FALSE(deviceType.IsDirty());
    EXPECT_TRUE(copy.IsDirty());
    // GetNode hands out a node of its own: removing the attribute there doesn't touch the device
    // type.
    deviceType.GetNode().RemoveAttribute(u"subDeviceType");
    EXPECT_EQ(deviceType.GetSubDeviceType(), u"rotary");
}

TEST(DeviceTypeTests, ShowsDatesAsTheUserWritesThem)
{
    const auto dateOf = [](std::u16string_view date) {
        return Make(Format(u"<fdt:VersionInformation date='%s'/>", date)).GetVerInfo_LocalDate();
    };
    // The date is written by the rules of the locale, so it is fixed to C, where 2024-05-31
    // becomes 05/31/24. It is unset at the end, so that later tests don't inherit it.
    setenv("LC_ALL", "C", 1);
    EXPECT_EQ(dateOf(u"2024-05-31"), u"05/31/24");
    EXPECT_EQ(dateOf(u""), u"");
    // An empty date is passed on as empty, but text that is no date throws.
    EXPECT_THROW(dateOf(u"yesterday"), ComError);
    unsetenv("LC_ALL");
}

TEST(DeviceTypeTests, FindsPicturesByState)
{
    // %1 stands for DeviceIcon or DeviceBitmap, so each row serves both. The expected text joins
    // the paths for Device, Diagnosis and Oem with spaces; "  " means that none was found. The
    // second row shows the difference: an icon without a state serves all three states, a bitmap
    // without one serves none of them.
    const struct
    {
        const char16_t* pictures;
        std::string icons;
        std::string bitmaps;
    } cases[] = {
        {u"", "  ", "  "},
        {u"<fdt:%1 path='a'/>", "a a a", "  "},
        {u"<fdt:%1 path='a' deviceGraphicState='oem'/>", "  a", "  a"},
        {u"<fdt:%1 path='a' deviceGraphicState='device'/><fdt:%1 path='b' deviceGraphicState='diagnosis'/>", "a b ",
         "a b "},
    };
    for (const auto& c : cases) {
        const auto make = [&](std::u16string_view name) {
            std::u16string content = c.pictures;
            // Replaces each %1, as the last row has two. The loop ends because the names put in
            // contain no %1 themselves.
            for (std::size_t at; (at = content.find(u"%1")) != std::u16string::npos;)
                content.replace(at, 2, name);
            return Make(content);
        };
        const CDeviceType icons = make(u"DeviceIcon");
        const CDeviceType bitmaps = make(u"DeviceBitmap");
        EXPECT_EQ(ToUtf8(icons.GetDeviceIcon(Device) + u" " + icons.GetDeviceIcon(Diagnosis) + u" " +
                         icons.GetDeviceIcon(Oem)),
                  c.icons);
        EXPECT_EQ(ToUtf8(bitmaps.GetDeviceBitmap(Device) + u" " + bitmaps.GetDeviceBitmap(Diagnosis) + u" " +
                         bitmaps.GetDeviceBitmap(Oem)),
                  c.bitmaps);
    }
}

TEST(DeviceTypeTests, FindsDocumentsByLanguageWhenTheyHaveOne)
{
    using enum Fdt::DocumentClassification;
    CDeviceType deviceType = Make(u"");
    deviceType.AddDtmDocument(Help, 0, {.kind = DtmDocument::Kind::Url, .label = u"Help", .path = u"http://help"});
    // The language 0 document also answers for language 9, as long as no Help document has a
    // language of its own.
    EXPECT_EQ(deviceType.GetDtmDocument(Help, 9)->path, u"http://help");

    deviceType.AddDtmDocument(
        Help, 7, {.kind = DtmDocument::Kind::Executable, .label = u"Hilfe", .path = u"hilfe", .parameters = u"-x"});
    // Now that one has language 7, a request for 9 finds nothing and doesn't fall back to another
    // document.
    EXPECT_FALSE(deviceType.GetDtmDocument(Help, 9));
    EXPECT_EQ(deviceType.GetDtmDocument(Help, 7)->parameters, u"-x");
    EXPECT_FALSE(deviceType.GetDtmDocument(Miscellaneous, 0));
}

TEST(DeviceTypeTests, TellsRequiredProtocolsFromSupportedOnes)
{
    CDeviceType deviceType = Make(u"");
    EXPECT_EQ(ErrorOf([&] { deviceType.ExtractRequiredProtocols(); }), ErrorCode::NoProtocols);
    deviceType.AddBusCategory(u"a-supported", u"", CDeviceType::Communication::Supported);
    // A category that is only supported doesn't count as required, so the list is still empty and
    // the call fails as before.
    EXPECT_EQ(ErrorOf([&] { deviceType.ExtractRequiredProtocols(); }), ErrorCode::NoProtocols);
    deviceType.AddBusCategory(u"a-required", u"", CDeviceType::Communication::Required);
    EXPECT_EQ(deviceType.ExtractSupportedProtocols().find(u"a-required"), std::u16string::npos);
    EXPECT_EQ(deviceType.ExtractRequiredProtocols().find(u"a-supported"), std::u16string::npos);
    // Case doesn't matter, but the whole name must match, so "A" alone is not enough.
    EXPECT_TRUE(deviceType.HasProtocol(u"A-Required"));
    EXPECT_FALSE(deviceType.HasProtocol(u"A"));

    // One that says nothing is required, and says so afterwards.
    CDeviceType silent = Make(u"<fdt:BusCategories><fdt:BusCategory busCategory='hart'/></fdt:BusCategories>");
    // Make leaves the mark set. It is cleared here to show that writing the missing communication
    // type into the element doesn't count as a change.
    silent.ClearDirty();
    EXPECT_EQ(ErrorOf([&] { silent.ExtractSupportedProtocols(); }), ErrorCode::NoProtocols);
    EXPECT_NE(silent.ExtractRequiredProtocols().find(u"communicationType=\"required\""), std::u16string::npos);
    EXPECT_NE(silent.WriteToXML().find(u"communicationType=\"required\""), std::u16string::npos);
    EXPECT_FALSE(silent.IsDirty());
}

/// Whatever comes first, the children stand as the schema wants them, the newest of a kind first.
TEST(DeviceTypeTests, KeepsItsChildrenInOrder)
{
    // Two children that stand far apart, so that the later ones have to go before, between and
    // behind them.
    CDeviceType deviceType = Make(u"<fdt:SupportedLanguages/><fdt:ClassificationIds/>");
    // Leaves no trace, because there is no current format yet to which it could be added.
    deviceType.AddSupportedDataSetFormat(u"0", Fdt::LevelOfSupport::Full, u"without a current one");
    deviceType.AddCurrentDataSetFormat(u"2", u"second");
    deviceType.AddSupportedDataSetFormat(u"1", Fdt::LevelOfSupport::Partial, u"first");
    // Replaces the number of the current format, 2 by 3, but the empty description leaves "second"
    // in place.
    deviceType.AddCurrentDataSetFormat(u"3", u"");
    deviceType.AddDeviceBitmap(std::nullopt, u"a");
    deviceType.AddDeviceBitmap(Device, u"b");
    deviceType.AddDtmDocument(Fdt::DocumentClassification::Help, 0, {});
    deviceType.AddDeviceIcon(Device, u"c");
    deviceType.AddDeviceIcon(std::nullopt, u"d");
    // Takes the place of "d", as there is one icon without a state, and stands before "c", which
    // has one. The bitmaps "a" and "b" differ in their state, so both stay.
    deviceType.AddDeviceIcon(std::nullopt, u"e");
    // Both is written as two entries, supported and then required.
    deviceType.AddBusCategory(u"", u"", CDeviceType::Communication::Both);
    deviceType.SetVersionInfo({.name = u"old"});
    // Replaces the first version information; there is no second element.
    deviceType.SetVersionInfo({.name = u"new"});

    EXPECT_EQ(Children(deviceType, u".", u"path"),
              "VersionInformation: SupportedLanguages: BusCategories: DeviceIcon:e DeviceIcon:c DtmDocuments: "
              "DeviceBitmap:b DeviceBitmap:a ClassificationIds: DataSetFormats: ");
    EXPECT_EQ(Children(deviceType, u"fdt:DataSetFormats", u"description"), "Current:second Supported:first ");
    EXPECT_EQ(deviceType.GetCurrentDataSetFormat(), u"3");
    EXPECT_EQ(Children(deviceType, u"fdt:BusCategories/fdt:BusCategory", u"communicationType"),
              "CommunicationTypeEntry:supported CommunicationTypeEntry:required ");
    EXPECT_EQ(deviceType.GetVerInfo_Name(), u"new");
}

TEST(DeviceTypeTests, ReadsItsInformationFromAFile)
{
    const TemporaryFolder folder;
    // The bytes C3 9F are UTF-8 for the one character U+00DF, so the test shows that the file is
    // decoded and not copied byte by byte.
    folder.Write("valve.txt", "Ventil, gro\xC3\x9F");
    folder.Write("empty.txt", "");
    TestInstance instance;
    for (const auto version : {Fdt::Version::V1_2, Fdt::Version::V1_2_1}) {
        (*instance).GetStatus().SetFdtVersion(version);
        // For version 1.2 no path is kept, so the getter stays empty whichever file was read.
        const auto pathWhenNew = [&](const std::u16string& path) {
            return version == Fdt::Version::V1_2 ? std::u16string() : path;
        };
        CDeviceType deviceType(TestInstance::DeviceType, &(*instance).GetStatus());
        deviceType.SetDeviceTypeInformationFromFile(folder / u"missing.txt");
        // A file that is missing sets no path, whatever the version.
        EXPECT_EQ(deviceType.GetDeviceTypeInformationPath(), u"");
        deviceType.SetDeviceTypeInformationFromFile(folder / u"valve.txt");
        EXPECT_EQ(deviceType.GetDeviceTypeInformation(), u"Ventil, gro\u00DF");
        EXPECT_EQ(deviceType.GetDeviceTypeInformationPath(), pathWhenNew(folder / u"valve.txt"));
        deviceType.SetDeviceTypeInformationFromFile(folder / u"empty.txt");
        // An empty file doesn't wipe the text read before, but for 1.2.1 the path already names
        // the new file.
        EXPECT_EQ(deviceType.GetDeviceTypeInformation(), u"Ventil, gro\u00DF");
        EXPECT_EQ(deviceType.GetDeviceTypeInformationPath(), pathWhenNew(folder / u"empty.txt"));
    }
}
