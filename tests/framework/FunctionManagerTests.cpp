#include "framework/FunctionManager.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"
#include "tests/framework/FakeControl.h"
#include "tests/framework/TestInstance.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/runtime/InstalledTexts.h"
#include "tests/support/ErrorOf.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

constexpr std::u16string_view Phase = u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml' operationPhase='runtime'/>";

class FunctionManagerTests : public testing::Test
{
protected:
    FunctionManagerTests()
    {
        m_functions.AddFunction(1, u"KEY", Availability::Always, Printable::No);
        m_functions.AddActiveXFunction(2, u"About", u"About.Control", Availability::Always, Printable::Yes);
        m_functions.AddStandardFunction(3, Fdt::ApplicationId::OnlineParameterize, u"Online.Control",
                                        Availability::WithCommunication, Printable::Yes);
        m_functions.AddFunction(4, u"Offline", Availability::WithoutCommunication, Printable::No);
    }

    std::string GetEnabled()
    {
        m_functions.GetXML(Phase);
        std::string ids;
        for (std::int32_t id = 1; id <= 4; ++id)
            if (ErrorOf([&] { m_functions.CheckFunctionEnabled(id); }) == ErrorCode())
                ids += std::to_string(id);
        return ids;
    }

    TestInstance m_instance;
    CFunctionManager& m_functions = (*m_instance).GetFunctionManager();
};

} // namespace

TEST_F(FunctionManagerTests, EnablesFunctionsByStateAndOpenControls)
{
    EXPECT_EQ(ErrorOf([&] { m_functions.CheckFunctionEnabled(1); }), ErrorCode::FunctionNotFound)
        << "before the frame has asked for the functions";
    for (const auto& [state, ids] :
         {std::pair(DtmState::Configured, "124"), std::pair(DtmState::CommunicationSet, "123"),
          std::pair(DtmState::Online, "123"), std::pair(DtmState::Running, "124")}) {
        (*m_instance).GetStatus().SetState(state, {}, StateChange::Forced);
        EXPECT_EQ(GetEnabled(), ids);
    }

    const auto control = MakeCom<FakeControl>();
    (*m_instance).GetUIManager().RegisterControl(u"About.Control", u"7", control.Query<IDtmActiveXControl>().Get());
    EXPECT_EQ(GetEnabled(), "14");
    (*m_instance).GetUIManager().UnregisterControl(u"7");
    EXPECT_EQ(GetEnabled(), "124");
}

TEST_F(FunctionManagerTests, RefusesAnIdThatIsInUse)
{
    const auto before = m_functions.GetXML(Phase);
    EXPECT_EQ(ErrorOf([&] { m_functions.AddFunction(2, u"Again", Availability::Always, Printable::No); }),
              ErrorCode::InvalidKey);
    EXPECT_EQ(m_functions.GetXML(Phase), before);
}

TEST_F(FunctionManagerTests, KnowsWhatCanBePrinted)
{
    for (const auto& [id, isPrintable] :
         {std::pair(1, false), std::pair(2, true), std::pair(3, true), std::pair(9, false)})
        EXPECT_EQ(ErrorOf([&] { m_functions.CheckFunctionPrintable(id); }) == ErrorCode(), isPrintable) << id;
}

TEST_F(FunctionManagerTests, NamesFunctionsInTheCurrentLanguage)
{
    const auto name = [&](std::u16string_view query) {
        const Xml::Document document = GetXMLLoader().LoadFromString(m_functions.GetXML(Phase));
        return ToUtf8(CXMLUtilities::GetNodeValue(document, query));
    };
    for (const auto* language : {u"first", u"second"}) {
        GetLanguageSupport().SetText(u"KEY", language);
        GetLanguageSupport().SetText(u"fdtOnlineParameterize", language);
        EXPECT_EQ(name(u"//Function[@functionId='1']/@label"), ToUtf8(language));
        EXPECT_EQ(name(u"//Function[@functionId='1']/@fdt:name"), ToUtf8(language));
        EXPECT_EQ(name(u"//StandardFunction/@fdt:name"), ToUtf8(language));
    }
    EXPECT_EQ(name(u"//Function[@functionId='2']/@label"), "About");

    for (int id = 1; id <= static_cast<int>(Fdt::ApplicationId::NetworkManagement); ++id)
        EXPECT_TRUE(InstalledTexts().HasText(ApplicationIdToString(static_cast<Fdt::ApplicationId>(id)))) << id;
}

