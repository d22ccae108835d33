#include "frame/UserInterface.h"
#include "framework/FunctionManager.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ObserveUIAccess.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UserInteraction.h"
#include "interfaces/fdt/DtmDocumentation.h"
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/framework/FakeControl.h"
#include "tests/support/FullDisk.h"

#include <fstream>
#include <gmock/gmock.h>
#include <optional>
#include <regex>
#include <sstream>

using namespace testing;
using Threading::Apartment;

namespace {

using Reaction = HartChannel::Reaction;

Text Print(const Instance& instance, std::int32_t functionId)
{
    Text documentation;
    EXPECT_EQ(instance.Get<IDtmDocumentation>()->GetDocumentation(CFunctionManager::BuildFunctionCall(functionId),
                                                                  &documentation),
              S_OK);
    return documentation;
}

std::string ReadText(const std::filesystem::path& file)
{
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

Text SetValue(const Instance& instance, DataSetCode dataSet, std::int32_t parameterId, const Text& value)
{
    Text refusal;
    EXPECT_EQ(instance.Get<IParameterAccess>()->SetParameterValue(dataSet, parameterId, value, &refusal), S_OK);
    return refusal;
}

bool Edit(const Instance& instance, DataSetCode dataSet, EditSessionAction action, const Text& text = {})
{
    VariantBool result = VARIANT_FALSE;
    EXPECT_EQ(instance.Get<IParameterAccess>()->ManageEditSession(dataSet, action, text, &result), S_OK);
    return IsTrue(result);
}

constexpr DataSetCode Offline{1};
constexpr DataSetCode Online{2};

} // namespace

TEST(DTMCoreTests, PrintsWhatTheUserInterfacesShow)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    EXPECT_THAT(ToUtf8(Print(positioner.instance, OfflineFunction)), HasSubstr("<DocumentVariable"));
    EXPECT_TRUE(Print(positioner.instance, AboutFunction).IsEmpty());
}

/// The frame would wait for the method, and the method for a user whose clicks the frame discards meanwhile.
TEST(DTMCoreTests, PrintsNothingWhileAMethodIsAboutToBegin)
{
    const std::function<void(const Instance&)> starts[] = {
        [](const Instance& instance) {
            VariantBool answer = VARIANT_FALSE;
            instance.Get<IMethodInteraction>()->RunMethod(OnlineControl, u"fSelfTest", &answer);
        },
        [](const Instance& instance) {
            VariantBool answer = VARIANT_FALSE;
            instance.Get<IDTMBaseServices>()->SetProperty(Ui::Property::RunStepTest, std::int32_t(20027), &answer);
        },
    };
    PositionerInstance other;
    ASSERT_TRUE(other.Connect());
    for (const auto& start : starts) {
        PositionerInstance positioner;
        ASSERT_TRUE(positioner.Connect());
        positioner.channel->TakeCalls();
        positioner.channel->SetReactions({Reaction::Answer, Reaction::HoldAnswer});
        start(positioner.instance);
        std::vector<std::string> calls;
        ASSERT_TRUE(ServeUntil([&] {
            std::ranges::move(positioner.channel->TakeCalls(), std::back_inserter(calls));
            return calls.size() == 2;
        })) << "the device is being identified";
        EXPECT_TRUE(Print(positioner.instance, OfflineFunction).IsEmpty());
        EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("Printing is not possible")));
        // The user couldn't cancel the method either while the thread waits for another valve.
        EXPECT_TRUE(Print(other.instance, OnlineFunction).IsEmpty());
        EXPECT_THAT(other.frame->calls, Contains(HasSubstr("running in another device")));
        // Stored values need no valve.
        EXPECT_FALSE(Print(other.instance, OfflineFunction).IsEmpty());
        positioner.channel->SendHeldAnswers();
    }
}

/// Their pages read them when they open, but nobody has opened them.
TEST(DTMCoreTests, PrintsHistogramsOfTheDevice)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    DeviceMemory& device = positioner.device.GetMemory();
    for (int band = 0; band < 10; ++band)
        device.SetNumber(ParameterIds::vDevDiagParm20 + band, band == 3 ? 3'000'000 : band == 4 ? 1'000'000 : 0);
    const std::string document = ToUtf8(Print(positioner.instance, OnlineFunction));
    EXPECT_THAT(document, HasSubstr("\"Travel 30 to 40 %\" fdt:display=\" 75.0\""));
    EXPECT_THAT(document, HasSubstr("\"Travel 40 to 50 %\" fdt:display=\" 25.0\""));
}

TEST(DTMCoreTests, PrintingEndsWithTheConnection)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    positioner.channel->SetReactions({Reaction::HoldAnswer});
    VariantBool isAccepted = VARIANT_FALSE;
    positioner.instance.Get<IDtmOnlineParameter>()->UploadRequest(u"upload", {}, &isAccepted);
    EXPECT_NE(positioner.frame->WaitForCall("OnProgress"), ""); // It runs.

    Apartment::Current()->Post([&] { positioner.instance.Get<IDtm>()->PrepareToReleaseCommunication(&isAccepted); });
    EXPECT_TRUE(Print(positioner.instance, OfflineFunction).IsEmpty());
    positioner.channel->SendHeldAnswers();
    EXPECT_NE(positioner.frame->WaitForCall("OnPreparedToReleaseCommunication"), "");
}

/// The worker waits for the frame at that moment, so it can't print.
TEST(DTMCoreTests, PrintingWithinAnEventIsRefused)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    Text documentation = u"none yet";
    positioner.frame->reactions["OnProgress"] = [&] { documentation = Print(positioner.instance, OfflineFunction); };
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_TRUE(documentation.IsEmpty());
}

TEST(DTMCoreTests, EditsReachTheDeviceAndTheStoredInstance)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    ASSERT_TRUE(positioner.instance.Upload());
    const DeviceMemory& device = positioner.device.GetMemory();
    DeviceMemory expected = device;

    EXPECT_EQ(SetValue(positioner.instance, Offline, ParameterIds::message, u"CHECKED IN MAY"), u"");
    Edit(positioner.instance, Offline, EditSessionAction::Commit);
    EXPECT_TRUE(positioner.instance.Download());
    expected.SetText(ParameterIds::message, "CHECKED IN MAY");
    EXPECT_TRUE(std::ranges::equal(device.GetBytes(ParameterIds::message), expected.GetBytes(ParameterIds::message)));

    // The command that writes this limit carries others, which nobody has read before.
    EXPECT_EQ(SetValue(positioner.instance, Online, ParameterIds::vDevDiagParm11, u"5000"), u"");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    const auto isWritten = [&] { return device.GetNumber(ParameterIds::vDevDiagParm11) == 5000; };
    EXPECT_TRUE(ServeUntil(isWritten));
    for (std::int32_t id = ParameterIds::vDevDiagParm12; id <= ParameterIds::vDevDiagParm14; ++id)
        EXPECT_EQ(device.GetNumber(id), expected.GetNumber(id)) << id;
    EXPECT_TRUE(positioner.instance.Disconnect());

    const auto file = CreateMemoryStream();
    EXPECT_TRUE(positioner.instance.Save(*file.Get()));
    file->Seek(0, IStream::Origin::Start, nullptr);
    Instance loaded(positioner.frame, PositionerInstance::Create(), u"LOADED");
    ASSERT_TRUE(loaded.Load(*file.Get()));
    EXPECT_TRUE(loaded.Configure());
    EXPECT_EQ(loaded.GetParameters(), positioner.instance.GetParameters());
    EXPECT_THAT(ToUtf8(Print(loaded, OfflineFunction)), HasSubstr("CHECKED IN MAY"));
}

