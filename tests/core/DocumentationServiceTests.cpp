#include "core/DocumentationService.h"
#include "device_model/ui/MenuRows.h"
#include "platform/text/Utf8.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/framework/TestInstance.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum EValueType;

constexpr CPossibleEnumValue codes[] = {{1, u"on"}, {2, u"off"}, {4, u"third"}};
constexpr CNumericRange secondRange{50, 60};
constexpr ParameterDefinition shown[] = {
    {101, u"limited", UInt8, {}, {.unit = u"percent", .range = {0, 10, &secondRange}}},
    {102, u"choice", Enum8, {}, {.values = codes}},
    {103, u"flags", BitEnum8, {}, {.values = codes}},
    {104, u"order", Enum8, ParameterHandling::Write, {.values = codes}},
};
constexpr ImageDefinition image{60000, u"picture", u"/valve.png"};

using namespace MenuRows;
// clang-format off
constexpr MenuRow rows[] = {
    Menu(1, u"first"),
        Title,
        Parameter(SmallDevice::First),
        Parameter(SmallDevice::Second),
        Parameter(SmallDevice::Hidden),
        Menu(2, u"below"),
            Parameter(SmallDevice::Measured),
            Parameter(SmallDevice::First),
        EndMenu,
    EndMenu,
    Menu(3, u"types"),
        Parameter(101),
        Parameter(102),
        Parameter(103),
        Bits(103, 1 | 4),
        Parameter(104),
        Parameter(60000),
    EndMenu,
    Menu(4, u"tabs", {.isTabContainer = true}),
        Menu(5, u"tab"),
            Parameter(SmallDevice::Name),
        EndMenu,
    EndMenu,
    Menu(6, u"service", {.roles = UserRoles::OemService}),
        Parameter(SmallDevice::Unit),
    EndMenu,
};
constexpr MenuRow brokenRows[] = {Menu(7, u"broken"), MethodButton(u"misspelt"), EndMenu};
// clang-format on
constexpr MenuTree offlineMenus{u"Offline", u"offline ", rows};
constexpr MenuTree onlineMenus{u"Online", u"online ", rows};
constexpr MenuTree brokenMenus{u"Broken", u"broken ", brokenRows};

enum Function : std::int32_t
{
    OfflineUI = 2,
    OnlineUI = 3,
    BrokenUI = 4,
};

class DocumentationServiceTests : public DeviceModelFixture
{
protected:
    DocumentationServiceTests()
    {
        for (const DataSetId dataSet : {DataSetId::Offline, DataSetId::Online}) {
            CParameterFactory factory(GetMemory(dataSet));
            for (const ParameterDefinition& definition : shown)
                factory.CreateParameter(definition);
            factory.CreateImageParameter(image);
        }
        GetLanguageSupport().SetText(u"/valve.png", u"/valve.png");
        for (const auto& [function, tree, dataSet] : {std::tuple(OfflineUI, &offlineMenus, DataSetId::Offline),
                                                      {OnlineUI, &onlineMenus, DataSetId::Online},
                                                      {BrokenUI, &brokenMenus, DataSetId::Online}}) {
            model.GetMenuBuilder().AddMenuTree(*tree);
            functions.AddActiveXFunction(function, u"UI", tree->progId, Availability::Always, Printable::Yes);
            service.RegisterLayoutDocumentation(function, dataSet, u"Title");
        }
        positioner.InitNew();
        positioner.tag.SetValue(u"FV-101");
    }
    ~DocumentationServiceTests() override { GetLanguageSupport().Clear(); }

    std::u16string GetDocument(std::int32_t function, UploadBeforePrint upload = UploadBeforePrint::No,
                               UserRoles roles = UserRoles::Operator)
    {
        return service.GetDocumentationForFunctionCall(CFunctionManager::BuildFunctionCall(function), roles, upload);
    }
    std::vector<std::string> TakeErrors()
    {
        std::vector<std::string> errors = positioner.frame->TakeCalls();
        std::erase_if(errors, [](const std::string& call) { return !call.starts_with("OnErrorMessage"); });
        return errors;
    }

    TestInstance positioner;
    CFunctionManager& functions = (*positioner).GetFunctionManager();
    CDocumentationService service{*positioner, model};
};

/// "list(name=value, picture)".
std::string Outline(const Xml::Node& list)
{
    std::string text;
    for (const Xml::Node& node : list.Children()) {
        text += text.empty() ? "" : ", ";
        if (node.Name() == u"DocumentVariables")
            text += ToUtf8(node.GetAttribute(u"fdt:name")) + "(" + Outline(node) + ")";
        else if (node.Name() == u"GraphicReference")
            text += ToUtf8(node.GetAttribute(u"path"));
        else
            text += ToUtf8(node.GetAttribute(u"fdt:name")) + "=" + ToUtf8(node.GetAttribute(u"fdt:display"));
    }
    return text;
}

