/*
 * Drives the HART access from the test's thread while the instance and its channel live on a
 * second thread, so requests and answers have to cross between the two. Tests script the channel's
 * next reactions, make a request and compare the error, the state of the connection and the state
 * of the instance. Where a request is to stay pending, a further thread makes it and the test's
 * thread ends it from outside. Most tests then connect or exchange again, to show that nothing of
 * the failure is left behind.
 */
#include "framework/hart/HARTXMLBuilder.h"
#include "interfaces/FdtProtocols.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/framework/hart/HartInstance.h"
#include "tests/support/Hex.h"
#include "tests/support/ManualClock.h"
#include "tests/support/ServingThread.h"

#include <functional>
#include <future>
#include <gmock/gmock.h>
#include <optional>
#include <thread>

using namespace std::chrono_literals;
using testing::ElementsAre;
using Threading::ApartmentScope;
using Reaction = HartChannel::Reaction;
using State = Connection::State;

namespace {

/// What a call has thrown, as "568: 3"; empty when it has succeeded.
std::string ErrorOf(const std::function<void()>& call)
{
    try {
        call();
        return {};
    } catch (const CBaseException& error) {
        // The code stands first, so that a test can compare only the beginning: "567: " leaves the
        // details open, while "568: 3" asks for them too.
        return std::to_string(static_cast<int>(error.GetCode())) + ": " + ToUtf8(error.GetDetails());
    }
}

/// The test is the instance's worker thread.
class HartAccessThreadTests : public testing::Test
{
protected:
    HartAccessThreadTests()
    {
        // The instance belongs to the frame's thread, so it is made there and also destroyed
        // there; leaving it to the optional's own destructor would destroy it on the test's
        // thread.
        frame.Run([&] { instance.emplace(); });
    }
    ~HartAccessThreadTests() override
    {
        // Ends the provider while the instance and the thread that serves it are both still there.
        instance->provider.Terminate();
        frame.Run([&] { instance.reset(); });
    }

    CHartAccessSynchron& Access() { return instance->access; }
    // Reactions are used up in order, one for each request. Once they are spent the channel
    // answers normally, which the tests rely on when they go on after a scripted failure.
    void SetReactions(std::deque<Reaction> reactions)
    {
        frame.Run([&] { instance->channel->SetReactions(std::move(reactions)); });
    }
    // Empty attributes give an empty text instead of a document whose version element has no
    // attributes. That makes "the parent says nothing" a different case from "the parent's version
    // can't be read".
    void SetParentVersion(std::u16string_view attributes)
    {
        const std::u16string information =
            u"<FDT xmlns:dtmInfo='x-schema:DTMInformationSchema.xml'><dtmInfo:FDTVersion " +
            std::u16string(attributes) + u"/></FDT>";
        frame.Run([&] { instance->channel->SetParentInformation(attributes.empty() ? Text() : information); });
    }
    // Takes the notes away from the channel, so the next call sees only what came in between.
    std::vector<std::string> TakeCalls()
    {
        std::vector<std::string> calls;
        frame.Run([&] { calls = instance->channel->TakeCalls(); });
        return calls;
    }

    /// Waits until the channel has the request of another thread.
    void AwaitRequest()
    {
        // The request's own note is used up here. Notes of earlier calls have to be taken before
        // the request is made, or the loop ends at once.
        while (TakeCalls().empty())
            std::this_thread::yield();
    }