/// Whoever reads the paper takes its values for those of the device, or of the project.
TEST(DTMCoreTests, DocumentsHoldNothingThatIsOnlyTyped)
{
    using namespace ParameterIds;
    const struct
    {
        std::int32_t id;
        Text value;
        const char* shown;
    } typed[] = {
        {descriptor, u"TYPED", "TYPED"}, {vDevDiagParm11, u"4711", "4711"},        {date, u"2031-03-04", "2031-03-04"},
        {vTempUnit, u"33", "\u00B0F"},   {transfer_function, u"1", "Square root"},
    };
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    for (const auto& [dataSet, function] : {std::pair(Online, OnlineFunction), {Offline, OfflineFunction}}) {
        for (const auto& value : typed)
            EXPECT_EQ(SetValue(positioner.instance, dataSet, value.id, value.value), u"");
        const std::string document = ToUtf8(Print(positioner.instance, function));
        EXPECT_THAT(document, HasSubstr("FEED WATER VALVE"));
        for (const auto& value : typed)
            EXPECT_EQ(document.find(value.shown), document.npos) << value.shown;
    }
}

// A control chooses its way to show a parameter by the class.
TEST(DTMCoreTests, DescribesParametersToControls)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    const auto parameters = positioner.instance.Get<IParameterAccess>();
    for (const auto& [id, expected] : {std::pair(ParameterIds::vApValue, ParameterTypeClass::Numeric),
                                       {ParameterIds::tag, ParameterTypeClass::Text},
                                       {ParameterIds::transfer_function, ParameterTypeClass::Choice}}) {
        ParameterTypeClass typeClass{};
        Text description;
        EXPECT_EQ(parameters->GetParameterDescription(Online, id, &typeClass, &description), S_OK);
        EXPECT_EQ(typeClass, expected) << id;
        EXPECT_THAT(ToUtf8(description), HasSubstr("tag=\"" + std::to_string(id) + "\""));
    }
}

TEST(DTMCoreTests, OnlyAnUploadThatBringsNewsHasToBeSaved)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    ASSERT_TRUE(positioner.instance.Upload());
    ASSERT_TRUE(positioner.instance.Save(*CreateMemoryStream().Get()));
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_FALSE(positioner.instance.IsDirty()) << "the device has told the same";

    positioner.device.GetMemory().SetText(ParameterIds::message, "NEWS");
    positioner.channel->SetPluggedIn(false);
    EXPECT_FALSE(positioner.instance.Upload());
    EXPECT_FALSE(positioner.instance.IsDirty()) << "nothing was read";
    positioner.channel->SetPluggedIn(true);
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_TRUE(positioner.instance.IsDirty());
}

// Nothing but the values tells a second upload from the first.
TEST(DTMCoreTests, EveryUploadIsStored)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    for (const auto* message : {"FIRST", "SECOND", "THIRD"}) {
        positioner.device.GetMemory().SetText(ParameterIds::message, message);
        ASSERT_TRUE(positioner.instance.Upload());
        const auto file = CreateMemoryStream();
        ASSERT_TRUE(positioner.instance.Save(*file.Get()));
        file->Seek(0, IStream::Origin::Start, nullptr);
        Instance loaded(positioner.frame, PositionerInstance::Create(), u"LOADED");
        ASSERT_TRUE(loaded.Load(*file.Get()) && loaded.Configure());
        EXPECT_THAT(ToUtf8(Print(loaded, OfflineFunction)), HasSubstr(message));
    }
}

