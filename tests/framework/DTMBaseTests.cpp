#include "frame/FrameHost.h"
#include "framework/DTMBase.h"
#include "platform/com/ErrorInfo.h"
#include "platform/com/Stream.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Apartment.h"
#include "runtime/BaseException.h"
#include "tests/framework/FakeControl.h"
#include "tests/framework/TestDtm.h"

#include <algorithm>
#include <functional>
#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::u16string_view FunctionCall =
    u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" xmlns:func=\"x-schema:DTMFunctionsSchema.xml\">"
    u"<FDTFunctionCall func:functionId=\"1\"/></FDT>";
constexpr std::u16string_view ControlCall =
    u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" xmlns:func=\"x-schema:DTMFunctionsSchema.xml\">"
    u"<FDTFunctionCall func:functionId=\"2\"/></FDT>";
constexpr std::u16string_view OperationPhase =
    u"<FDT xmlns=\"x-schema:FDTOperationPhaseSchema.xml\" operationPhase=\"runtime\"/>";
constexpr std::u16string_view Parameters =
    u"<FDT xmlns=\"x-schema:DTMParameterSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmDevice "
    u"fdt:tag=\"NEW\"/></FDT>";

using Call = std::function<bool(CDTMBase&)>;

// Each makes a call and says whether it has succeeded. How a refusal looks is checked here.

Call ByResult(std::function<HRESULT(CDTMBase&)> call)
{
    return [call = std::move(call)](CDTMBase& dtm) {
        const HRESULT result = call(dtm);
        EXPECT_TRUE(result == S_OK || result == E_FAIL) << result;
        return result == S_OK;
    };
}

Call ByTruth(std::function<HRESULT(CDTMBase&, VariantBool*)> call)
{
    return [call = std::move(call)](CDTMBase& dtm) {
        VariantBool answer = 1;
        EXPECT_EQ(call(dtm, &answer), S_OK);
        EXPECT_THAT(answer, testing::AnyOf(VARIANT_TRUE, VARIANT_FALSE));
        return IsTrue(answer);
    };
}

Call ByText(std::function<HRESULT(CDTMBase&, Text*)> call)
{
    return [call = std::move(call)](CDTMBase& dtm) {
        Text answer = u"old";
        EXPECT_EQ(call(dtm, &answer), S_OK);
        return !answer.IsEmpty();
    };
}

/// "LockDataSet SaveRequest" for calls of the frame.
std::string NamesOf(const std::vector<std::string>& frameCalls)
{
    std::string names;
    for (const std::string& call : frameCalls)
        names.append(names.empty() ? "" : " ").append(call, 0, call.find('('));
    return names;
}

/// "Up->NewCreated; Configured Online: LockDataSet": states that have led to the same calls of the frame stand
/// together.
std::string Describe(const std::vector<std::pair<std::string, std::string>>& statesByFrameCalls)
{
    std::string text;
    for (const auto& [frameCalls, states] : statesByFrameCalls)
        text.append(text.empty() ? "" : "; ").append(states).append(frameCalls.empty() ? "" : ": ").append(frameCalls);
    return text;
}

class DTMBaseTests : public testing::Test
{
protected:
    DTMBaseTests() { StartInstance(); }

    void StartInstance()
    {
        m_frame = MakeCom<FrameHost>();
        m_dtm = MakeCom<TestDtm>();
        ASSERT_TRUE(m_dtm->Initialize());
        m_dtm->GetFunctionManager().AddFunction(1, u"one", Availability::Always, Printable::No);
        m_dtm->GetFunctionManager().AddActiveXFunction(2, u"two", u"A.Control", Availability::Always, Printable::No);
    }

    void Configure()
    {
        ASSERT_TRUE(m_dtm->Configure(m_frame.Get()));
        m_frame->calls.clear();
    }

    DtmState GetState() { return m_dtm->GetStatus().GetState(); }

    const Threading::ApartmentScope m_apartment;
    ComPtr<FrameHost> m_frame;
    ComPtr<TestDtm> m_dtm;
};