    // The order counts, as members go in reverse: the instance before its thread, and the
    // apartment of the test last.
    const ApartmentScope joined;
    ServingThread frame;
    std::optional<HartInstance> instance;
};

enum class Request
{
    Connect,
    Disconnect,
    Transaction,
};

struct ReactionCase
{
    Request request;
    Reaction reaction;
    // The beginning of what ErrorOf gives; empty when the request has to succeed.
    std::string error;
    State connection;
    DtmState state;
};

// The last two columns hold after the request. A connect that fails in whatever way leaves the
// connection Lost. A disconnect or transaction that fails leaves it Connected and the instance
// Online, unless the channel aborts; then both are gone as with a connect.
const ReactionCase reactionCases[] = {
    {Request::Connect, Reaction::Answer, "", State::Connected, DtmState::Online},
    {Request::Connect, Reaction::AnswerWithinRequest, "", State::Connected, DtmState::Online},
    {Request::Connect, Reaction::AnswerTwice, "", State::Connected, DtmState::Online},
    {Request::Connect, Reaction::Refuse, "567: ", State::Lost, DtmState::CommunicationSet},
    {Request::Connect, Reaction::Fail, "549: -2147467259", State::Lost, DtmState::CommunicationSet},
    {Request::Connect, Reaction::AbortConnection, "568: 3", State::Lost, DtmState::CommunicationSet},
    {Request::Connect, Reaction::AnswerGarbage, "526: ", State::Lost, DtmState::CommunicationSet},
    {Request::Connect, Reaction::AnswerWrongly, "578: ", State::Lost, DtmState::CommunicationSet},
    {Request::Connect, Reaction::ReportError, "563: ", State::Lost, DtmState::CommunicationSet},
    {Request::Disconnect, Reaction::Answer, "", State::None, DtmState::CommunicationSet},
    {Request::Disconnect, Reaction::AnswerWithinRequest, "", State::None, DtmState::CommunicationSet},
    {Request::Disconnect, Reaction::AnswerTwice, "", State::None, DtmState::CommunicationSet},
    {Request::Disconnect, Reaction::Refuse, "567: ", State::Connected, DtmState::Online},
    {Request::Disconnect, Reaction::Fail, "549: -2147467259", State::Connected, DtmState::Online},
    {Request::Disconnect, Reaction::AbortConnection, "568: 3", State::Lost, DtmState::CommunicationSet},
    {Request::Disconnect, Reaction::AnswerGarbage, "526: ", State::Connected, DtmState::Online},
    {Request::Disconnect, Reaction::ReportError, "563: ", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::Answer, "", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::AnswerWithinRequest, "", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::AnswerTwice, "", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::Refuse, "567: ", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::Fail, "549: -2147467259", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::AbortConnection, "568: 3", State::Lost, DtmState::CommunicationSet},
    {Request::Transaction, Reaction::AnswerGarbage, "526: ", State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::AnswerWrongly, "555: Mismatch of request and response command number.",
     State::Connected, DtmState::Online},
    {Request::Transaction, Reaction::ReportError, "563: ", State::Connected, DtmState::Online},
};

} // namespace

TEST_F(HartAccessThreadTests, SurvivesWhateverTheChannelDoes)
{
    // All rows share one instance, so each has to leave it without a connection for the next.
    for (const ReactionCase& c : reactionCases) {
        SCOPED_TRACE(testing::Message() << "request " << static_cast<int>(c.request) << ", reaction "
                                        << static_cast<int>(c.reaction));
        if (c.request != Request::Connect)
            Access().Connect();
        // Set only after the connect above, which would otherwise use up the reaction meant for
        // the request under test.
        SetReactions({c.reaction});
        const std::string error = ErrorOf([&] {
            switch (c.request) {
            case Request::Connect:
                return Access().Connect();
            case Request::Disconnect:
                return Access().Disconnect();
            case Request::Transaction:
                Access().DataExchange(3, {});
            }
        });
        // An empty prefix matches any text, so this line alone would let an unexpected error pass
        // in the rows that expect success. The next line closes that gap.
        EXPECT_EQ(error.substr(0, c.error.size()), c.error);
        EXPECT_EQ(error.empty(), c.error.empty()) << error;
        EXPECT_EQ(instance->provider.GetConnection().state, c.connection);
        // The reference exists exactly as long as the connection does; a stale one must not
        // survive an abort or a failed connect.
        EXPECT_EQ(instance->provider.GetConnection().reference.IsEmpty(), c.connection != State::Connected);
        EXPECT_EQ(instance->GetState(), c.state);

        // A disconnect that has failed leaves open what the channel thinks; whoever closes aborts then.
        if (c.request == Request::Disconnect && !error.empty())
            Access().Abort();
        // Rows that ended Lost or None need a new connection. The others go on with the one they
        // kept, which shows that it still works.
        if (!Access().IsConnected())
            Access().Connect();
        // The echoed bytes prove that this answer belongs to this request, and isn't a left-over
        // such as the second answer of AnswerTwice.
        EXPECT_EQ(Access().DataExchange(3, FromHex(u"0A1B")).data, FromHex(u"0A1B"));
        Access().Disconnect();
    }
}