TEST(DTMCoreTests, ReportIsCreatedWhenTheUserAgrees)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    FakeHostSystem& machine = TestMachine();
    machine.programRuns.clear();
    const auto services = positioner.instance.Get<IDTMBaseServices>();
    Text request = u"<ReportControlData viewId='1005021'/>";
    const auto print = [&](Fdt::DefaultButton answer) {
        VariantBool isAccepted = VARIANT_FALSE;
        positioner.frame->pressedButtons = {answer};
        positioner.frame->TakeCalls();
        services->SetProperty(Ui::Property::PrintZVQ50Report, request, &isAccepted);
    };
    print(Fdt::DefaultButton::No);
    EXPECT_THAT(positioner.frame->TakeCalls(), SizeIs(1));
    EXPECT_THAT(machine.programRuns, IsEmpty());
    print(Fdt::DefaultButton::Yes);
    EXPECT_THAT(positioner.WaitForReport(), HasSubstr("The report could not be created.\nThe PDF file"));

    // The window removes its picture as soon as the call returns.
    const TemporaryFolder pictures;
    pictures.Write("chart.png", "a picture");
    request = u"<ReportControlData viewId='1005020' GraphFileName='" + (pictures / u"chart.png") + u"'/>";
    std::string picture;
    machine.onRunProgram = [&](const auto& run) {
        picture = ReadText(NativePath(run.arguments.at(2)) / "chart.png");
        std::ofstream(NativePath(run.arguments[1])) << "%%EOF";
        return 0;
    };
    print(Fdt::DefaultButton::Yes);
    std::filesystem::remove(pictures.Path() / "chart.png");
    EXPECT_THAT(positioner.WaitForReport(), HasSubstr(".pdf"));
    EXPECT_EQ(picture, "a picture");

    // Without the picture, the report would have a gap.
    pictures.Write("chart.png", std::string(200'000, ' '));
    {
        const FullDisk disk(100'000);
        print(Fdt::DefaultButton::Yes);
    }
    std::filesystem::remove(pictures.Path() / "chart.png");
    EXPECT_THAT(positioner.WaitForReport(), HasSubstr("could not be created"));
    machine.onRunProgram = nullptr;
}

/// Nobody has read them before. What can't be read is left out, and nothing else stands in its place.
TEST(DTMCoreTests, ReportNamesItsDevice)
{
    std::string html;
    TestMachine().onRunProgram = [&](const auto& run) {
        html = ReadText(NativePath(run.arguments[0]));
        std::ofstream(NativePath(run.arguments[1])) << "%%EOF";
        return 0;
    };
    for (const bool isPluggedIn : {false, true}) {
        PositionerInstance positioner;
        positioner.device.GetMemory().SetText(ParameterIds::descriptor, "STEAM TO UNIT 3");
        ASSERT_TRUE(positioner.Connect());
        positioner.channel->SetPluggedIn(isPluggedIn);
        VariantBool isAccepted = VARIANT_FALSE;
        positioner.instance.Get<IDTMBaseServices>()->SetProperty(
            Ui::Property::PrintZVQ50Report, Text(u"<ReportControlData viewId='1005021'/>"), &isAccepted);
        EXPECT_THAT(positioner.WaitForReport(), HasSubstr(".pdf"));
        for (const char* name : {"<td>FV-1203</td>", "<td>STEAM TO UNIT 3</td>"})
            EXPECT_EQ(html.find(name) != std::string::npos, isPluggedIn) << name;
    }
    TestMachine().onRunProgram = nullptr;
}

/// The procedure may ask the user something, while its window can't answer before the report is finished.
TEST(DTMCoreTests, ReportDoesNotWaitForAProcedure)
{
    std::string html;
    TestMachine().onRunProgram = [&](const auto& run) {
        html = ReadText(NativePath(run.arguments[0]));
        std::ofstream(NativePath(run.arguments[1])) << "%%EOF";
        return 0;
    };
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    VariantBool isDone = VARIANT_FALSE;
    // It first identifies the device, and the channel answers only while this thread waits.
    positioner.instance.Get<IMethodInteraction>()->RunMethod(u"", u"fPreSP", &isDone);
    EXPECT_TRUE(IsTrue(isDone));
    positioner.instance.Get<IDTMBaseServices>()->SetProperty(Ui::Property::PrintZVQ50Report,
                                                             Text(u"<ReportControlData viewId='1005021'/>"), &isDone);
    EXPECT_THAT(positioner.WaitForReport(), HasSubstr(".pdf"));
    EXPECT_EQ(html.find("FV-1203"), html.npos) << "The name was read after the procedure.";
    TestMachine().onRunProgram = nullptr;
}

TEST(DTMCoreTests, ParametersReportIsOneOfTheDevice)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    TestMachine().onRunProgram = [](const auto& run) {
        std::ofstream(NativePath(run.arguments[1])) << "%%EOF";
        return 0;
    };
    for (const auto& [isPluggedIn, end] :
         {std::pair(false, "The report could not be created.\nThe device"), {true, ".pdf"}}) {
        positioner.channel->SetPluggedIn(isPluggedIn);
        EXPECT_EQ(positioner.instance.CallFunction(ParametersReportFunction), isPluggedIn);
        EXPECT_THAT(positioner.WaitForReport(), HasSubstr(end));
        positioner.frame->TakeCalls();
    }
    // Half a report would mix old values with new ones.
    positioner.frame->reactions["OnProgress"] = [&] { positioner.channel->SetPluggedIn(false); };
    EXPECT_FALSE(positioner.instance.CallFunction(ParametersReportFunction));
    std::vector<std::string> errors = positioner.frame->TakeCalls();
    std::erase_if(errors, [](const std::string& call) { return !call.starts_with("OnErrorMessage"); });
    EXPECT_THAT(errors, ElementsAre(HasSubstr("The report could not be created.\nThe communication")));
    TestMachine().onRunProgram = nullptr;
}

TEST(DTMCoreTests, FunctionsFollowTheConnectionAndTheTests)
{
    PositionerInstance positioner;
    const auto getEnabled = [&] {
        std::vector<std::int32_t> ids;
        for (const DeviceFunction& function : positioner.instance.GetFunctions()) {
            if (function.isEnabled)
                ids.push_back(function.id);
        }
        return ids;
    };
    ASSERT_TRUE(positioner.Configure());
    EXPECT_THAT(getEnabled(),
                UnorderedElementsAre(OfflineFunction, TestResponseFolderFunction, ReportFolderFunction, AboutFunction));
    ASSERT_TRUE(positioner.instance.Connect(positioner.channel.Get()));
    const std::vector<std::int32_t> all = getEnabled();
    EXPECT_THAT(all, UnorderedElementsAre(OfflineFunction, OnlineFunction, CompareFunction, ParametersReportFunction,
                                          TestResponseFolderFunction, ReportFolderFunction, AboutFunction));

    const auto services = positioner.instance.Get<IDTMBaseServices>();
    VariantBool isAccepted = VARIANT_FALSE;
    constexpr std::int32_t fullStroke = 20027;
    services->SetProperty(Ui::Property::RunStepTest, fullStroke, &isAccepted);
    EXPECT_THAT(getEnabled(), Not(Contains(CompareFunction)));
    EXPECT_TRUE(ServeUntil([&] { return getEnabled() == all; }));
}

TEST(DTMCoreTests, TellsUserInterfacesWhatTheyAskFor)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    const auto get = [&](std::u16string_view name) {
        Variant value;
        EXPECT_EQ(positioner.instance.Get<IDTMBaseServices>()->GetProperty(name, &value), S_OK);
        return ToUtf8(ToText(value));
    };
    for (const auto& [name, value] : std::initializer_list<std::pair<std::u16string_view, std::string>>{
             {Ui::Property::Manufacturer, "Zorvik"},
             {Ui::Property::DeviceCategory, "Valve positioner"},
             {Ui::Property::CompanyHomePageURL, "https://www.zorvik.example"},
             {Ui::Property::LanguageCode, "9"},
             {Ui::Property::CyclicTimeInterval, "10000"},
             {Ui::Property::IsIdentityCheckNeeded, "1"},
             {Ui::Property::IsConsistencyUploadNeeded, "1"},
             {u"AnyOther", ""},
         })
        EXPECT_EQ(get(name), value) << ToUtf8(name);
    EXPECT_NE(get(Ui::Property::DTMVersion), "");
    for (const auto file : {Ui::Property::CompanyLogoPath, Ui::Property::DeviceImagePath, Ui::Property::AboutViewURL,
                            Ui::Property::TempImageFileName})
        EXPECT_TRUE(std::filesystem::exists(get(file))) << ToUtf8(file);

    UserInterface window(positioner.instance, OnlineFunction);
    ASSERT_TRUE(window.CheckDevice());
    for (const auto name : {Ui::Property::IsIdentityCheckNeeded, Ui::Property::IsConsistencyUploadNeeded})
        EXPECT_EQ(get(name), "0") << ToUtf8(name);
    window.SetValue(ParameterIds::vTempUnit, u"33");
    EXPECT_EQ(get(Ui::Property::TemperatureUnit), "°C");
    EXPECT_TRUE(window.Apply());
    EXPECT_EQ(get(Ui::Property::TemperatureUnit), "°F");
}