/// The states in which a call succeeds, those into which it leads, and what the instance then asks of the frame.
TEST_F(DTMBaseTests, AllowsEachCallInItsStates)
{
    Configure();
    const auto stored = CreateMemoryStream();
    ASSERT_EQ(m_dtm->Save(stored.Get(), true), S_OK);

    const std::string everywhere = "Up NewCreated NewEnabled ExistingCreated Running Configured GoingOffline Online "
                                   "GoingOnline Destroyed CommunicationSet Zombie";
    const std::string started = "Running Configured GoingOffline Online GoingOnline CommunicationSet";
    const std::string inUse = "Configured GoingOffline Online GoingOnline CommunicationSet";
    struct
    {
        std::string name;
        Call call;
        std::string outcomes;
        std::string whenRefused = "";
    } const cases[] = {
        {"IPersistStreamInit::InitNew", ByResult([](auto& dtm) { return dtm.InitNew(); }),
         "Up->NewCreated Zombie->NewCreated"},
        {"IPersistStreamInit::Load", ByResult([&](auto& dtm) {
             stored->Seek(0, IStream::Origin::Start, nullptr);
             return dtm.Load(stored.Get());
         }),
         "Up->ExistingCreated Zombie->ExistingCreated"},
        {"IPersistStreamInit::Save", ByResult([](auto& dtm) { return dtm.Save(CreateMemoryStream().Get(), true); }),
         inUse + ": OnParameterChanged"},
        {"IPersistStreamInit::IsDirty", ByResult([](auto& dtm) { return dtm.IsDirty(); }), everywhere},
        {"IPersistStreamInit::GetSizeMax", ByResult([](auto& dtm) {
             std::uint64_t size = 0;
             return dtm.GetSizeMax(&size);
         }),
         everywhere},
        {"IPersistStreamInit::GetClassID", ByResult([](auto& dtm) {
             Guid classId;
             return dtm.GetClassID(&classId);
         }),
         everywhere},
        {"Environment", ByTruth([&](auto& dtm, auto* answer) { return dtm.Environment(u"S", m_frame.Get(), answer); }),
         "NewCreated->NewEnabled ExistingCreated->Running"},
        {"InitNew", ByTruth([](auto& dtm, auto* answer) { return dtm.InitNew(TestDtm::DeviceType, answer); }),
         "NewEnabled->Running"},
        {"Config", ByTruth([](auto& dtm, auto* answer) { return dtm.Config(TestDtm::Operator, answer); }),
         "Running->Configured"},
        {"SetCommunication", ByTruth([](auto& dtm, auto* answer) { return dtm.SetCommunication(nullptr, answer); }),
         "Configured->CommunicationSet"},
        {"PrepareToReleaseCommunication",
         ByTruth([](auto& dtm, auto* answer) { return dtm.PrepareToReleaseCommunication(answer); }),
         "GoingOffline Online GoingOnline CommunicationSet: OnPreparedToReleaseCommunication"},
        {"ReleaseCommunication", ByTruth([](auto& dtm, auto* answer) { return dtm.ReleaseCommunication(answer); }),
         "CommunicationSet->Configured"},
        {"PrepareToDelete", ByTruth([](auto& dtm, auto* answer) { return dtm.PrepareToDelete(answer); }),
         "Configured->Destroyed"},
        {"PrepareToRelease",
         [&](auto& dtm) {
             return ByTruth([](auto& other, auto* answer) { return other.PrepareToRelease(answer); })(dtm) &&
                    !m_frame->WaitForCall("OnPreparedToRelease").empty();
         },
         "NewEnabled->Zombie Destroyed->Zombie: OnPreparedToRelease; "
         "Configured->Zombie: LockDataSet SaveRequest SaveRequest UnlockDataSet OnPreparedToRelease"},
        {"SetLanguage", ByTruth([](auto& dtm, auto* answer) { return dtm.SetLanguage(1031, answer); }),
         "NewEnabled Running Configured CommunicationSet: OnFunctionChanged"},
        {"GetFunctions", ByText([](auto& dtm, auto* answer) { return dtm.GetFunctions(OperationPhase, answer); }),
         started},
        {"InvokeFunctionRequest",
         ByTruth([](auto& dtm, auto* answer) { return dtm.InvokeFunctionRequest(u"1", FunctionCall, answer); }),
         inUse + ": OnInvokedFunctionFinished"},
        {"PrivateDialogEnabled",
         ByTruth([](auto& dtm, auto* answer) { return dtm.PrivateDialogEnabled(VARIANT_TRUE, answer); }),
         inUse + ": OnFunctionChanged"},
        {"GetParameters", ByText([](auto& dtm, auto* answer) { return dtm.GetParameters({}, answer); }), inUse},
        {"SetParameters", ByTruth([](auto& dtm, auto* answer) { return dtm.SetParameters({}, Parameters, answer); }),
         inUse + ": LockDataSet SaveRequest SaveRequest", "OnErrorMessage OnErrorMessage"},
        {"GetInformation", ByText([](auto& dtm, auto* answer) { return dtm.GetInformation(answer); }),
         "NewEnabled " + started},
        // The frame has no schema for the protocol.
        {"GetDeviceIdentificationInformation", ByText([](auto& dtm, auto* answer) {
             return dtm.GetDeviceIdentificationInformation(TestDtm::DeviceType, u"hart", answer);
         }),
         "NewEnabled " + started + ": OnErrorMessage"},
        {"GetActiveXProgId", ByText([](auto& dtm, auto* answer) { return dtm.GetActiveXProgId(ControlCall, answer); }),
         started},
        {"GetChannels",
         [](auto& dtm) {
             ComPtr<IFdtChannelCollection> channels;
             EXPECT_EQ(dtm.GetChannels(&channels), S_OK);
             return static_cast<bool>(channels);
         },
         started},
        {"OnLockDataSet", ByResult([](auto& dtm) { return dtm.OnLockDataSet(u"S", u"other"); }), everywhere},
        {"OnUnlockDataSet", ByResult([](auto& dtm) {
             VariantBool ignored = VARIANT_FALSE;
             return dtm.OnUnlockDataSet(u"S", u"other", &ignored);
         }),
         everywhere},
        {"OnParameterChanged", ByResult([](auto& dtm) { return dtm.OnParameterChanged(u"S", {}); }), everywhere},
        {"OnChildParameterChanged", ByResult([](auto& dtm) { return dtm.OnChildParameterChanged(u"S"); }), everywhere},
    };

    for (const auto& [name, call, outcomes, whenRefused] : cases) {
        std::vector<std::pair<std::string, std::string>> statesByFrameCalls;
        for (int i = 0; i <= static_cast<int>(DtmState::Zombie); ++i) {
            const auto state = static_cast<DtmState>(i);
            StartInstance();
            Configure();
            m_dtm->GetFunctionManager().GetXML(OperationPhase);
            m_dtm->GetStatus().SetState(state, {}, StateChange::Forced);

            const bool hasSucceeded = call(*m_dtm.Get());
            const std::string frameCalls = NamesOf(m_frame->TakeCalls());
            const std::string before = ToUtf8(StateName(state));
            const std::string after = ToUtf8(StateName(GetState()));
            if (!hasSucceeded) {
                EXPECT_EQ(after, before) << name << " was refused and has moved the state";
                EXPECT_EQ(frameCalls, whenRefused) << name << " in " << before;
                continue;
            }

            const std::string change = after == before ? after : before + "->" + after;
            const auto known =
                std::ranges::find(statesByFrameCalls, frameCalls, &std::pair<std::string, std::string>::first);
            if (known == statesByFrameCalls.end())
                statesByFrameCalls.emplace_back(frameCalls, change);
            else
                known->second.append(" ").append(change);
        }
        EXPECT_EQ(Describe(statesByFrameCalls), outcomes) << name;
    }
}