TEST_F(HartAccessThreadTests, EndsAConnectThatIsAbortedAfterAFailedOne)
{
    for (const Reaction first : {Reaction::AnswerGarbage, Reaction::ReportError}) {
        // The first connect leaves the connection Lost. The abort of the second must still be
        // noticed in that state, or the second connect would go on waiting.
        SetReactions({first, Reaction::AbortConnection});
        EXPECT_NE(ErrorOf([&] { Access().Connect(); }), "");
        EXPECT_EQ(ErrorOf([&] { Access().Connect(); }), "568: 3");
    }
}

TEST_F(HartAccessThreadTests, EndsARequestThatIsNeverAnswered)
{
    // The ways to end a wait from outside. They run on the test's thread while another one is
    // blocked in the request.
    const std::function<void()> ends[] = {
        [&] { Access().Abort(); },
        [&] {
            // Without a channel the abort has nobody to tell, and still has to wake the waiting
            // thread. The channel is put back afterwards, since the later rounds need it.
            frame.Run([&] { instance->base->GetFrameInterfaces().SetFdtCommunication(nullptr); });
            Access().Abort();
            frame.Run([&] { instance->base->GetFrameInterfaces().SetFdtCommunication(instance->channel.Get()); });
        },
        [&] { instance->provider.ResetConnection(); },
        [&] { instance->provider.Terminate(); },
    };
    for (const Request request : {Request::Connect, Request::Transaction}) {
        for (const auto& end : ends) {
            if (request == Request::Transaction)
                Access().Connect();
            // Drops the note of the connect above; AwaitRequest would otherwise take it for the
            // request and end the wait too early.
            TakeCalls();
            SetReactions({Reaction::HoldAnswer});
            auto error = std::async(std::launch::async, [&] {
                const ApartmentScope worker;
                // Ownership has to be free at once, as the round before gave it back at its end.
                EXPECT_TRUE(Access().ObtainOwnership(0ms));
                const auto failure = ErrorOf([&] {
                    if (request == Request::Connect)
                        Access().Connect();
                    else
                        Access().DataExchange(3, {});
                });
                Access().ReleaseOwnership();
                return failure;
            });
            AwaitRequest();
            // The worker keeps the ownership while it waits. Whoever ends the request therefore
            // has to manage without it.
            EXPECT_FALSE(Access().ObtainOwnership(0ms));
            end();
            // Compares the code alone. Getting the result also waits until the worker has released
            // its ownership, which the test's thread takes below.
            EXPECT_EQ(error.get().substr(0, 4), "568:");

            // The answer comes at last, and disturbs nobody.
            frame.Run([&] {
                // One of the ends has terminated the provider. It has to take requests again
                // before the held answer arrives, so that the answer is turned away for being late
                // and not because the provider is closed.
                instance->provider.Initialize();
                instance->channel->SendHeldAnswers();
            });
            EXPECT_TRUE(Access().ObtainOwnership(0ms));
            // After ResetConnection a transaction leaves the connection Connected, and a connect
            // on top of that would fail. The abort brings all the ends to the same starting point.
            Access().Abort();
            Access().Connect();
            EXPECT_EQ(Access().DataExchange(3, FromHex(u"01")).data, FromHex(u"01"));
            Access().Disconnect();
            Access().ReleaseOwnership();
        }
    }
}

