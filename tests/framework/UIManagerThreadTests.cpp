/*
 * Checks how CUIManager brings notifications to controls that live in the test's apartment, and
 * how it closes them. A notification is queued or started by the sender and arrives when the
 * test's thread serves calls, which happens in ServeUntil. The tests therefore send first, then
 * call WaitForDelivery, and then compare the updates that each FakeControl has recorded as code
 * number and text. The later tests shut down or destroy the manager at awkward moments, such as
 * within a delivery or while the frame has yet to answer.
 */
#include "frame/ServeUntil.h"
#include "framework/UIManager.h"
#include "interfaces/ContainerServices.h"
#include "interfaces/Proxies.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "tests/framework/FakeControl.h"
#include "tests/support/MockDTMNotification.h"

#include <gmock/gmock.h>
#include <thread>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::NiceMock;

// Under NiceMock a method without a set action returns a default value, so CloseActiveXRequest
// answers false until a test says otherwise.
struct Container : IContainerServices
{
    MOCK_METHOD(bool, OpenActiveXRequest, (const Text&), (override));
    MOCK_METHOD(bool, CloseActiveXRequest, (const Text&), (override));
    MOCK_METHOD(bool, LockDataSet, (), (override));
    MOCK_METHOD(bool, UnlockDataSet, (), (override));
    MOCK_METHOD(ComPtr<IUnknown>, GetDTMForSystemTag, (const Text&), (override));
    MOCK_METHOD(bool, ReleaseDTMForSystemTag, (const Text&), (override));
    MOCK_METHOD(bool, IsProtocolRequired, (const Text&, std::u16string_view), (override));
    MOCK_METHOD(std::vector<Text>, GetLinkedDTMs, (const Text&, const Text&), (override));
    MOCK_METHOD(Text, UserDialog, (const Text&), (override));
    MOCK_METHOD(ComPtr<IFdtContainer>, GetFdtContainer, (), (override));
    MOCK_METHOD(std::vector<Text>, GetChildren, (const Text&), (override));
    MOCK_METHOD(void, DeleteChild, (const Text&, const Text&), (override));
    MOCK_METHOD(Text, CreateChild, (const Text&, const Text&), (override));
};

/// The test is the frame's thread, on which the controls live.
class UIManagerThreadTests : public testing::Test
{
protected:
    UIManagerThreadTests()
    {
        // Calls from another thread reach a control through marshalling, so the proxies are
        // registered before the first control is.
        RegisterProxies();
        m_manager->Initialize(m_container);
    }

    // The key is what NotifyControl looks for, the invoke id is what UnregisterControl takes.
    // Several controls may share a key.
    ComPtr<FakeControl> Open(const Text& key, const Text& invokeId)
    {
        const auto control = MakeCom<FakeControl>();
        m_manager->RegisterControl(key, invokeId, control.Get());
        return control;
    }

    /// All that was sent so far has arrived when this returns.
    void WaitForDelivery()
    {
        bool hasArrived = false;
        // A control of its own is notified last, so its update follows all the earlier ones. This
        // relies on the manager keeping the order across controls. A failed ASSERT_TRUE leaves
        // this helper, not the calling test.
        const auto last = Open(u"last", u"last");
        last->reaction = [&] { hasArrived = true; };
        m_manager->NotifyControl(u"last", UpdateCode::StatusChanged, {});
        ASSERT_TRUE(ServeUntil([&] { return hasArrived; }));
        m_manager->UnregisterControl(u"last");
    }

    // Declared first, so the apartment is entered before the other members exist and left after
    // they are gone. The manager comes last because it refers to the notification mock and must
    // end before it.
    const Threading::ApartmentScope m_apartment;
    NiceMock<MockDTMNotification> m_notification;
    std::shared_ptr<NiceMock<Container>> m_container = std::make_shared<NiceMock<Container>>();
    std::unique_ptr<CUIManager> m_manager = std::make_unique<CUIManager>(m_notification);
};

