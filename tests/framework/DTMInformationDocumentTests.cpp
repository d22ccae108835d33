/*
 * Checks how the information document is loaded from a template, stamped with an FDT version,
 * extended with schema paths and device types, and searched for a device type. The fixture sets
 * the text for NAME before it loads the template, so that the text is there when the key is
 * replaced, and it hands the status of its instance to the document. The tests then change the
 * status or the document and read the result through the getters or from the XML nodes.
 */
#include "framework/DTMInformationDocument.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "tests/framework/TestInstance.h"

#include <gtest/gtest.h>

namespace {

// One key is closed and has a text, the other is never closed and has to stay as it stands. Only
// the first device type has an id.
constexpr std::u16string_view Template =
    u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>"
    u"<FDTVersion major='0' minor='0' release='7' build='8'/><fdt:VersionInformation name='{NAME}' vendor='{open'/>"
    u"<DtmDeviceTypes>"
    u"<fdt:DtmDeviceType dtmDevTypeID='1'><fdt:VersionInformation name='one'/></fdt:DtmDeviceType>"
    u"<fdt:DtmDeviceType><fdt:VersionInformation name='two'/></fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>";

class DTMInformationDocumentTests : public testing::Test
{
protected:
    DTMInformationDocumentTests()
    {
        GetLanguageSupport().SetText(u"NAME", u"Valves");
        m_document.LoadTemplate(Template);
    }

    // Must stand before the document, whose initializer takes the status from it; members are
    // built in this order and destroyed in reverse.
    TestInstance m_instance;
    CDTMInformationDocument m_document{(*m_instance).GetStatus()};
};

CDeviceType MakeDeviceType(std::u16string_view id, std::u16string_view name)
{
    CDeviceType deviceType(TestInstance::DeviceType, nullptr);
    deviceType.SetDtmDevTypeID(id);
    deviceType.SetVersionInfo({.name = name});
    return deviceType;
}

} // namespace

TEST_F(DTMInformationDocumentTests, PutsTextsInPlaceOfKeys)
{
    const Xml::Node information = m_document.GetDocument().SelectSingleNode(u"//DtmInfo/fdt:VersionInformation");
    EXPECT_EQ(information.GetAttribute(u"name"), u"Valves");
    EXPECT_EQ(information.GetAttribute(u"vendor"), u"{open");
}

TEST_F(DTMInformationDocumentTests, WritesReleaseAndBuildForNewFramesOnly)
{
    for (const auto& [version, release, build] :
         {std::tuple(Fdt::Version::V1_2, 0u, 0u), std::tuple(Fdt::Version::V1_2_1, 1u, 42u)}) {
        (*m_instance).GetStatus().SetFdtVersion(version);
        m_document.SetFdtVersion({.major = 1, .minor = 2, .release = 1, .build = 42});
        const FdtVersionNumber read = m_document.GetFdtVersion();
        EXPECT_EQ(read.major, 1u);
        EXPECT_EQ(read.minor, 2u);
        EXPECT_EQ(read.release, release);
        EXPECT_EQ(read.build, build);
        // For 1.2 the template's build 8 stays in the XML, although the getter answers 0.
        const bool isOld = version == Fdt::Version::V1_2;
        EXPECT_EQ(m_document.GetDocument().SelectSingleNode(u"//FDTVersion/@build").Value(), isOld ? u"8" : u"42");
    }
}

TEST_F(DTMInformationDocumentTests, ListsSchemaPathsBehindTheVersions)
{
    m_document.AddSchemaPath(u"A", u"a");
    m_document.AddSchemaPath(u"B", u"b");
    // Index 2 follows FDTVersion at 0 and VersionInformation at 1.
    const Xml::Node paths = m_document.GetDocument().SelectSingleNode(u"//DtmInfo").Children().at(2);
    ASSERT_EQ(paths.Name(), u"DtmSchemaPaths");
    ASSERT_EQ(paths.Children().size(), 2u);
    // The path added last comes first.
    EXPECT_EQ(paths.FirstChild().GetAttribute(u"fdt:busCategory"), u"B");
}

TEST_F(DTMInformationDocumentTests, HandsOutItsOwnDeviceTypes)
{
    EXPECT_EQ(m_document.GetDeviceTypeCount(), 2u);
    // Indexes start at 0, so 2 is one past the end and gives an empty device type.
    EXPECT_TRUE(m_document.GetDeviceType(2).IsEmpty());
    m_document.GetDeviceType(1).AddDeviceIcon(std::nullopt, u"two.ico");
    EXPECT_NE(m_document.GetXML().find(u"two.ico"), std::u16string::npos);

    EXPECT_TRUE(m_document.HasDeviceType(MakeDeviceType(u"1", u"one")));
    EXPECT_FALSE(m_document.HasDeviceType(MakeDeviceType(u"2", u"one")));
    EXPECT_FALSE(m_document.HasDeviceType(MakeDeviceType(u"1", u"two")));

    CDeviceType third = MakeDeviceType(u"3", u"three");
    m_document.AddDeviceType(third);
    // Changed only after it was added, yet the document shows the new id, as both share one
    // element.
    third.SetDtmDevTypeID(u"4");
    EXPECT_EQ(m_document.GetDeviceType(2).GetDtmDevTypeID(), u"4");
}
