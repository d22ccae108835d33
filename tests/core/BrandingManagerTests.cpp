#include "core/BrandingManager.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

constexpr std::string_view branding = R"(<DTMBrandingData xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
<DTMInformationXML><FDT><DtmInfo/></FDT></DTMInformationXML>
<SupportedDeviceTypes>
<DeviceType name="Joe's valve"><DeviceTypeInfoXML><fdt:DtmDeviceType/></DeviceTypeInfoXML>
<DTMDeviceIdentInfoXML protocolId="ABC"><FDT id="1"/></DTMDeviceIdentInfoXML>
<DevicePicture path="pictures/valve.png"/><DeviceIcon path="/icons/valve.ico"/></DeviceType>
<DeviceType name="Pump"><LargeDevicePicture path="/large/pump.png"/></DeviceType>
<DeviceType name="Fan"><LargeDevicePicture path="/large/fan.png"/></DeviceType>
</SupportedDeviceTypes></DTMBrandingData>)";

} // namespace

TEST(BrandingManagerTests, AnswersFromItsFile)
{
    const TemporaryFolder folder;
    folder.Write("branding.xml", branding);
    CBrandingManager manager;
    ASSERT_TRUE(manager.Initialize(folder / u"", u"branding.xml"));
    EXPECT_EQ(manager.GetDevicePicturePath(u"Joe's valve"), folder / u"pictures/valve.png");
    EXPECT_EQ(manager.GetDeviceIconPath(u"Joe's valve"), u"/icons/valve.ico");
    EXPECT_EQ(manager.GetDeviceIconPath(u"joe's valve"), u"");
    EXPECT_EQ(manager.GetLargeDevicePicturePath(u"Fan"), u"/large/fan.png");
    EXPECT_EQ(manager.GetLargeDevicePicturePath(u""), u"/large/pump.png");
    EXPECT_EQ(manager.GetCompanyHomePageURL(), u"");
    EXPECT_EQ(manager.GetDeviceIdentInformation(u"Joe's valve", u"abc").GetAttribute(u"id"), u"1");
    EXPECT_FALSE(manager.GetDeviceIdentInformation(u"Joe's valve", u"other"));

    // Each caller has a document of his own.
    manager.GetDTMInformation().AppendChild(manager.GetDTMInformation());
    EXPECT_EQ(manager.GetDTMInformation().SelectNodes(u".//fdt:DtmDeviceType").size(), 1u);
}

TEST(BrandingManagerTests, IsEmptyWithoutItsFile)
{
    const TemporaryFolder folder;
    folder.Write("other.xml", "<Other/>");
    CBrandingManager manager;
    for (const std::u16string_view file : {u"other.xml", u"missing.xml"}) {
        EXPECT_FALSE(manager.Initialize(folder / u"", file));
        EXPECT_FALSE(manager.GetDTMInformation());
        EXPECT_EQ(manager.GetAboutFilePath(), u"");
    }
}
