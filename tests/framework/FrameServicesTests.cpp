#include "frame/FrameHost.h"
#include "frame/ServeUntil.h"
#include "framework/OnlineStateObserver.h"
#include "interfaces/fdt/FdtChannel.h"
#include "interfaces/fdt/FdtDialog.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Apartment.h"
#include "runtime/BaseException.h"
#include "runtime/UserDialog.h"
#include "tests/framework/FakeControl.h"
#include "tests/framework/TestDtm.h"
#include "tests/framework/TestInstance.h"
#include "tests/support/ManualClock.h"

#include <gmock/gmock.h>
#include <stdexcept>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Controls : IControlNotifier
{
    std::vector<std::string> notes;

    void NotifyControl(const Text&, UpdateCode, const Text&) override {}
    void NotifyAllControls(UpdateCode, const Text& text) override { notes.push_back(ToUtf8(text)); }
    std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }
};

class Channel : public ComObject<IFdtChannel>
{
public:
    HRESULT GetChannelPath(Text* path) override
    {
        *path = u"SYSTEM/1";
        return S_OK;
    }
    HRESULT GetChannelParameters(const Text&, const Text&, Text*) override { return E_NOTIMPL; }
    HRESULT SetChannelParameters(const Text&, const Text&, const Text&, VariantBool*) override { return E_NOTIMPL; }
};

class FrameServicesTests : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(m_dtm->Initialize());
        ASSERT_TRUE(m_dtm->Configure(m_frame.Get()));
    }

    IDTMNotification& Notification() { return m_dtm->GetNotification(); }
    IContainerServices& Services() { return m_dtm->GetContainerServices(); }

    const Threading::ApartmentScope m_apartment;
    ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    ComPtr<TestDtm> m_dtm = MakeCom<TestDtm>();
};

TEST_F(FrameServicesTests, CountOnlyAClearYes)
{
    const std::pair<std::string, std::function<bool()>> cases[] = {
        {"SaveRequest", [&] { return Notification().SignalSaveRequest(); }},
        {"OnStartTransaction", [&] { return Notification().SignalAuditTrailTransaction(true); }},
        {"OnEndTransaction", [&] { return Notification().SignalAuditTrailTransaction(false); }},
        {"OpenActiveXControlRequest", [&] { return Services().OpenActiveXRequest(u"call"); }},
        {"CloseActiveXControlRequest", [&] { return Services().CloseActiveXRequest(u"1"); }},
        {"LockDataSet", [&] { return Services().LockDataSet(); }},
        {"UnlockDataSet", [&] { return Services().UnlockDataSet(); }},
        {"ReleaseDtmForSystemTag", [&] { return Services().ReleaseDTMForSystemTag(u"OTHER"); }},
    };
    for (const auto& [name, call] : cases) {
        EXPECT_TRUE(call()) << name;
        m_frame->answers[name] = 1;
        EXPECT_FALSE(call()) << name << " answered with 1";
        m_frame->answers.clear();
        m_frame->results[name] = E_FAIL;
        EXPECT_FALSE(call()) << name << " failed";
    }

    m_frame = nullptr;
    m_dtm = MakeCom<TestDtm>();
    for (const auto& [name, call] : cases)
        EXPECT_FALSE(call()) << name << " without a frame";
}

TEST_F(FrameServicesTests, SendScanResultsWhereTheyAreUnderstood)
{
    const std::string topologyScan = "<TopologyScan xmlns=\"x-schema:DTMTopologyScanSchema.xml\"/>";
    Notification().SignalScanResponse(u"1", Text(FromUtf8(topologyScan)));
    EXPECT_THAT(m_frame->TakeCalls(), ElementsAre("OnScanResponse(1, " + topologyScan + ")"));

    Notification().SignalScanResponse(u"1", u"<HARTScan/>");
    EXPECT_THAT(m_frame->TakeCalls(), ElementsAre(testing::StartsWith("OnScanResponse(1, <?xml version='1.0'?>\t")));
}

TEST_F(FrameServicesTests, ReportATransferThatCouldNotBeStoredAsFailed)
{
    struct Unstorable : IPersistence
    {
        void ReadFromXML(std::u16string_view) override {}
        std::u16string WriteToXML() const override { throw std::runtime_error("unstorable"); }
        bool IsDirty() const override { return true; }
        void ClearDirty() override {}
    } unstorable;

    ASSERT_TRUE(m_dtm->GetPersistenceManager().LockDataSet());
    m_frame->calls.clear();
    Notification().SignalUploadFinished(u"1", true);
    EXPECT_THAT(m_frame->TakeCalls(), ElementsAre("SaveRequest(SYSTEM)", "OnUploadFinished(1, yes)"));
    EXPECT_EQ(m_dtm->GetStatus().GetDataSetState(), Fdt::DataSetState::AllDataLoaded);

    m_dtm->GetPersistenceManager().AddPersistentObject(unstorable);
    Notification().SignalDownloadFinished(u"2", true);
    EXPECT_EQ(m_frame->calls.back(), "OnDownloadFinished(2, no)");
}