/// What becomes of the connection when nobody has answered.
TEST_F(HartAccessThreadTests, SettlesTheConnectionWhenARequestIsGivenUp)
{
    // A wait of no time comes back before the held answer can, and thereby gives the request up.
    const auto giveUp = [](HartInstance& channelUser) {
        RequestItem item;
        EXPECT_EQ(channelUser.provider.WaitForResponse(u"id", item, 0ms), WaitResult::TimedOut);
    };
    // An ended request counts as Received, not as TimedOut: its item is put down without an
    // answer, so that the waiting thread wakes at once. Callers have to look at isAnswered before
    // they use the item.
    const auto expectFailed = [](HartInstance& channelUser) {
        RequestItem item;
        EXPECT_EQ(channelUser.provider.WaitForResponse(u"id", item, 0ms), WaitResult::Received);
        EXPECT_FALSE(item.isAnswered);
    };
    const auto abort = [&](HartInstance& channelUser) {
        channelUser.access.Abort();
        expectFailed(channelUser);
    };
    const auto reset = [&](HartInstance& channelUser) {
        channelUser.provider.ResetConnection();
        expectFailed(channelUser);
    };
    const auto terminate = [&](HartInstance& channelUser) {
        channelUser.provider.Terminate();
        expectFailed(channelUser);
        channelUser.provider.Initialize();
    };
    // Giving up puts the connection back to where it was before the request: None for a connect,
    // Connected for the others. Abort and Terminate lead to None whatever was pending, and
    // ResetConnection fails the transaction but keeps its connection. Lost doesn't occur here,
    // unlike after a connect that the channel fails.
    const struct
    {
        Request request;
        std::function<void(HartInstance&)> end;
        State connection;
        DtmState state;
    } cases[] = {
        {Request::Connect, giveUp, State::None, DtmState::CommunicationSet},
        {Request::Connect, abort, State::None, DtmState::CommunicationSet},
        {Request::Connect, terminate, State::None, DtmState::CommunicationSet},
        {Request::Disconnect, giveUp, State::Connected, DtmState::Online},
        {Request::Disconnect, abort, State::None, DtmState::CommunicationSet},
        {Request::Disconnect, terminate, State::None, DtmState::CommunicationSet},
        {Request::Transaction, giveUp, State::Connected, DtmState::Online},
        {Request::Transaction, reset, State::Connected, DtmState::Online},
        {Request::Transaction, abort, State::None, DtmState::CommunicationSet},
        {Request::Transaction, terminate, State::None, DtmState::CommunicationSet},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        // Each case has an instance of its own, so that no state is carried over. One thread can
        // both make the request and end it, because the provider's requests return without
        // waiting.
        frame.Run([&] {
            HartInstance user;
            if (c.request != Request::Connect)
                user.access.Connect();
            user.channel->SetReactions({Reaction::HoldAnswer});
            // Read before the request, because the documents of a disconnect and a transaction
            // have to name the connection they are for.
            const auto reference = user.provider.GetConnection().reference;
            // The provider is called directly, as the access would wait for the answer and never
            // get to the end under test.
            if (c.request == Request::Connect)
                user.provider.ConnectRequest(u"id", Fdt::HartProtocol,
                                             CHartXMLBuilder::BuildConnectRequest(u"FV", 0, {}));
            else if (c.request == Request::Disconnect)
                user.provider.DisconnectRequest(u"id", CHartXMLBuilder::BuildDisconnectRequest(reference));
            else
                user.provider.TransactionRequest(u"id", CHartXMLBuilder::BuildDataExchangeRequest(3, reference, {}));
            c.end(user);
            EXPECT_EQ(user.provider.GetConnection().state, c.connection);
            EXPECT_EQ(user.GetState(), c.state);
            user.provider.Terminate();
        });
    }
}

