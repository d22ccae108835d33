/*
 * Checks how CXMLTagFilter cuts newer elements and attributes out of FDT documents, with one
 * filter each for parameters, information and functions. Every test passes a whole document
 * through Apply and compares the complete text, so an element lost or left by mistake shows up.
 * The inputs mix parts that must go with similar ones that must stay.
 */
#include "framework/XMLTagFilter.h"
#include "platform/text/Utf8.h"
#include "runtime/StringUtilities.h"

#include <gtest/gtest.h>
#include <string>

namespace {

using Filter = std::u16string (CXMLTagFilter::*)(std::u16string_view xml) const;

// Takes the filter as a pointer to member, so one helper serves all three. White space at the end
// of the result is trimmed and does not count in the comparison.
std::string Apply(Filter filter, std::string_view xml)
{
    return ToUtf8(CStringUtilities::TrimRight((CXMLTagFilter(u"TAG").*filter)(FromUtf8(xml))));
}

// Of three BusInformation elements the first stays, without its busCategory and with the first of
// its two SlaveAddress elements. The ranges keep NumberData but lose StringData and TimeData, so
// UpperRange ends up empty rather than removed.
TEST(XMLTagFilterTests, LeavesOneBusInformationInTheParameterDocument)
{
    EXPECT_EQ(Apply(&CXMLTagFilter::FilterParameterDocument,
                    "<FDT xmlns:fdt=\"f\" fdt:modifiedInDevice=\"1\" fdt:dataSetState=\"default\"><DtmDevice>"
                    "<fdt:ChannelReference idref=\"1\"><fdt:ChannelInformation/></fdt:ChannelReference>"
                    "<BusInformation fdt:busCategory=\"HART\"><fdt:BusRedundancy/><SlaveAddress a=\"1\"/>"
                    "<UserDefinedBus/><SlaveAddress a=\"2\"/></BusInformation>"
                    "<BusInformation/><BusInformation/><fdt:SemanticInformation/>"
                    "<fdt:LowerRange><fdt:StringData/><fdt:NumberData/></fdt:LowerRange>"
                    "<fdt:UpperRange><fdt:TimeData/></fdt:UpperRange><fdt:UpperRawValue/></DtmDevice></FDT>"),
              "<FDT xmlns:fdt=\"f\" fdt:dataSetState=\"default\"><DtmDevice>"
              "<fdt:ChannelReference idref=\"1\"/><BusInformation><SlaveAddress a=\"1\"/></BusInformation>"
              "<fdt:LowerRange><fdt:NumberData/></fdt:LowerRange><fdt:UpperRange/></DtmDevice></FDT>");
}

TEST(XMLTagFilterTests, TakesNewPartsOutOfTheInformationDocument)
{
    EXPECT_EQ(Apply(&CXMLTagFilter::FilterInformationDocument,
                    "<FDT xmlns:fdt=\"f\"><DtmInfo><FDTVersion major=\"1\" minor=\"2\" release=\"1\" build=\"4\"/>"
                    "<DtmSchemaPaths/></DtmInfo><DtmDeviceTypes>"
                    "<fdt:DtmDeviceType classificationId=\"controlValve\" dtmDevTypeID=\"7\" subDeviceType=\"s\">"
                    "<fdt:BusCategories><fdt:BusCategory><fdt:PhysicalLayer/></fdt:BusCategory></fdt:BusCategories>"
                    "<fdt:DtmDocuments/><fdt:DeviceBitmap/><fdt:DeviceBitmap/><fdt:DataSetFormats/></fdt:DtmDeviceType>"
                    "<fdt:DtmDeviceType classificationId=\"ControlValve\"/></DtmDeviceTypes></FDT>"),
              "<FDT xmlns:fdt=\"f\"><DtmInfo><FDTVersion major=\"1\" minor=\"2\"/></DtmInfo><DtmDeviceTypes>"
              "<fdt:DtmDeviceType subDeviceType=\"s\"><fdt:BusCategories><fdt:BusCategory/></fdt:BusCategories>"
              "</fdt:DtmDeviceType><fdt:DtmDeviceType classificationId=\"ControlValve\"/></DtmDeviceTypes></FDT>");
}

// An icon without deviceGraphicState wins wherever it stands, so B stays in the first case. If all
// have a state, the first stays and loses the attribute, so A is left in the second.
TEST(XMLTagFilterTests, LeavesOneIcon)
{
    struct
    {
        std::string icons;
        std::string left;
    } const cases[] = {
        {"<fdt:DeviceIcon deviceGraphicState=\"device\" path=\"A\"/><fdt:DeviceIcon path=\"B\"/>"
         "<fdt:DeviceIcon deviceGraphicState=\"oem\" path=\"C\"/>",
         "<fdt:DeviceIcon path=\"B\"/>"},
        {"<fdt:DeviceIcon deviceGraphicState=\"diagnosis\" path=\"A\"/>"
         "<fdt:DeviceIcon deviceGraphicState=\"oem\" path=\"C\"/>",
         "<fdt:DeviceIcon path=\"A\"/>"},
    };
    const std::string start = "<FDT xmlns:fdt=\"f\"><DtmDeviceTypes><fdt:DtmDeviceType>";
    const std::string end = "</fdt:DtmDeviceType></DtmDeviceTypes></FDT>";
    for (const auto& [icons, left] : cases) {
        EXPECT_EQ(Apply(&CXMLTagFilter::FilterInformationDocument, start + icons + end), start + left + end);
    }
}

// The application id decides. fdtCalibration turns its StandardFunction into a Function with that
// label, and printableStandardFunction becomes printable. fdtObserve stays as it is. A group with
// an id of its own, here fdtIdentify, becomes Functions; the second group has none and just loses
// its moduleId.
TEST(XMLTagFilterTests, TurnsNewStandardFunctionsIntoOrdinaryOnes)
{
    EXPECT_EQ(
        Apply(&CXMLTagFilter::FilterFunctionsDocument,
              "<FDT xmlns:appId=\"a\" defaultFunctionId=\"3\">"
              "<StandardFunctions moduleId=\"1\" functionId=\"4\"><appId:ApplicationId applicationId=\"fdtIdentify\"/>"
              "<StandardFunction printableStandardFunction=\"1\">"
              "<appId:ApplicationId applicationId=\"fdtCalibration\"/><Status/></StandardFunction>"
              "<StandardFunction><appId:ApplicationId applicationId=\"fdtObserve\"/></StandardFunction>"
              "</StandardFunctions><StandardFunctions moduleId=\"2\"/></FDT>"),
        "<FDT xmlns:appId=\"a\"><Functions functionId=\"4\" label=\"fdtIdentify\">"
        "<Function label=\"fdtCalibration\" printable=\"1\"><Status/></Function>"
        "<StandardFunction><appId:ApplicationId applicationId=\"fdtObserve\"/></StandardFunction>"
        "</Functions><StandardFunctions/></FDT>");
}

// Input that cannot be parsed comes back unchanged instead of raising an error.
TEST(XMLTagFilterTests, ReturnsATextThatIsNoDocument)
{
    EXPECT_EQ(Apply(&CXMLTagFilter::FilterFunctionsDocument, "<FDT"), "<FDT");
}

} // namespace