TEST_F(DTMBaseTests, TakesADeviceTypeOnlyWhenItIsSupported)
{
    ASSERT_EQ(m_dtm->InitNew(), S_OK);
    ASSERT_TRUE(
        ByTruth([&](auto& dtm, auto* answer) { return dtm.Environment(u"S", m_frame.Get(), answer); })(*m_dtm.Get()));
    const Call initNew = ByTruth([](auto& dtm, auto* answer) { return dtm.InitNew(TestDtm::DeviceType, answer); });

    m_dtm->callbacks["IsDeviceTypeSupported"] = [] { return false; };
    EXPECT_FALSE(initNew(*m_dtm.Get()));
    EXPECT_THAT(m_frame->TakeCalls(), ElementsAre("OnErrorMessage(S, Device type not supported)"));
    EXPECT_EQ(GetState(), DtmState::NewEnabled);

    m_dtm->callbacks.clear();
    EXPECT_TRUE(initNew(*m_dtm.Get()));
}

TEST_F(DTMBaseTests, ReturnsTheCommunicationWhenTheConcreteDtmRefusesIt)
{
    Configure();
    for (const auto& refusal : {std::function([] { return false; }), std::function([]() -> bool { throw 1; })}) {
        m_dtm->callbacks["SetCommunication"] = refusal;
        EXPECT_FALSE(
            ByTruth([](auto& dtm, auto* answer) { return dtm.SetCommunication(nullptr, answer); })(*m_dtm.Get()));
        EXPECT_EQ(GetState(), DtmState::Configured);
    }
}