TEST_F(UIManagerThreadTests, FindsControlsByTheirKeys)
{
    const auto ofFunction = Open(u"Online.7=FunctionId", u"1");
    const auto ofProgId = Open(u"Online", u"2");
    const auto second = Open(u"Online", u"3");

    // Sends from a second thread and joins it before this thread serves any call. A notification
    // that waited for its control would therefore hang here.
    std::jthread([&] {
        m_manager->NotifyControl(u"Online", UpdateCode::IdentityCheckStarted, u"one");
        m_manager->NotifyControl(u"online", UpdateCode::IdentityCheckStarted, u"nobody");
        m_manager->NotifyAllControls(UpdateCode::StatusChanged, u"all");
    }).join();
    WaitForDelivery();

    EXPECT_THAT(ofFunction->updates, ElementsAre("1 all"));
    // Two controls have the key "Online", and the one registered first gets the message. "online"
    // reaches nobody, as keys are compared with their case.
    EXPECT_THAT(ofProgId->updates, ElementsAre("150 one", "1 all"));
    EXPECT_THAT(second->updates, ElementsAre("1 all"));

    // With both plain "Online" controls gone, what is left is "Online.7=FunctionId", which matches
    // number 7 but not 8.
    m_manager->UnregisterControl(u"2");
    m_manager->UnregisterControl(u"3");
    EXPECT_TRUE(m_manager->IsControlRegistered(u"Online", 7));
    EXPECT_FALSE(m_manager->IsControlRegistered(u"Online", 8));
}

TEST_F(UIManagerThreadTests, SendsNewsOnlyOnceToAControlThatIsBehind)
{
    const auto online = Open(u"Online", u"1");
    const auto offline = Open(u"Offline", u"2");
    const auto notify = [&](UpdateCode code, const Text& text) { m_manager->NotifyControl(u"Online", code, text); };
    // The first one is under way at once. The others wait, as this thread takes no calls yet.
    notify(UpdateCode::LayoutChanged, {});
    // Has the same code and text as a message that waits for Online, yet must arrive, because
    // repeats are judged for each control separately.
    m_manager->NotifyControl(u"Offline", UpdateCode::ValueRefreshed, u"4");
    for (int i = 0; i < 2; ++i) {
        notify(UpdateCode::ValueRefreshed, u"4");
        notify(UpdateCode::DescriptionChanged, u"4");
        notify(UpdateCode::ValueRefreshed, u"5");
        notify(UpdateCode::StatusChanged,
               i == 0 ? u"<DTMInfo isCommunicating='1' />" : u"<DTMInfo isCommunicating='0' />");
        notify(UpdateCode::StatusChanged, u"<DTMInfo state='Online' />");
        notify(UpdateCode::WritingProgress, u"1");
    }
    WaitForDelivery();
    // Online is sent 13 messages and gets 9. In the second round "100 4", "110 4" and "100 5" are
    // dropped, as they still wait from the first. isCommunicating='0' takes the place of the
    // waiting '1', before the first state='Online'. The other status text and the progress are
    // delivered twice, although they are equal.
    EXPECT_THAT(online->updates,
                ElementsAre("120 ", "100 4", "110 4", "100 5", "1 <DTMInfo isCommunicating='0' />",
                            "1 <DTMInfo state='Online' />", "2001 1", "1 <DTMInfo state='Online' />", "2001 1"));
    EXPECT_THAT(offline->updates, ElementsAre("100 4"));
}

TEST_F(UIManagerThreadTests, ForgetsWhatWasMeantForAClosedControl)
{
    const auto closed = Open(u"Online", u"ABC");
    const auto open = Open(u"Offline", u"DEF");
    // Sent twice, because the first may already be under way when the control is closed, while the
    // second still waits and must be dropped.
    m_manager->NotifyControl(u"Online", UpdateCode::StatusChanged, u"too late");
    m_manager->NotifyControl(u"Online", UpdateCode::StatusChanged, u"too late");
    m_manager->NotifyControl(u"Offline", UpdateCode::StatusChanged, u"in time");

    EXPECT_CALL(m_notification, SignalApplicationClosed(Text(u"ABC")));
    // Invoke ids match without regard to case, unlike keys, and the signal carries the spelling of
    // the registration.
    m_manager->UnregisterControl(u"abc");
    const auto before = closed->updates.size();
    // Cleared before WaitForDelivery, which closes a control of its own. A signal with the id
    // "last" would fail the test while an expectation for "ABC" stands.
    testing::Mock::VerifyAndClearExpectations(&m_notification);
    WaitForDelivery();

    EXPECT_LE(before, 1u) << "only the one that was under way";
    EXPECT_EQ(closed->updates.size(), before);
    EXPECT_THAT(open->updates, ElementsAre("1 in time"));
}

