#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"
#include "runtime/GIT.h"
#include "runtime/InvokeDecoupler.h"
#include "runtime/MessageDecoupler.h"

#include <gmock/gmock.h>
#include <thread>

using namespace testing;
using Threading::ApartmentScope;
using Threading::CEvent;

namespace {

TEST(InvokeDecouplerThreadTests, RunsTheFunctionOnAThreadOfItsOwn)
{
    EXPECT_FALSE(CInvokeDecoupler::StartDecoupledThread(nullptr));

    std::thread::id thread;
    const auto done = std::make_shared<CEvent>(CEvent::Mode::ManualReset);
    EXPECT_TRUE(CInvokeDecoupler::StartDecoupledThread([done, &thread] {
        thread = std::this_thread::get_id();
        done->Set();
        throw std::runtime_error("is logged");
    }));
    WaitForHandlePumping(*done);
    EXPECT_NE(thread, std::this_thread::get_id());
}

class Receiver : public IDecoupledMessages
{
public:
    void HandleMessage(const Text& message) override
    {
        EXPECT_EQ(std::this_thread::get_id(), m_thread);
        received.push_back(message);
        throw Text(u"is logged");
    }
    void AsynchronousReleaseDTM() override { received.push_back(u"released"); }

    std::vector<Text> received;

private:
    const std::thread::id m_thread = std::this_thread::get_id();
};

TEST(MessageDecouplerThreadTests, BringsMessagesToItsThreadUntilTheLastOne)
{
    const ApartmentScope joined;
    Receiver receiver;
    auto decoupler = std::make_unique<CMessageDecoupler>(receiver);
    std::jthread([&] {
        EXPECT_TRUE(decoupler->PostMessage(u"close view"));
        EXPECT_TRUE(decoupler->PostClose());
        EXPECT_TRUE(decoupler->PostMessage(u"too late"));
        EXPECT_TRUE(decoupler->PostClose());
    }).join();
    decoupler = nullptr;
    EXPECT_THAT(receiver.received, IsEmpty()) << "nothing comes before the thread waits";

    PumpMessagesSkippingInput();
    EXPECT_THAT(receiver.received, ElementsAre(u"close view", u"released"));
}

TEST(GITThreadTests, ARefusedRegistrationIsAnErrorOfTheCore)
{
    CGIT git;
    EXPECT_FALSE(git.GetInterface<IUnknown>(0));
    try {
        git.RegisterInterface<IUnknown>(nullptr);
        FAIL();
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetCode(), ErrorCode::InterfaceNotRegistered);
    }
}

} // namespace