TEST_F(FrameServicesTests, TellTheUserWithoutADialogWhatNeedsNoAnswer)
{
    CUserDialog dialog(Services());
    const auto inform = [&] {
        dialog.ShowDialog(Fdt::MessageType::Stop, u"Changes", u"Limit: refused\nTag: refused");
        return m_frame->TakeCalls();
    };
    const auto isDialog = testing::StartsWith("UserDialog(");
    const std::string message = "OnErrorMessage(SYSTEM, Limit: refused\nTag: refused)";
    m_frame->TakeCalls();
    EXPECT_THAT(inform(), ElementsAre(isDialog));
    m_frame->results["UserDialog"] = E_FAIL;
    EXPECT_THAT(inform(), ElementsAre(isDialog, message));
    m_frame->missing.push_back(IFdtDialog::Iid);
    EXPECT_THAT(inform(), ElementsAre(message));

    EXPECT_EQ(dialog.ShowDialog(Fdt::MessageType::Question, u"Valve", u"Move it?", Fdt::MessageButtons::OkCancel,
                                Fdt::DefaultButton::Ok),
              Fdt::PressedButton::None);
    EXPECT_THAT(m_frame->TakeCalls(), IsEmpty());
}

TEST_F(FrameServicesTests, FindTheInstancesBelowAChannel)
{
    EXPECT_THROW(Services().GetChildren(u"1"), CBaseException);
    m_dtm->channels->Add(u"1", MakeCom<Channel>());
    m_frame->children = u"<FDT><DtmSystemTag systemTag=\"A\"/><DtmSystemTag systemTag=\"B\"/></FDT>";

    EXPECT_THAT(Services().GetChildren(u"1"), ElementsAre(Text(u"A"), Text(u"B")));
    EXPECT_EQ(Services().CreateChild(u"1", u"valve"), u"CHILD");
    Services().DeleteChild(u"1", u"CHILD");
    EXPECT_THAT(m_frame->calls, ElementsAre("GetChildNodes(SYSTEM, SYSTEM/1)", "CreateChild(valve, SYSTEM/1)",
                                            "DeleteChild(CHILD, SYSTEM/1)"));

    m_frame->missing = {IFdtTopology::Iid};
    EXPECT_THROW(Services().GetChildren(u"1"), CBaseException);
    EXPECT_THAT(Services().GetLinkedDTMs(u"SYSTEM", u"SYSTEM/1"), IsEmpty());
}

TEST_F(FrameServicesTests, AskAnInstanceForItsProtocolsAndGiveItBack)
{
    const auto child = MakeCom<TestDtm>();
    ASSERT_TRUE(child->Initialize());
    ASSERT_TRUE(child->Configure(m_frame.Get()));
    m_frame->instances[u"CHILD"] = static_cast<IDtm*>(child.Get());
    m_frame->calls.clear();

    EXPECT_TRUE(Services().IsProtocolRequired(u"CHILD", u"hart"));
    EXPECT_FALSE(Services().IsProtocolRequired(u"CHILD", u"PROFIBUS"));
    EXPECT_FALSE(Services().IsProtocolRequired(u"UNKNOWN", u"hart"));
    EXPECT_THAT(m_frame->calls,
                ElementsAre("GetDtmForSystemTag(CHILD)", "ReleaseDtmForSystemTag(CHILD)", "GetDtmForSystemTag(CHILD)",
                            "ReleaseDtmForSystemTag(CHILD)", "GetDtmForSystemTag(UNKNOWN)"));
}

TEST_F(FrameServicesTests, ShowHowTheConnectionStands)
{
    using enum DtmState;
    Controls controls;
    COnlineStateObserver observer(m_dtm->GetStatus(), m_dtm->GetInterfaceAccess(), controls);
    struct
    {
        DtmState from;
        DtmState to;
        std::u16string_view note;
        std::string frameCall;
        std::string state;
    } const cases[] = {
        {Configured, CommunicationSet, u"", "", "CommunicationSet"},
        {CommunicationSet, GoingOnline, u"", "", "GoingOnline"},
        {GoingOnline, Online, u"", "OnOnlineStateChanged(SYSTEM, yes)", "Online"},
        {Online, GoingOffline, u"", "", "GoingOffline"},
        {GoingOffline, CommunicationSet, u"", "OnOnlineStateChanged(SYSTEM, no)", "CommunicationSet"},
        {Online, CommunicationSet, u"<error/>", "OnOnlineStateChanged(SYSTEM, no)", "Aborted"},
        {GoingOnline, CommunicationSet, u"", "", "CommunicationSet"},
    };
    for (const auto& [from, to, note, frameCall, state] : cases) {
        observer.OnStateChanged(from, to, note);
        EXPECT_EQ(m_frame->TakeCalls(), frameCall.empty() ? std::vector<std::string>() : std::vector{frameCall});
        EXPECT_THAT(controls.TakeNotes(), ElementsAre("<DTMInfo state='" + state + "' />"));
    }
}