TEST_F(HartAccessThreadTests, GivesEachThreadItsOwnAnswers)
{
    // The threads share this one connection and take turns by ownership. Each sends its own number
    // and its counter, so all 4 * 250 exchanges differ and an answer that reaches the wrong thread
    // shows up in the comparison.
    Access().Connect();
    const auto exchange = [&](int thread) {
        const ApartmentScope worker;
        // The counter ends at 249, so it fits the byte that carries it as command number and as
        // data.
        for (int i = 0; i < 250; ++i) {
            ASSERT_TRUE(Access().ObtainOwnership(Forever));
            const std::vector data = {static_cast<std::uint8_t>(thread), static_cast<std::uint8_t>(i)};
            // The channel refuses a second command at the same time.
            EXPECT_EQ(Access().DataExchange(static_cast<std::uint8_t>(i), data).data, data);
            Access().ReleaseOwnership();
        }
    };
    // Futures from std::async wait in their destructors. The test therefore doesn't end, and the
    // fixture isn't taken down, before all threads are through.
    std::vector<std::future<void>> threads;
    for (int thread = 0; thread < 4; ++thread)
        threads.push_back(std::async(std::launch::async, exchange, thread));
}

TEST_F(HartAccessThreadTests, NamesTheInstanceToTheChannelWhenAllKnowOfIt)
{
    struct Case
    {
        SchemaVersion requested;
        std::u16string_view parent;
        std::string call;
        SchemaVersion agreed;
    };
    const Case cases[] = {
        {{}, u"major='1' minor='2' release='1'", "ConnectRequest(FV-1, 5)", {}},
        {{1, 2, 0, 9}, u"major='1' minor='2' release='1'", "ConnectRequest(FV-1, 5)", {1, 2, 0, 9}},
        {{2, 0, 0, 0}, u"major='1' minor='3'", "ConnectRequest(FV-1, FRAME/FV-1, 5)", {1, 2, 1, 0}},
        {{2, 0, 0, 0}, u"major='1' minor='2'", "ConnectRequest(FV-1, FRAME/FV-1, 5)", {1, 2, 0, 0}},
        {{2, 0, 0, 0}, u"", "ConnectRequest(FV-1, FRAME/FV-1, 5)", {}},
    };
    const FrameSchemas schemas("1.2.1");
    for (const Case& c : cases) {
        SetParentVersion(c.parent);
        Access().SetConnectParameters({u"FV-1", 5, u"FRAME/FV-1", c.requested});
        Access().Connect();
        EXPECT_THAT(TakeCalls(), ElementsAre(c.call));
        EXPECT_EQ(Access().GetConnectParameters().schemaVersion, c.agreed) << c.call;
        Access().Disconnect();
        // Drops the note of the disconnect, so that the next row finds its connect alone.
        TakeCalls();
    }
}

TEST_F(HartAccessThreadTests, FailsAConnectWithAnUnreadableVersion)
{
    // The first has no major number, the second one that isn't a number, and the third breaks the
    // whole document. Each has to fail the connect as an abort does, instead of leaving it to
    // wait.
    for (const auto unreadable : {u"minor='2'", u"major='one' minor='2'", u"<"}) {
        SetParentVersion(unreadable);
        EXPECT_EQ(ErrorOf([&] { Access().Connect(); }), "568: 3");
        EXPECT_EQ(instance->provider.GetConnection().state, State::Lost);
        EXPECT_EQ(instance->GetState(), DtmState::CommunicationSet);
    }
    // A readable version is enough to connect again from Lost.
    SetParentVersion(u"major='1' minor='2'");
    Access().Connect();
    EXPECT_TRUE(Access().IsConnected());
}

TEST_F(HartAccessThreadTests, FailsAConnectThatTheInstanceCantFollow)
{
    SetReactions({Reaction::HoldAnswer});
    auto error = std::async(std::launch::async, [&] {
        const ApartmentScope worker;
        return ErrorOf([&] { Access().Connect(); });
    });
    AwaitRequest();
    frame.Run([&] {
        // Moves the instance away beneath the pending connect. The answer that follows is a good
        // one, but the instance can't go online from here, so the connect has to fail and not
        // report a connection that the instance doesn't have.
        instance->SetState(DtmState::CommunicationSet);
        instance->channel->SendHeldAnswers();
    });
    EXPECT_EQ(error.get(), "568: 3");
    EXPECT_EQ(instance->provider.GetConnection().state, State::Lost);
    // Throws, and so fails the test, if the failed connect has left something behind.
    Access().Connect();
}