std::string OutlineOf(std::u16string_view document)
{
    return Outline(GetXMLLoader().LoadFromString(document).SelectSingleNode(u"/FDT/DocumentVariables"));
}

} // namespace

// Without a language, texts show their keys.
TEST_F(DocumentationServiceTests, FollowsWhatTheUserSees)
{
    SetValue(102, 2, DataSetId::Offline);
    SetValue(103, 5, DataSetId::Offline);
    SetValue(104, 2, DataSetId::Offline);
    GetMemory(DataSetId::Offline).ApplyEdit();
    const std::u16string document = GetDocument(OfflineUI);
    EXPECT_EQ(OutlineOf(document),
              "##first_Label(##below_Label(##Measured_Label=0, ##First_Label=0), ##First_Label=0, ##Second_Label=0), "
              "##types_Label(##limited_Label=0, ##choice_Label=##off, ##flags_Label=##on | ##third, ##on=ON, "
              "##third=ON, ##order_Label=##off, /valve.png), "
              "##tabs_Label(##tab_Label(##Name_Label=))");
    EXPECT_NE(OutlineOf(GetDocument(OfflineUI, UploadBeforePrint::No, UserRoles::All)).find("##service_Label("),
              std::string::npos);

    const Xml::Document xml = GetXMLLoader().LoadFromString(document);
    const auto valueOf = [&](std::u16string_view query) { return xml.SelectSingleNode(query).Value(); };
    EXPECT_EQ(valueOf(u"/FDT/@title"), u"Title");
    EXPECT_EQ(valueOf(u"/FDT/DocumentVariables/@fdt:name"), u"FV-101");
    EXPECT_EQ(valueOf(u"//DocumentVariable[@fdt:name='##limited_Label']//fdt:EnumeratorEntry/@name"), u"##percent");
    std::vector<std::string> limits;
    for (const Xml::Node& number : xml.SelectNodes(u"//fdt:NumberData/@number"))
        limits.push_back(ToUtf8(number.Value()));
    EXPECT_THAT(limits, ElementsAre("0", "10", "50", "60"));
}

TEST_F(DocumentationServiceTests, ReadsTheDeviceBeforeOnlinePrinting)
{
    EXPECT_THAT(OutlineOf(GetDocument(OnlineUI)),
                testing::AllOf(testing::HasSubstr("##First_Label=##VALUE_NOT_READ"),
                               testing::HasSubstr("##flags_Label=##VALUE_NOT_READ, ##on=##VALUE_NOT_READ")));
    GetDocument(OfflineUI, UploadBeforePrint::Yes);
    EXPECT_THAT(device.TakeSentCommands(), IsEmpty());

    // A user interface has asked for it, and the request waits behind the printing.
    EXPECT_TRUE(communication.GetOptimizer().IsReadRequired(SmallDevice::First));
    EXPECT_THAT(OutlineOf(GetDocument(OnlineUI, UploadBeforePrint::Yes)),
                testing::HasSubstr("##First_Label=1, ##Second_Label=2"));
    EXPECT_THAT(device.TakeSentCommands(), ElementsAre(SmallDevice::ReadPair, SmallDevice::ReadUnit,
                                                       SmallDevice::ReadMeasured, SmallDevice::ReadName));
    EXPECT_THAT(OutlineOf(GetDocument(OnlineUI)), testing::Not(testing::HasSubstr("order"))); // can't be read
    // The next document is as current as the first.
    GetDocument(OnlineUI, UploadBeforePrint::Yes);
    EXPECT_EQ(device.TakeSentCommands().size(), 4U);
    EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(DocumentationServiceTests, PrintsKnownValuesOnceTheDeviceFails)
{
    device.react = [&](std::int32_t command) -> std::optional<HartResponse> {
        if (command == 0)
            return HartResponse{{}, FromHex(u"000000000000")};
        if (command != SmallDevice::ReadPair)
            device.LoseConnection();
        return std::nullopt;
    };
    const std::string outline = OutlineOf(GetDocument(OnlineUI, UploadBeforePrint::Yes));
    EXPECT_THAT(outline, testing::HasSubstr("##First_Label=1, ##Second_Label=2"));
    EXPECT_THAT(outline, testing::HasSubstr("##tabs_Label("));
    EXPECT_THAT(TakeErrors(), ElementsAre("OnErrorMessage(FV, ##ERROR_UPLOAD_PRINT)"));
    const std::size_t failedCommands = device.TakeSentCommands().size();
    EXPECT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected());
    device.TakeSentCommands();
    GetDocument(OnlineUI, UploadBeforePrint::Yes);
    EXPECT_EQ(device.TakeSentCommands().size(), failedCommands); // It was tried again.
}

