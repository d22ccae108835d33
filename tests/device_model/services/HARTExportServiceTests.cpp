#include "device_model/services/IExportService.h"
#include "platform/text/Utf8.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/ProcessLog.h"

namespace {

constexpr CNumericRange upperRange = {10, 20};
constexpr CPossibleEnumValue colours[] = {{1, u"red"}, {2, u"green"}};

constexpr ParameterDefinition exported[] = {
    {100,
     u"Speed",
     EValueType::Float,
     ParameterHandling::ReadWrite,
     {.format = u"%.1f", .unit = u"*_Unit", .range = {0, 5, &upperRange}}},
    {101, u"Colour", EValueType::Enum8, ParameterHandling::ReadWrite, {.values = colours}},
    {102, u"Label", EValueType::Ascii, ParameterHandling::ReadWrite, {.length = 4}},
    {103, u"Serial", EValueType::UInt32, ParameterHandling::Read},
    {104, u"Wide", EValueType::Enum16},
};

class HARTExportServiceTests : public DeviceModelFixture
{
protected:
    HARTExportServiceTests()
    {
        CParameterFactory factory(offline, &model.GetCommonServices());
        for (const ParameterDefinition& definition : exported)
            factory.CreateParameter(definition);
    }

    static Xml::Document Load(std::u16string_view variables)
    {
        return GetXMLLoader().LoadFromString(
            u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmDevice>" +
                std::u16string(variables) + u"</DtmDevice></FDT>",
            Validation::Off, GetFdtCommonNamespaceManager());
    }

    std::u16string GetText(std::int32_t id) { return offline.GetPrimitiveParameter(id).GetEngineeringValue(); }

    IVirtualMemory& offline = GetMemory(DataSetId::Offline);
    IExportService& service = model.GetExportService();
};

} // namespace

TEST_F(HARTExportServiceTests, WritesTheOfflineValues)
{
    for (const std::int32_t id : {102, 100, 101, 104})
        EXPECT_TRUE(service.AddExportedParameter(id));
    EXPECT_FALSE(service.AddExportedParameter(102));
    offline.GetPrimitiveParameter(100).SetFromEngineeringValue(u"12.5");
    offline.GetPrimitiveParameter(101).SetFromEngineeringValue(u"2");

    Xml::Document document = Load(u"<ExportedVariables><fdt:DtmVariables name='old'/></ExportedVariables>");
    service.WriteExportedVariables(document);

    const auto select = [&](std::u16string_view query) {
        const Xml::Node node = document.SelectSingleNode(query);
        return node ? ToUtf8(node.Value()) : "nothing";
    };
    EXPECT_EQ(document.SelectNodes(u"//ExportedVariables").size(), 1U);
    EXPECT_EQ(document.SelectNodes(u"/FDT/DtmDevice/ExportedVariables/fdt:DtmVariables/fdt:DtmVariable").size(), 3U);
    EXPECT_EQ(select(u"//fdt:DtmVariable/@name"), "Label") << "in the order in which they were added";
    const std::pair<std::u16string_view, std::string> cases[] = {
        {u"//fdt:DtmVariable[@name='Speed']/fdt:Value/fdt:Variant/@dataType", "float"},
        {u"//fdt:DtmVariable[@name='Speed']/fdt:Value/fdt:Variant/@byteLength", "4"},
        {u"//fdt:DtmVariable[@name='Speed']/fdt:Value/fdt:Variant/fdt:NumberData/@number", "12.5"},
        {u"//fdt:DtmVariable[@name='Speed']/fdt:Unit//fdt:EnumeratorEntry/@name", "##Speed_Unit"},
        {u"//fdt:DtmVariable[@name='Speed']/fdt:Ranges/fdt:Range/fdt:UpperRange/fdt:NumberData/@number", "5.0"},
        {u"//fdt:DtmVariable[@name='Speed']/fdt:Ranges/fdt:Range[1]/fdt:LowerRange/fdt:NumberData/@number", "10.0"},
        {u"//fdt:DtmVariable[@name='Speed']/fdt:StatusInformation/@writeAccess", "0"},
        {u"//fdt:DtmVariable[@name='Colour']//fdt:Variable/fdt:EnumeratorEntry/@name", "green"},
        {u"//fdt:DtmVariable[@name='Colour']//fdt:EnumeratorEntries/fdt:EnumeratorEntry/@name", "red"},
    };
    for (const auto& [query, value] : cases)
        EXPECT_EQ(select(query), value) << ToUtf8(query);

    offline.GetPrimitiveParameter(100).GetValueWrapper().SetFloat(std::numeric_limits<float>::quiet_NaN());
    service.WriteExportedVariables(document);
    EXPECT_EQ(select(u"//fdt:DtmVariable[@name='Speed']//fdt:NumberData/@statusFlag"), "invalid");
}

TEST_F(HARTExportServiceTests, TakesOverAllValuesOrNone)
{
    const std::u16string speed =
        u"<fdt:DtmVariable name='Speed'><fdt:Value><fdt:Variant><fdt:NumberData number='3.5'/></fdt:Variant>"
        u"</fdt:Value></fdt:DtmVariable>";
    struct Case
    {
        std::u16string_view next;
        bool isTaken;
    };
    const Case cases[] = {
        {u"<fdt:DtmVariable name='Nobody'/>", false},
        {u"<fdt:DtmVariable name='Serial'><fdt:NumberData number='7'/></fdt:DtmVariable>", false},
        {u"<fdt:DtmVariable name='Colour'><fdt:Value/></fdt:DtmVariable>", false},
        {u"<fdt:DtmVariable name='Colour'><fdt:Value><fdt:Variant><fdt:EnumeratorVariable><fdt:Variable>"
         u"<fdt:EnumeratorEntry index='9'/></fdt:Variable></fdt:EnumeratorVariable></fdt:Variant></fdt:Value>"
         u"</fdt:DtmVariable>",
         false},
        {u"<fdt:DtmVariable name='Speed'><fdt:NumberData number='300'/></fdt:DtmVariable>", false},
        {u"<fdt:DtmVariable name='Serial'><fdt:StatusInformation writeAccess='0'/></fdt:DtmVariable>", true},
        {u"<fdt:DtmVariable name='Serial'><fdt:NumberData number='7'/><fdt:StatusInformation writeAccess='1'/>"
         u"</fdt:DtmVariable>",
         true},
    };
    const ProcessLog log;
    for (const auto& [next, isTaken] : cases) {
        SCOPED_TRACE(ToUtf8(next));
        offline.SetImage(ImageView::Both, {});
        offline.GetPrimitiveParameter(102).SetFromEngineeringValue(u"NEW");
        const Xml::Document document = Load(u"<ExportedVariables><fdt:DtmVariables>" + speed + std::u16string(next) +
                                            u"</fdt:DtmVariables></ExportedVariables>");
        if (isTaken)
            EXPECT_NO_THROW(service.ReadExportedParameters(document));
        else
            EXPECT_THROW(service.ReadExportedParameters(document), CBaseException);
        EXPECT_EQ(GetText(100), isTaken ? u"3.5" : u"0.0");
        EXPECT_EQ(GetText(102), u"NEW");
        EXPECT_EQ(offline.GetEditedParameterIds(), std::vector<std::int32_t>{102}) << "the user is still typing it";
    }
    EXPECT_EQ(GetText(103), u"7");
    for (const char* const entry : {"Error setting numeric parameter", "Error setting enum parameter"})
        EXPECT_NE(log.GetNewEntries().find(entry), std::string::npos) << entry;
}