TEST(DTMCoreTests, FunctionsShowTheFoldersOfReportsAndTests)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    FakeHostSystem& machine = TestMachine();
    machine.openedFiles.clear();
    EXPECT_TRUE(positioner.instance.CallFunction(ReportFolderFunction));
    EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("Documents/Varnet Zorvik/ZV-Q50")));
    VariantBool isDone = VARIANT_FALSE;
    positioner.instance.Get<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isDone);
    const std::filesystem::path tests = machine.root.Path() / "Common/Varnet Zorvik/ZV-Q50";
    EXPECT_TRUE(positioner.instance.CallFunction(TestResponseFolderFunction));
    EXPECT_THAT(machine.openedFiles, ElementsAre(tests));

    EXPECT_TRUE(UserInterface(positioner.instance, OnlineFunction).CheckDevice() && positioner.instance.Upload());
    EXPECT_TRUE(positioner.instance.CallFunction(TestResponseFolderFunction));
    EXPECT_THAT(machine.openedFiles, ElementsAre(tests, tests / "266112"));
}

TEST(DTMCoreTests, UserHearsWhenAFolderCannotBeOpened)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    VariantBool isDone = VARIANT_FALSE;
    positioner.instance.Get<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isDone);
    FakeHostSystem& machine = TestMachine();
    machine.canOpenFiles = false;
    positioner.instance.CallFunction(ReportFolderFunction);
    machine.canOpenFiles = true;
    EXPECT_THAT(positioner.frame->WaitForCall("OnErrorMessage"), HasSubstr("Documents/Varnet Zorvik/ZV-Q50"));

    const std::filesystem::path place = machine.GetFolder(KnownFolder::CommonData);
    std::filesystem::remove_all(place);
    std::ofstream(place) << "No folder can be here.";
    positioner.frame->TakeCalls();
    positioner.instance.CallFunction(TestResponseFolderFunction);
    EXPECT_THAT(positioner.frame->calls, Contains(AllOf(StartsWith("OnErrorMessage"), HasSubstr("Common/Varnet"))));
    std::filesystem::remove(place);
}

/// Whoever asks for the folder can write there. A window asks before each test, which doesn't need the folder.
TEST(DTMCoreTests, FolderOfTestsExistsOnceItIsNamed)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    const std::filesystem::path place = TestMachine().GetFolder(KnownFolder::CommonData);
    std::filesystem::remove_all(place);
    for (const bool canExist : {false, true}) {
        SCOPED_TRACE(canExist);
        if (!canExist)
            std::ofstream(place) << "No folder can be here.";
        Variant folder;
        EXPECT_EQ(
            positioner.instance.Get<IDTMBaseServices>()->GetProperty(Ui::Property::GetTestResponseFolder, &folder),
            S_OK);
        EXPECT_EQ(ToUtf8(ToText(folder)), place / "Varnet Zorvik/ZV-Q50");
        EXPECT_EQ(std::filesystem::exists(ToUtf8(ToText(folder))), canExist);
        if (!canExist)
            std::filesystem::remove(place);
    }
}

TEST(DTMCoreTests, UserHearsWhenTheHelpCannotBeOpened)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    VariantBool isDone = VARIANT_FALSE;
    positioner.instance.Get<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isDone);
    TestMachine().canOpenFiles = false;
    positioner.instance.Get<IDTMBaseServices>()->SetProperty(Ui::Property::ShowHelp, 0, &isDone);
    TestMachine().canOpenFiles = true;
    EXPECT_THAT(positioner.frame->WaitForCall("OnErrorMessage"), HasSubstr("help/0.html"));
}

TEST(DTMCoreTests, HelpOpensTheInstalledPageOfATopic)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    const auto showHelp = [&](std::int32_t topic) {
        TestMachine().openedFiles.clear();
        VariantBool isShown = VARIANT_FALSE;
        positioner.instance.Get<IDTMBaseServices>()->SetProperty(Ui::Property::ShowHelp, topic, &isShown);
        EXPECT_TRUE(IsTrue(isShown));
        return TestMachine().openedFiles;
    };
    VariantBool result = VARIANT_FALSE;
    positioner.instance.Get<IDtm>()->PrivateDialogEnabled(VARIANT_FALSE, &result);
    EXPECT_THAT(showHelp(3), IsEmpty());

    positioner.instance.Get<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &result);
    const auto calibration = showHelp(3);
    ASSERT_THAT(calibration, SizeIs(1));
    EXPECT_EQ(calibration[0].filename(), "3.html");
    const auto unknown = showHelp(12345);
    ASSERT_THAT(unknown, SizeIs(1));
    EXPECT_EQ(unknown[0].filename(), "0.html");

    // What a page names is there, too.
    const std::regex link("href=\"([^\"]+)\"");
    for (const auto& page : std::filesystem::directory_iterator(unknown[0].parent_path())) {
        std::stringstream text;
        text << std::ifstream(page.path()).rdbuf();
        const std::string html = text.str();
        for (std::sregex_iterator found(html.begin(), html.end(), link), end; found != end; ++found)
            EXPECT_TRUE(exists(page.path().parent_path() / found->str(1))) << page.path() << found->str(1);
    }
}

TEST(DTMCoreTests, WrongDeviceIsLeftAlone)
{
    PositionerInstance positioner;
    DeviceMemory& device = positioner.device.GetMemory();
    device.SetNumber(DeviceMemory::GetId(u"device_type"), 12);
    ASSERT_TRUE(positioner.Connect());
    const double former = device.GetNumber(ParameterIds::vDevDiagParm11);

    SetValue(positioner.instance, Online, ParameterIds::vDevDiagParm11, u"5000");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    EXPECT_THAT(positioner.frame->WaitForCall("UserDialog"), HasSubstr("messageStop"));
    EXPECT_FALSE(positioner.instance.Upload());
    EXPECT_FALSE(positioner.instance.Download());
    EXPECT_TRUE(positioner.instance.Disconnect());
    EXPECT_EQ(device.GetNumber(ParameterIds::vDevDiagParm11), former);
}