TEST_F(UIManagerThreadTests, HasTheFrameCloseWhatIsOpen)
{
    Open(u"Online", u"1");
    Open(u"Offline", u"2");
    // The frame closes the control within the request, so UnregisterControl is entered while
    // Shutdown is still running.
    ON_CALL(*m_container, CloseActiveXRequest).WillByDefault([&](const Text& invokeId) {
        m_manager->UnregisterControl(invokeId);
        return true;
    });

    m_manager->Shutdown();

    EXPECT_FALSE(m_manager->HasOpenControls());
    // With no control left, a second Shutdown has nothing to ask of the frame.
    EXPECT_CALL(*m_container, CloseActiveXRequest).Times(0);
    m_manager->Shutdown();
}

TEST_F(UIManagerThreadTests, RefusesToShutDownWithinADelivery)
{
    const auto control = Open(u"Online", u"1");
    bool isRefused = false;
    // The reaction runs inside a delivery. Shutdown must throw there and leave the control
    // registered.
    control->reaction = [&] {
        try {
            m_manager->Shutdown();
        } catch (...) {
            isRefused = true;
        }
    };
    m_manager->NotifyAllControls(UpdateCode::StatusChanged, {});
    WaitForDelivery();
    EXPECT_TRUE(isRefused);
    EXPECT_TRUE(m_manager->HasOpenControls());

    control->reaction = nullptr;
    // The mock answers false here, so Shutdown must also return when the frame declines to close
    // the control.
    EXPECT_CALL(*m_container, CloseActiveXRequest(Text(u"1")));
    m_manager->Shutdown();
}

TEST_F(UIManagerThreadTests, MayEndWithinADelivery)
{
    const auto control = Open(u"Online", u"1");
    control->reaction = [&] { m_manager.reset(); };
    m_manager->NotifyAllControls(UpdateCode::StatusChanged, {});
    // WaitForDelivery would use the manager after its end, so the test waits for the empty pointer
    // instead.
    EXPECT_TRUE(ServeUntil([&] { return !m_manager; }));
}

TEST_F(UIManagerThreadTests, KeepsTheServicesWhileTheFrameClosesAControl)
{
    using Threading::CEvent;
    // Shared and captured by value, so that a request still running after the test body has ended
    // finds its events alive.
    const auto mayAnswer = std::make_shared<CEvent>(CEvent::Mode::ManualReset);
    const auto servicesHaveEnded = std::make_shared<CEvent>(CEvent::Mode::ManualReset);
    ON_CALL(*m_container, CloseActiveXRequest).WillByDefault([=](const Text&) {
        return WaitForHandlePumping(*mayAnswer);
    });
    // The deleter destroys nothing, as m_container owns the mock. It reports that the last
    // reference to the services has gone.
    std::shared_ptr<IContainerServices> services(m_container.get(),
                                                 [=](IContainerServices*) { servicesHaveEnded->Set(); });
    CUIManager manager(m_notification);
    manager.Initialize(services);

    ASSERT_TRUE(manager.CloseActiveXRequest(u"1"));
    services.reset();
    // A timeout of zero just looks: the request under way must still hold the services. Once it is
    // answered they end although the manager lives on, so the manager must not keep them itself.
    EXPECT_FALSE(WaitForHandlePumping(*servicesHaveEnded, std::chrono::milliseconds(0)));
    mayAnswer->Set();
    EXPECT_TRUE(WaitForHandlePumping(*servicesHaveEnded, LongestWait));
}

} // namespace