/// The channel aborts the connection while the frame hears that there is one.
TEST_F(FrameServicesTests, LastShowHowTheConnectionStands)
{
    const auto window = MakeCom<FakeControl>();
    VariantBool isDone = VARIANT_FALSE;
    m_dtm->RegisterActiveXControl(u"A.Control", u"1", window.Get(), VARIANT_FALSE, &isDone);
    IDTMStatus& status = m_dtm->GetStatus();
    m_frame->reactions["OnOnlineStateChanged"] = [&] {
        m_frame->reactions.clear();
        status.SetState(DtmState::CommunicationSet, u"<error/>");
    };
    const DtmState states[] = {DtmState::CommunicationSet, DtmState::GoingOnline, DtmState::Online};
    for (const DtmState state : states)
        status.SetState(state);
    EXPECT_EQ(status.GetState(), DtmState::CommunicationSet);
    EXPECT_TRUE(ServeUntil([&] { return window->updates.size() > std::size(states); }));
    EXPECT_EQ(window->updates.back(), "1 <DTMInfo state='Aborted' />");
    m_dtm->UnregisterActiveXControl(u"1", VARIANT_FALSE, &isDone);
}

TEST_F(FrameServicesTests, DescribeTransitionsToANewFrame)
{
    Controls controls;
    COnlineStateObserver observer(m_dtm->GetStatus(), m_dtm->GetInterfaceAccess(), controls);
    m_dtm->SetFdtVersion(Fdt::Version::V1_2_1);
    m_frame->missing.clear();
    const std::string start =
        "OnStateChanged(SYSTEM, <FDT xmlns=\"x-schema:DTMStateSchema.xml\" "
        "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmStateTransition>"
        "<PreviousState fdt:dtmStateMachine=\"online\"/><CurrentState fdt:dtmStateMachine=\"communicationSet\"/>";
    const std::string end = "</DtmStateTransition></FDT>\r\n)";

    observer.OnStateChanged(DtmState::Online, DtmState::CommunicationSet, u"no document");
    observer.OnStateChanged(DtmState::Online, DtmState::CommunicationSet,
                            u"<FDT xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
                            u"<fdt:CommunicationError communicationError=\"abort\"/></FDT>");
    EXPECT_THAT(m_frame->calls,
                ElementsAre(start + end, start + "<fdt:CommunicationError communicationError=\"abort\"/>" + end));
}

TEST_F(FrameServicesTests, TellTheConcreteDtmOfItsStatusWhenItWants)
{
    TestInstance instance;
    CDTMStatusImpl& status = (*instance).GetStatus();
    status.SetState(DtmState::NewCreated);
    status.SetStatusText(u"ready");
    EXPECT_THAT(instance.events, IsEmpty());

    status.TellOwner(StatusChange::State, true);
    status.TellOwner(StatusChange::StatusText, true);
    status.SetState(DtmState::NewEnabled);
    status.SetState(DtmState::NewEnabled);
    status.SetStatusText(u"busy");
    status.TellOwner(StatusChange::StatusText, false);
    status.SetStatusText(u"ready");
    EXPECT_THAT(instance.events, ElementsAre(StatusChange::State, StatusChange::StatusText));
}

TEST_F(FrameServicesTests, ShowACommunicationNowAndThen)
{
    using enum CommunicationActivity;
    ManualClock clock;
    Controls controls;
    CDTMStateMachine machine;
    CInternalPersistenceAdapter adapter(m_dtm->GetStatus(), m_dtm->GetDeviceType());
    CDTMStatusImpl status(machine, *m_dtm.Get(), controls, Notification(), adapter);
    struct
    {
        CommunicationActivity activity;
        int milliseconds;
        std::string note;
    } const cases[] = {
        {Stopped, 0, ""},    {Started, 0, "1"},  {Progress, 0, "1"}, {Progress, 50, ""},
        {Progress, 50, "1"}, {Progress, 99, ""}, {Stopped, 0, "0"},  {Progress, 0, "1"},
    };
    for (const auto& [activity, milliseconds, note] : cases) {
        clock.Advance(std::chrono::milliseconds(milliseconds));
        status.SetIsCommunicating(activity);
        EXPECT_EQ(controls.TakeNotes(), note.empty() ? std::vector<std::string>()
                                                     : std::vector{"<DTMInfo isCommunicating='" + note + "' />"});
    }
}

} // namespace