// Another tool or an earlier instance has fixed it, and the data set starts with "not fixed".
TEST(DTMCoreTests, FixedSetpointCanBeEndedFromAFreshInstance)
{
    PositionerInstance positioner;
    DeviceMemory& device = positioner.device.GetMemory();
    device.SetNumber(ParameterIds::vSp, 42);
    device.SetNumber(ParameterIds::vSpSimulated, 1);
    ASSERT_TRUE(positioner.Connect());

    EXPECT_EQ(SetValue(positioner.instance, Online, ParameterIds::vSpSimulated, u"0"), u"");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    EXPECT_TRUE(ServeUntil([&] { return device.GetNumber(ParameterIds::vSpSimulated) == 0; }));
}

// The device never tells whether its setpoint is fixed. Both travel in one command, so a guess would fix or free it.
TEST(DTMCoreTests, SetpointIsWrittenOnlyWithTheChoiceThatGoesWithIt)
{
    using namespace ParameterIds;
    for (const double choice : {0, 1}) {
        PositionerInstance positioner;
        DeviceMemory& device = positioner.device.GetMemory();
        device.SetNumber(vSp, 42);
        device.SetNumber(vSpSimulated, choice);
        ASSERT_TRUE(positioner.Connect());
        UserInterface window(positioner.instance, OnlineFunction);
        ASSERT_TRUE(window.CheckDevice());

        const auto writeSetpoint = [&] {
            window.SetValue(vSp, u"30");
            return window.Apply();
        };
        EXPECT_FALSE(writeSetpoint());
        EXPECT_THAT(positioner.frame->TakeCalls(),
                    Contains(HasSubstr("choose &quot;Setpoint: simulation&quot; as well")).Times(1));
        EXPECT_EQ(device.GetNumber(vSpSimulated), choice);

        window.SetValue(vSpSimulated, u"1");
        EXPECT_TRUE(writeSetpoint());
        EXPECT_EQ(device.GetNumber(vSpSimulated), 1);
        EXPECT_EQ(device.GetNumber(vSp), 30);

        // The choice was meant for this valve.
        positioner.channel->SetPluggedIn(false);
        EXPECT_FALSE(positioner.instance.Upload());
        positioner.channel->SetPluggedIn(true);
        device.SetNumber(device_id, device.GetNumber(device_id) + 1);
        device.SetNumber(vSpSimulated, choice);
        device.SetNumber(vSp, 42);
        ASSERT_TRUE(window.CheckDevice());
        EXPECT_FALSE(writeSetpoint());
        EXPECT_EQ(device.GetNumber(vSpSimulated), choice);
    }
}

TEST(DTMCoreTests, RefusedChangesAreToldInOneMessage)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    positioner.device.GetMemory().SetNumber(ParameterIds::write_protect, 1);
    for (const std::int32_t id :
         {ParameterIds::vDevValveParm08, ParameterIds::vDevValveParm09, ParameterIds::vDevDiagParm11})
        SetValue(positioner.instance, Online, id, u"50");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    const std::string message = positioner.frame->WaitForCall("UserDialog");
    EXPECT_THAT(message, AllOf(HasSubstr("Point 1 of 5"), HasSubstr("Point 2 of 5"), HasSubstr("Cycle count: limit"),
                               HasSubstr("write-protected")));
    EXPECT_TRUE(positioner.instance.Disconnect());
    EXPECT_EQ(std::ranges::count_if(positioner.frame->calls,
                                    [](const std::string& call) { return call.starts_with("UserDialog"); }),
              1);
}

// The user sees the device's own value again, and no later edit brings the lost one back.
TEST(DTMCoreTests, OnlineEditsOfAnUnreachableDeviceAreTakenBack)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    const DeviceMemory& device = positioner.device.GetMemory();
    // One command carries all points of the characteristic.
    const std::int32_t first = ParameterIds::vDevValveParm08;
    const std::int32_t last = ParameterIds::vDevValveParm0C;
    const std::vector former = {device.GetNumber(first), device.GetNumber(first + 1)};
    const double formerLast = device.GetNumber(last);

    // The device identifies itself, and is gone.
    std::deque reactions(20, Reaction::AbortConnection);
    reactions.insert(reactions.begin(), {Reaction::Answer, Reaction::Answer});
    positioner.channel->SetReactions(reactions);
    SetValue(positioner.instance, Online, first, u"3");
    SetValue(positioner.instance, Online, first + 1, u"33");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    EXPECT_THAT(positioner.frame->WaitForCall("UserDialog"),
                HasSubstr("Point 1 of 5&#10;Point 2 of 5&#10;&#10;There is no connection"));
    EXPECT_THAT(positioner.frame->calls, Not(Contains(HasSubstr("OnErrorMessage"))));
    positioner.channel->SetReactions({});

    SetValue(positioner.instance, Online, last, u"77");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    EXPECT_TRUE(ServeUntil([&] { return device.GetNumber(last) != formerLast; }));
    EXPECT_EQ(std::vector({device.GetNumber(first), device.GetNumber(first + 1)}), former);
}

TEST(DTMCoreTests, TransferEndsBeforeTheConnection)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    VariantBool isAccepted = VARIANT_FALSE;
    positioner.instance.Get<IDtmOnlineParameter>()->UploadRequest(u"upload", {}, &isAccepted);
    EXPECT_NE(positioner.frame->WaitForCall("OnProgress"), "");
    EXPECT_TRUE(positioner.instance.Release());
    EXPECT_THAT(positioner.frame->calls, Contains("OnUploadFinished(upload, yes)").Times(1));
}

/// Also with the last progress, when it is too late. The stored parameters are the old ones or the new ones then, and
/// nothing is left of the cancel.
TEST(DTMCoreTests, TransferCanBeCanceledAtAnyTime)
{
    for (const auto& [request, transfer, progress, canceled] :
         {std::tuple(&IDtmOnlineParameter::UploadRequest, &Instance::Upload, "Reading from the device",
                     "Reading from the device"),
          {&IDtmOnlineParameter::DownloadRequest, &Instance::Download, "Writing to the device", ""}}) {
        for (int phase = 1; phase <= 7; ++phase) {
            SCOPED_TRACE(std::string(progress) + ", phase " + std::to_string(phase));
            PositionerInstance positioner;
            ASSERT_TRUE(positioner.Connect());
            const Text former = Print(positioner.instance, OfflineFunction);
            const auto transfers = positioner.instance.Get<IDtmOnlineParameter>();
            VariantBool answer = VARIANT_FALSE;
            int count = 0;
            positioner.frame->reactions["OnProgress"] = [&] {
                if (++count == phase)
                    transfers->CancelAction(u"first", &answer);
            };
            (transfers.Get()->*request)(u"first", {}, &answer);
            const auto hasEnded = [&](std::string_view title) {
                return std::ranges::count(positioner.frame->calls,
                                          "OnProgress(DEVICE, " + std::string(title) + ", 100, no)") > 0;
            };
            EXPECT_TRUE(ServeUntil([&] { return hasEnded(progress) || hasEnded(canceled); }));
            EXPECT_TRUE(phase > 1 || hasEnded(canceled));
            const Text result = Print(positioner.instance, OfflineFunction);
            EXPECT_GE(count, phase);

            EXPECT_TRUE((positioner.instance.*transfer)());
            EXPECT_TRUE(result == former || result == Print(positioner.instance, OfflineFunction));
        }
    }
}