TEST_F(DocumentationServiceTests, TellsTheFrameOfADocumentThatCannotBeBuilt)
{
    EXPECT_EQ(GetDocument(99), u"");
    EXPECT_THAT(TakeErrors(), IsEmpty());
    const std::string error = "OnErrorMessage(FV, ##DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR)";
    EXPECT_EQ(GetDocument(BrokenUI), u"");
    EXPECT_THAT(TakeErrors(), ElementsAre(error));
    EXPECT_EQ(service.GetDocumentationForFunctionCall(u"<broken", UserRoles::All, UploadBeforePrint::No), u"");
    EXPECT_THAT(TakeErrors(), ElementsAre(error));
}

TEST_F(DocumentationServiceTests, PrefersTheDocumentOfAUserInterface)
{
    EXPECT_TRUE(service.RegisterUserDocumentation(OnlineUI, u"<Trend/>"));
    EXPECT_FALSE(service.RegisterUserDocumentation(OnlineUI, u"<Other/>"));
    EXPECT_EQ(GetDocument(OnlineUI), u"<Trend/>");

    EXPECT_TRUE(service.UnregisterUserDocumentation(OnlineUI));
    EXPECT_FALSE(service.UnregisterUserDocumentation(OnlineUI));
    EXPECT_THAT(OutlineOf(GetDocument(OnlineUI)), testing::HasSubstr("##First_Label="));
}

TEST_F(DocumentationServiceTests, PrintsSectionsOfParameters)
{
    constexpr std::int32_t settings = 20;
    const auto add = [&](std::int32_t section, std::int32_t parameter) {
        return service.AddParameterToSection(settings, section, parameter);
    };
    EXPECT_FALSE(add(0, SmallDevice::First)) << "nobody has registered it";
    EXPECT_TRUE(service.RegisterFunctionDocumentation(settings, u"", u""));
    EXPECT_FALSE(service.RegisterFunctionDocumentation(settings, u"again", u""));
    for (const std::int32_t id : {SmallDevice::First, SmallDevice::Second, SmallDevice::First})
        EXPECT_TRUE(add(0, id));
    EXPECT_TRUE(add(5, SmallDevice::Unit)) << "the section may come later";
    const auto read = [&](std::u16string_view query) {
        const Xml::Document document = GetXMLLoader().LoadFromString(GetDocument(settings));
        return ToUtf8(document.SelectSingleNode(query).Value());
    };
    const std::u16string_view listName = u"/FDT/DocumentVariables/@fdt:name";
    EXPECT_EQ(read(u"/FDT/@title"),
              read(u"/FDT/fdt:VersionInformation/@name") + " " + read(u"/FDT/fdt:VersionInformation/@version"));
    EXPECT_EQ(OutlineOf(GetDocument(settings)), "##First_Label=0, ##Second_Label=0, ##First_Label=0");
    EXPECT_EQ(read(listName), "FV-101");

    EXPECT_TRUE(service.AddDocumentSection(settings, 5, u"Valve"));
    EXPECT_FALSE(service.AddDocumentSection(settings, 5, u"Other"));
    EXPECT_TRUE(add(5, SmallDevice::Unit));
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(service.RemoveParameterFromSection(settings, 0, SmallDevice::First));
    EXPECT_FALSE(service.RemoveParameterFromSection(settings, 6, SmallDevice::First));
    EXPECT_EQ(OutlineOf(GetDocument(settings)), "General(##Second_Label=0), Valve(##Unit_Label=0)");

    EXPECT_TRUE(service.SetGeneralSectionName(settings, u"Basics"));
    EXPECT_TRUE(service.RemoveDocumentSection(settings, 5));
    EXPECT_FALSE(service.RemoveDocumentSection(settings, 5));
    EXPECT_EQ(OutlineOf(GetDocument(settings)), "##Second_Label=0");
    EXPECT_EQ(read(listName), "Basics");
}

TEST_F(DocumentationServiceTests, HasOnlyPrintableFunctionsPrinted)
{
    functions.AddActiveXFunction(10, u"About", u"About", Availability::Always, Printable::No);
    positioner.frame->TakeCalls();
    service.RequestPrinting(10);
    EXPECT_THAT(positioner.frame->TakeCalls(), IsEmpty());
    service.RequestPrinting(OnlineUI);
    EXPECT_THAT(positioner.frame->TakeCalls(), ElementsAre(testing::StartsWith("OnPrint(FV, ")));
}