TEST_F(DTMBaseTests, KeepsAnInstanceWithOpenViews)
{
    Configure();
    VariantBool answer = VARIANT_FALSE;
    const auto control = MakeCom<FakeControl>();
    m_dtm->RegisterActiveXControl(u"A.Control", u"1", control.Get(), VARIANT_FALSE, &answer);
    const Call prepareToDelete = ByTruth([](auto& dtm, auto* result) { return dtm.PrepareToDelete(result); });
    EXPECT_FALSE(prepareToDelete(*m_dtm.Get()));

    m_dtm->UnregisterActiveXControl(u"1", VARIANT_FALSE, &answer);
    EXPECT_TRUE(prepareToDelete(*m_dtm.Get()));
}

TEST_F(DTMBaseTests, TellsTheFrameWhyParametersWereRefused)
{
    const auto setParameters = [&](std::u16string_view parameters) {
        m_frame->calls.clear();
        return ByTruth([&](auto& dtm, auto* answer) { return dtm.SetParameters({}, parameters, answer); })(
            *m_dtm.Get());
    };
    Configure();
    EXPECT_TRUE(setParameters(Parameters));
    EXPECT_THAT(m_frame->calls, ElementsAre("LockDataSet(SYSTEM)", "SaveRequest(SYSTEM)", "SaveRequest(SYSTEM)"));
    ASSERT_EQ(m_dtm->Save(CreateMemoryStream().Get(), true), S_OK);

    const std::string notAccepted = "OnErrorMessage(SYSTEM, The parameter document was not accepted)";
    m_dtm->callbacks["SetParameterDocument"] = []() -> bool { throw CBaseException(ErrorCode::Timeout); };
    EXPECT_FALSE(setParameters(Parameters));
    EXPECT_THAT(m_frame->calls,
                ElementsAre("LockDataSet(SYSTEM)", HasSubstr("OnErrorMessage"), notAccepted, "UnlockDataSet(SYSTEM)"));
    EXPECT_FALSE(setParameters(u"no document"));
    EXPECT_THAT(m_frame->calls, ElementsAre(HasSubstr("OnErrorMessage"), notAccepted));

    m_frame->answers["LockDataSet"] = VARIANT_FALSE;
    EXPECT_FALSE(setParameters(Parameters));
    EXPECT_THAT(m_frame->calls, ElementsAre("LockDataSet(SYSTEM)"));

    m_dtm->GetUserInfo().LoadFromXML(
        u"<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\"><FDTUserInformation userLevel=\"observer\"/></FDT>");
    EXPECT_FALSE(setParameters(Parameters));
    EXPECT_THAT(m_frame->calls, ElementsAre(HasSubstr("user level"), notAccepted));
}

TEST_F(DTMBaseTests, TellsUserInterfacesHowItStands)
{
    Text information;
    EXPECT_EQ(m_dtm->GetDTMInfo(&information), MakeResult(0x80040210));
    EXPECT_EQ(information, u"<DTMInfo/>");
    EXPECT_TRUE(TakeErrorInfo());

    Configure();
    EXPECT_EQ(m_dtm->GetDTMInfo(&information), S_OK);
    EXPECT_EQ(ToUtf8(information),
              "<DTMInfo state=\"Configured\" dataSetState=\"default\" tag=\"VALVE\" deviceDescription=\"Positioner\" "
              "name=\"Valve\" userLevel=\"operator\" isPrivateDialogEnabled=\"0\" modifiedInDevice=\"0\"/>\r\n");

    Variant value = 5;
    m_dtm->callbacks["GetItem"] = []() -> bool { throw CBaseException(ErrorCode::ItemNotFound); };
    EXPECT_EQ(m_dtm->GetProperty(u"name", &value), MakeResult(0x8004020C));
    EXPECT_EQ(value, Variant(5));
}

} // namespace