TEST(DTMCoreTests, CancelOfARefusedTransferSparesTheNext)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    const auto transfers = positioner.instance.Get<IDtmOnlineParameter>();
    VariantBool answer = VARIANT_FALSE;
    positioner.frame->answers["LockDataSet"] = VARIANT_FALSE;
    positioner.frame->reactions["LockDataSet"] = [&] { transfers->CancelAction(u"first", &answer); };
    transfers->UploadRequest(u"first", {}, &answer);
    EXPECT_NE(positioner.frame->WaitForCall("OnProgress(DEVICE, Reading from the device, 100, no)"), "");

    positioner.frame->answers.clear();
    positioner.frame->reactions.clear();
    EXPECT_TRUE(positioner.instance.Upload());
}

TEST(DTMCoreTests, BusyDeviceIsAskedAgain)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    positioner.device.Refuse(32, 2);
    EXPECT_TRUE(positioner.instance.Upload());
}

/// Whenever the connection breaks, the stored parameters are the old ones or the new ones, and the next try succeeds.
TEST(DTMCoreTests, LostConnectionLeavesNothingHalfDone)
{
    for (const auto transfer : {&Instance::Upload, &Instance::Download}) {
        for (std::size_t answered = 0; answered < 5; ++answered) {
            PositionerInstance positioner;
            ASSERT_TRUE(positioner.Connect());
            const Text former = Print(positioner.instance, OfflineFunction);
            std::deque<Reaction> reactions(answered, Reaction::Answer);
            reactions.push_back(Reaction::AbortConnection);
            positioner.channel->SetReactions(reactions);
            EXPECT_FALSE((positioner.instance.*transfer)()) << answered;
            EXPECT_EQ(ToUtf8(Print(positioner.instance, OfflineFunction)), ToUtf8(former)) << answered;
            EXPECT_TRUE((positioner.instance.*transfer)()) << answered;
        }
    }
}

/// A gateway restarts without a word. It refuses all requests of the former connection.
TEST(DTMCoreTests, ForgottenConnectionIsMadeAgain)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    EXPECT_TRUE(positioner.instance.Upload());
    positioner.channel->Abort({});
    EXPECT_FALSE(positioner.instance.Upload());
    EXPECT_TRUE(positioner.instance.Upload());
}

/// The channel keeps the connection and only reports that there was no answer.
TEST(DTMCoreTests, DeviceIsAskedWhoItIsAfterALostAnswer)
{
    using namespace ParameterIds;
    for (const bool isExchanged : {false, true}) {
        PositionerInstance positioner;
        DeviceMemory& device = positioner.device.GetMemory();
        ASSERT_TRUE(positioner.Connect());
        UserInterface window(positioner.instance, OnlineFunction);
        ASSERT_TRUE(window.CheckDevice());
        const std::int32_t viewId = window.FindPages(u"Reported alarms").at(0).viewId;
        ASSERT_TRUE(window.ReadValues(viewId));
        constexpr std::int32_t limit[] = {vDevInfoParm01};
        const auto getLimit = [&] { return window.GetParameters(limit).at(0).value; };
        const std::u16string former = getLimit();

        positioner.channel->SetPluggedIn(false);
        window.SetValue(descriptor, u"LOST");
        EXPECT_FALSE(window.Apply());
        positioner.channel->SetPluggedIn(true);
        if (isExchanged) {
            device.SetNumber(device_id, device.GetNumber(device_id) + 1);
            device.SetNumber(vDevInfoParm01, 3 - device.GetNumber(vDevInfoParm01));
        }
        positioner.channel->TakeCalls();
        EXPECT_TRUE(window.ReadValues(viewId));
        EXPECT_EQ(getLimit() != former, isExchanged);
        const std::vector<std::string> calls = positioner.channel->TakeCalls();
        EXPECT_EQ(calls.at(0), "DataExchangeRequest(0)");
        EXPECT_EQ(std::ranges::count(calls, "DataExchangeRequest(0)") == 1, !isExchanged);
    }
}

TEST(DTMCoreTests, ReleasedInstanceRefusesEverything)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    const auto parameters = positioner.instance.Get<IParameterAccess>();
    const auto methods = positioner.instance.Get<IMethodInteraction>();
    const auto users = positioner.instance.Get<IUserInteraction>();
    const auto observation = positioner.instance.Get<IObserveUIAccess>();
    const auto transfers = positioner.instance.Get<IDtmOnlineParameter>();
    const auto printing = positioner.instance.Get<IDtmDocumentation>();
    ASSERT_TRUE(positioner.instance.Release());

    Text text;
    VariantBool flag = VARIANT_TRUE;
    Fdt::PressedButton button{};
    EXPECT_EQ(parameters->GetLayoutDescription(OfflineControl, Offline, &text), E_FAIL);
    EXPECT_EQ(parameters->GetViewData(Offline, u"<ListOfControls/>", &text), E_FAIL);
    EXPECT_EQ(parameters->SetParameterValue(Offline, ParameterIds::message, u"A", nullptr), E_FAIL);
    EXPECT_EQ(users->ShowMessageBox({}, u"", u"", {}, {}, &button), E_FAIL);
    EXPECT_EQ(observation->GetObserveData(&text), E_FAIL);

    // A user interface that closes late still calls these.
    for (const auto& request : std::initializer_list<std::function<HRESULT()>>{
             [&] { return parameters->RequestParameterRead(Online, u"", ParameterIds::message, VARIANT_TRUE, &flag); },
             [&] { return parameters->ManageEditSession(Offline, EditSessionAction::Commit, u"", &flag); },
             [&] { return methods->RunMethod(OnlineControl, u"fSelfTest", &flag); },
             [&] { return methods->CancelMethod(&flag); },
         }) {
        flag = VARIANT_TRUE;
        EXPECT_EQ(request(), S_OK);
        EXPECT_FALSE(IsTrue(flag));
    }

    EXPECT_EQ(transfers->UploadRequest(u"upload", {}, &flag), S_OK);
    EXPECT_FALSE(IsTrue(flag));
    EXPECT_EQ(printing->GetDocumentation(CFunctionManager::BuildFunctionCall(OfflineFunction), &text), S_OK);
    EXPECT_TRUE(text.IsEmpty());
}