TEST_F(HartAccessThreadTests, RefusesWhatDoesNotFitTheConnection)
{
    // Without a connection these are refused with 546, whether they come through the access or
    // straight from the provider.
    EXPECT_EQ(ErrorOf([&] { Access().DataExchange(0, {}); }), "546: ");
    EXPECT_EQ(ErrorOf([&] { Access().Disconnect(); }), "546: ");
    EXPECT_EQ(ErrorOf([&] { instance->provider.SequenceBegin(u""); }), "546: ");
    Access().Connect();
    EXPECT_EQ(ErrorOf([&] { Access().Connect(); }), "2402: ");
    // The same call gives 546 without a connection and 567 with one, the code that the table above
    // has for a refusal by the channel. The connection has to survive this and the second connect.
    EXPECT_EQ(ErrorOf([&] { instance->provider.SequenceBegin(u""); }), "567: ");
    EXPECT_TRUE(Access().IsConnected());
    TakeCalls();

    // Terminating with an open connection tells the channel so, exactly once. After that the
    // provider turns requests away with 528, while an abort does nothing and doesn't throw.
    instance->provider.Terminate();
    EXPECT_THAT(TakeCalls(), ElementsAre("Abort()"));
    EXPECT_FALSE(Access().IsConnected());
    EXPECT_EQ(ErrorOf([&] { Access().Connect(); }), "528: ");
    EXPECT_EQ(ErrorOf([&] { instance->provider.GetSupportedProtocols(); }), "528: ");
    Access().Abort();
    EXPECT_THAT(TakeCalls(), testing::IsEmpty());
}

TEST_F(HartAccessThreadTests, DropsTheLateAnswerOfARequestThatWasGivenUp)
{
    Access().Connect();
    SetReactions({Reaction::HoldAnswer});
    // Written by hand, since the provider takes any document that names the connection; the same
    // text serves for both requests below.
    const Text request = u"<FDT><A communicationReference='" + instance->provider.GetConnection().reference.ToString() +
                         u"' commandNumber='1'/></FDT>";
    instance->provider.TransactionRequest(u"id", request);
    RequestItem item;
    // The timeout gives up the id. The answer sent next finds nobody waiting for it and isn't
    // kept, so the second wait times out as well.
    EXPECT_EQ(instance->provider.WaitForResponse(u"id", item, 0ms), WaitResult::TimedOut);
    frame.Run([&] { instance->channel->SendHeldAnswers(); });
    EXPECT_EQ(instance->provider.WaitForResponse(u"id", item, 0ms), WaitResult::TimedOut);

    // More than one answer may come to a request that asks for many.
    SetReactions({Reaction::AnswerTwice});
    // With Many the id stays open after the first answer, so both answers of AnswerTwice can be
    // fetched. For an ordinary request the second one is dropped.
    instance->provider.TransactionRequest(u"many", request, CCommunicationProviderEx::Answers::Many);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(instance->provider.WaitForResponse(u"many", item), WaitResult::Received);
        EXPECT_TRUE(item.isAnswered);
    }
}

TEST(HartAccessWithoutEventsThreadTests, SendsNoConnect)
{
    const ApartmentScope frame;
    HartInstance instance(HartInstance::Events::Missing);
    EXPECT_EQ(ErrorOf([&] { instance.access.Connect(); }), "542: ");
    // The connect fails before the channel hears of it, so there is nothing to undo there and the
    // instance keeps its state.
    EXPECT_THAT(instance.channel->TakeCalls(), testing::IsEmpty());
    EXPECT_EQ(instance.GetState(), DtmState::CommunicationSet);
}