TEST_F(FunctionManagerTests, TellsTheFrameHowAFunctionHasEnded)
{
    GetEnabled();
    const auto execute = [&](std::int32_t id) {
        m_instance.frame->calls.clear();
        return ErrorOf([&] { m_functions.ExecuteFunction(u"ID", CFunctionManager::BuildFunctionCall(id)); });
    };
    const struct
    {
        std::function<FunctionResult()> run;
        ErrorCode error;
        std::vector<std::string> calls;
    } cases[] = {
        {[] { return FunctionResult::Succeeded; }, {}, {"OnInvokedFunctionFinished(ID, yes)"}},
        {[] { return FunctionResult::Failed; }, {}, {"OnInvokedFunctionFinished(ID, no)"}},
        {[] { return FunctionResult::Deferred; }, {}, {}},
        {[]() -> FunctionResult { throw std::runtime_error("broken"); },
         ErrorCode::CaughtStandardException,
         {"OnInvokedFunctionFinished(ID, no)"}},
    };
    for (const auto& c : cases) {
        m_instance.invokeFunction = c.run;
        EXPECT_EQ(execute(1), c.error);
        EXPECT_EQ(m_instance.frame->calls, c.calls);
    }
    // The user interface is opened by the frame, and the other one is not offered.
    for (const std::int32_t id : {2, 3}) {
        EXPECT_EQ(execute(id), ErrorCode::FunctionNotFound);
        EXPECT_EQ(m_instance.frame->calls, std::vector<std::string>());
    }
}

TEST_F(FunctionManagerTests, RunsFunctionsThatCarryThemselvesOut)
{
    struct Command final : CFunction, IFunctionCommand
    {
        using CFunction::CFunction;
        void Execute(const Text& invokeId, IDTMNotification& notification) override
        {
            notification.SignalFunctionFinished(invokeId, true);
        }
    };
    m_functions.LoadTemplate(u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml'><Functions>"
                             u"<Function functionId='9'><Status enabled='0'/></Function></Functions></FDT>");
    m_functions.RegisterFunction(
        std::make_unique<Command>(9, (*m_instance).GetStatus(), Availability::Always, u"command"));
    m_functions.GetXML(Phase);
    m_functions.ExecuteFunction(u"ID", CFunctionManager::BuildFunctionCall(9));
    EXPECT_THAT(m_instance.frame->TakeCalls(), ElementsAre("OnInvokedFunctionFinished(ID, yes)"));

    CFunctionActiveX view(7, (*m_instance).GetStatus(), Availability::Always, u"", u"A.Control",
                          (*m_instance).GetUIManager());
    for (const auto& [accepted, answer] : {std::pair(VARIANT_TRUE, "yes"), {VARIANT_FALSE, "no"}}) {
        m_instance.frame->answers["OpenActiveXControlRequest"] = accepted;
        view.Execute(u"ID", (*m_instance).GetNotification());
        EXPECT_THAT(m_instance.frame->TakeCalls(),
                    ElementsAre(testing::AllOf(testing::StartsWith("OpenActiveXControlRequest("),
                                               testing::HasSubstr("functionId=\"7\"")),
                                "OnInvokedFunctionFinished(ID, " + std::string(answer) + ")"));
    }
}

TEST_F(FunctionManagerTests, ShowsAFunctionAsItIsPresented)
{
    m_functions.LoadTemplate(u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' "
                             u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><Functions>"
                             u"<Function functionId='9' label='' fdt:name=''>"
                             u"<Status enabled='' visible='' checked=''/></Function></Functions></FDT>");
    CFunction& function = m_functions.RegisterFunction(
        std::make_unique<CFunction>(9, (*m_instance).GetStatus(), Availability::Always, u"Label"));
    const auto show = [&] {
        const Xml::Node entry =
            GetXMLLoader().LoadFromString(m_functions.GetXML(Phase)).SelectSingleNode(u"//Function");
        std::string values;
        for (const auto* query : {u"Status/@enabled", u"Status/@visible", u"Status/@checked", u"@label", u"@fdt:name"})
            values += ToUtf8(CXMLUtilities::GetNodeValue(entry, query)) + " ";
        return values;
    };
    EXPECT_EQ(show(), "1 1 0 Label Label ");
    function.SetPresentation(
        {.operationPhases = {Fdt::OperationPhase::Service}, .isVisible = false, .isChecked = true, .name = u"Name"});
    EXPECT_EQ(show(), "0 0 1 Label Name ");
    function.SetPresentation({.operationPhases = {Fdt::OperationPhase::Service, Fdt::OperationPhase::Runtime}});
    EXPECT_EQ(show(), "1 1 0 Label Label ");
    function.SetPresentation({.isEnabled = false});
    EXPECT_EQ(show(), "0 1 0 Label Label ");
}

TEST_F(FunctionManagerTests, FindsTheControlOfAFunction)
{
    const TemporaryFolder folder;
    ClassRegistry::Instance().SetFile(folder.Path() / "classes");
    const auto call = CFunctionManager::BuildFunctionCall(2);
    EXPECT_EQ(m_functions.FindActiveXProgId(call), u"About.Control");
    EXPECT_EQ(ErrorOf([&] { m_functions.FindActiveXProgId(CFunctionManager::BuildFunctionCall(1)); }),
              ErrorCode::FunctionNotFound);

    EXPECT_EQ(ErrorOf([&] { m_functions.FindActiveXClassId(call); }), ErrorCode::InvalidActiveXProgId);
    ClassRegistry::Instance().Register({.classId = u"6B217CE4-2312-4405-8085-552215520F6D"_guid,
                                        .name = u"About",
                                        .progId = u"About.Control",
                                        .versionIndependentProgId = u"",
                                        .library = "about.so",
                                        .categories = {}});
    EXPECT_EQ(m_functions.FindActiveXClassId(call), u"6B217CE4-2312-4405-8085-552215520F6D");
}