/// The frame stores it as late as it can.
TEST(DTMCoreTests, ClosingUserInterfaceStoresItsChangesAtRelease)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    const Instance& instance = positioner.instance;
    const auto services = instance.Get<IDTMBaseServices>();
    const auto storage = instance.Get<IPersistStreamInit>();
    const auto control = MakeCom<FakeControl>();
    VariantBool answer = VARIANT_FALSE;
    services->RegisterActiveXControl(OfflineControl, u"offline", control.Get(), VARIANT_FALSE, &answer);
    EXPECT_EQ(SetValue(instance, Offline, ParameterIds::tag, u"LATE"), u"");
    positioner.frame->reactions["CloseActiveXControlRequest"] = [&] {
        Edit(instance, Offline, EditSessionAction::Commit);
        EXPECT_EQ(instance.Get<IMethodInteraction>()->CancelMethod(&answer), S_OK);
        EXPECT_EQ(services->SetProperty(u"MaxNumberOfWorkerQueueItems", std::int32_t(20), &answer), S_OK);
        services->UnregisterActiveXControl(u"offline", VARIANT_FALSE, &answer);
    };
    ASSERT_TRUE(positioner.instance.Release());
    EXPECT_THAT(positioner.frame->calls, Contains("UnlockDataSet(DEVICE)"));

    const auto file = CreateMemoryStream();
    EXPECT_EQ(storage->Save(file.Get(), true), S_OK);
    file->Seek(0, IStream::Origin::Start, nullptr);
    Instance loaded(positioner.frame, PositionerInstance::Create(), u"LOADED");
    ASSERT_TRUE(loaded.Load(*file.Get()) && loaded.Configure());
    EXPECT_THAT(ToUtf8(loaded.GetParameters()), HasSubstr("fdt:tag=\"LATE\""));
}

TEST(DTMCoreTests, EditsStayOpenWhileOthersHoldTheDataSet)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    SetValue(positioner.instance, Offline, ParameterIds::tag, u"NEW TAG");
    positioner.frame->answers["LockDataSet"] = VARIANT_FALSE;
    Edit(positioner.instance, Offline, EditSessionAction::Commit);
    EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("Your changes are not stored yet")));
    EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), Not(HasSubstr("NEW TAG")));

    positioner.frame->answers.clear();
    Edit(positioner.instance, Offline, EditSessionAction::Commit);
    EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"NEW TAG\""));
}

TEST(DTMCoreTests, ClosingTheOfflineInterfaceAsksForChanges)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    positioner.frame->TakeCalls();
    Edit(positioner.instance, Offline, EditSessionAction::ConfirmClose);
    EXPECT_THAT(positioner.frame->TakeCalls(), IsEmpty());

    for (const auto& [button, tag] : {std::pair(Fdt::DefaultButton::No, "ZV-Q50"), {Fdt::DefaultButton::Yes, "NEW"}}) {
        SetValue(positioner.instance, Offline, ParameterIds::tag, u"NEW");
        positioner.frame->pressedButtons = {button};
        Edit(positioner.instance, Offline, EditSessionAction::ConfirmClose);
        EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"" + std::string(tag)));
    }

    // What nobody has confirmed doesn't come with the next change.
    SetValue(positioner.instance, Offline, ParameterIds::tag, u"OTHER");
    positioner.frame->results["UserDialog"] = E_FAIL;
    Edit(positioner.instance, Offline, EditSessionAction::ConfirmClose);
    SetValue(positioner.instance, Offline, ParameterIds::message, u"CHECKED");
    Edit(positioner.instance, Offline, EditSessionAction::Commit);
    EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"NEW"));
}

namespace {

/// Changes the instance's own parameter document at one place, and gives it back. Returns whether it was accepted.
bool ChangeParameters(const Instance& instance, std::string_view from, std::string_view to)
{
    std::string document = ToUtf8(instance.GetParameters());
    const std::size_t position = document.find(from);
    if (position == std::string::npos) {
        ADD_FAILURE() << from << " isn't in " << document;
        return false;
    }
    document.replace(position, from.size(), to);
    VariantBool result = VARIANT_FALSE;
    instance.Get<IDtmParameter>()->SetParameters({}, FromUtf8(document), &result);
    return IsTrue(result);
}

} // namespace

TEST(DTMCoreTests, RefusedParameterDocumentChangesNothing)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    const Text former = positioner.instance.GetParameters();
    const std::string tag = "fdt:tag=\"ZV-Q50\"";
    for (const std::string_view refused : {"curly {", "tilde ~", "`", "M\u00fcll"})
        EXPECT_FALSE(ChangeParameters(positioner.instance, tag, "fdt:tag=\"" + std::string(refused) + "\"")) << refused;
    positioner.frame->TakeCalls();
    EXPECT_FALSE(ChangeParameters(positioner.instance,
                                  "<BusInformation xmlns=\"x-schema:DTMParameterSchema.xml\">"
                                  "<SlaveAddress slaveAddress=\"0\"/></BusInformation>",
                                  ""));
    EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("lacks the address of the device")));
    EXPECT_EQ(positioner.instance.GetParameters(), former);

    EXPECT_TRUE(ChangeParameters(positioner.instance, tag, "fdt:tag=\"PV-101 tag_1\""));
    EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"PV-101 tag_1\""));
}

TEST(DTMCoreTests, SaysWhichValueOfTheParameterDocumentWasRefusedAndWhy)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    const std::string number = "<fdt:NumberData number='200'/>";
    const std::string choice = "<fdt:EnumeratorVariable><fdt:Variable><fdt:EnumeratorEntry index='9'/></fdt:Variable>"
                               "</fdt:EnumeratorVariable>";
    const auto refused = [](const std::string& label, const std::string& reason) {
        return "The new value of \"" + label + "\" was not accepted. " + reason;
    };
    struct Case
    {
        std::string name, value, message;
    };
    const Case cases[] = {
        {"vDevValveParm08", number, refused("Point 1 of 5", "Enter a value from 0.0 to 100.0.")},
        {"vDevValveParm08", "<fdt:NumberData number='half'/>",
         refused("Point 1 of 5", "This is not a number. Enter digits and, if needed, a decimal point.")},
        {"vDevCfgParm08", choice, refused("Input: option 08", "The device does not know this value.")},
        {"descriptor", "<fdt:StringData string='CONTROL VALVE 4711'/>",
         refused("Descriptor", "The text is too long. Enter at most 16 characters.")},
        {"descriptor", "<fdt:StringData string='~'/>",
         refused("Descriptor", "Use only letters, digits, blanks and simple punctuation.")},
        {"descriptor", number, refused("Descriptor", "A value is of a different kind than expected.")},
        // This one has no label.
        {"vDevCtrlParm0B", number, refused("vDevCtrlParm0B", "Enter a value from 0.1 to 50.0.")},
        // The first one is a result of the device. These documents have no form for the type of the second one.
        {"vDevDiagParm45", number, refused("Test time", "The engineering tool cannot change this value.")},
        {"country_code", choice, refused("Country", "The engineering tool cannot change this value.")},
        // These are nothing, a collection, an array and a picture.
        {"nobody", number, "The device has no value named \"nobody\"."},
        {"vAP", number, "The device has no value named \"vAP\"."},
        {"avDevCfgParm", number, "The device has no value named \"avDevCfgParm\"."},
        {"DeviceImage", number, "The device has no value named \"DeviceImage\"."},
    };
    for (const auto& [name, value, message] : cases) {
        positioner.frame->TakeCalls();
        EXPECT_FALSE(ChangeParameters(
            positioner.instance, "</DtmDevice>",
            "<ExportedVariables xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:DtmVariables><fdt:DtmVariable name='" +
                name + "'><fdt:Value><fdt:Variant dataType='int'>" + value +
                "</fdt:Variant></fdt:Value></fdt:DtmVariable></fdt:DtmVariables></ExportedVariables></DtmDevice>"));
        EXPECT_THAT(positioner.frame->TakeCalls(), Contains("OnErrorMessage(DEVICE, " + message + ")"));
    }
}

/// What they bring would be lost if the transfer failed.
TEST(DTMCoreTests, ChangesOfTheStoredParametersAreRefusedDuringATransfer)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    std::vector<bool> answers;
    const auto change = [&] {
        answers.push_back(ChangeParameters(positioner.instance, "slaveAddress=\"0\"", "slaveAddress=\"5\""));
    };
    positioner.frame->reactions["OnProgress"] = [&] {
        positioner.frame->reactions.erase("OnProgress");
        change();
        SetValue(positioner.instance, Offline, ParameterIds::message, u"TYPED");
        Edit(positioner.instance, Offline, EditSessionAction::Commit);
    };
    positioner.frame->reactions["OnUploadFinished"] = change;
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("Your changes are not stored yet")));
}

/// Whoever corrects a wrong address must not write to the wrong valve once more.
TEST(DTMCoreTests, NewAddressCountsAtOnce)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    positioner.channel->TakeCalls();
    EXPECT_TRUE(ChangeParameters(positioner.instance, "slaveAddress=\"0\"", "slaveAddress=\"5\""));
    EXPECT_TRUE(positioner.instance.Download());
    const std::vector<std::string> calls = positioner.channel->TakeCalls();
    ASSERT_THAT(calls, SizeIs(Ge(3U)));
    EXPECT_THAT(calls[0], StartsWith("DisconnectRequest"));
    EXPECT_THAT(calls[1], AllOf(StartsWith("ConnectRequest"), EndsWith(", 5)")));
}

/// Nobody would notice that the valve no longer follows the control loop.
TEST(DTMCoreTests, FixedSetpointIsToldOnceWhenTheConnectionEnds)
{
    using namespace ParameterIds;
    const std::string fixed = "The setpoint is still fixed";
    const std::string maybeFixed = "The setpoint may still be fixed";
    const struct
    {
        const char* name;
        std::function<void(PositionerInstance&, UserInterface&)> happens;
        std::string warning;
    } cases[] = {
        {"nothing", [](auto&, auto&) {}, fixed},
        {"a new address",
         [](auto& positioner, auto&) {
             EXPECT_TRUE(ChangeParameters(positioner.instance, "slaveAddress=\"0\"", "slaveAddress=\"5\""));
             EXPECT_FALSE(positioner.frame->WaitForCall("OnErrorMessage").empty());
             positioner.device.LosePower();
         },
         fixed},
        {"the line is dead", [](auto& positioner, auto&) { positioner.channel->SetPluggedIn(false); }, maybeFixed},
        {"the status is refused", [](auto& positioner, auto&) { positioner.device.RefuseCommand(48, 32, 100); },
         maybeFixed},
        {"released by the user",
         [](auto&, auto& window) {
             window.SetValue(vSpSimulated, u"0");
             EXPECT_TRUE(window.Apply());
         },
         ""},
        {"released with a handheld",
         [](auto& positioner, auto&) { positioner.device.GetMemory().SetNumber(vSpSimulated, 0); }, ""},
        {"restarted", [](auto& positioner, auto&) { positioner.device.LosePower(); }, ""},
        {"exchanged",
         [](auto& positioner, auto&) {
             positioner.channel->SetPluggedIn(false);
             EXPECT_FALSE(positioner.instance.Upload());
             positioner.channel->SetPluggedIn(true);
             positioner.device.GetMemory().SetNumber(device_id, 0x112233);
         },
         ""},
    };
    for (const auto& [name, happens, warning] : cases) {
        SCOPED_TRACE(name);
        PositionerInstance positioner;
        ASSERT_TRUE(positioner.Connect());
        std::optional<UserInterface> window(std::in_place, positioner.instance, OnlineFunction);
        ASSERT_TRUE(window->CheckDevice());
        window->SetValue(vSp, u"50");
        window->SetValue(vSpSimulated, u"1");
        ASSERT_TRUE(window->Apply());
        positioner.frame->TakeCalls();
        happens(positioner, *window);
        EXPECT_TRUE(positioner.instance.Disconnect());
        window.reset();
        EXPECT_TRUE(positioner.instance.Release());

        const std::vector<std::string> calls = positioner.frame->TakeCalls();
        EXPECT_THAT(calls, Contains(HasSubstr("The setpoint ")).Times(warning.empty() ? 0 : 1));
        EXPECT_THAT(calls, Contains(HasSubstr(warning)));
    }
}

/// The tag of the instance is the one that the device has.
TEST(DTMCoreTests, TypedTagCountsOnceTheDeviceHasTakenIt)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    const auto hasTag = [&](const std::string& tag) {
        return ToUtf8(positioner.instance.GetParameters()).find("fdt:tag=\"" + tag + "\"") != std::string::npos;
    };
    ASSERT_TRUE(positioner.instance.Upload());
    const Text former = positioner.instance.GetParameters();

    SetValue(positioner.instance, Online, ParameterIds::tag, u"TYPED");
    EXPECT_EQ(positioner.instance.GetParameters(), former);
    Edit(positioner.instance, Online, EditSessionAction::Cancel);
    EXPECT_EQ(positioner.instance.GetParameters(), former);

    SetValue(positioner.instance, Online, ParameterIds::tag, u"TAKEN");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    EXPECT_TRUE(ServeUntil([&] { return hasTag("TAKEN"); }));
}
