/*
 * Checks which state changes the machine accepts and which observers it tells. Observers register
 * with the state tracker for one transition or for each way into a state, and SetState calls them
 * with the old and the new state. A forced change skips the check for legality but still tells the
 * observers. The last test covers a separate rule, which frame calls a state allows for a given
 * FDT version.
 */
#include "framework/DTMStateMachine.h"
#include "runtime/BaseException.h"

#include <functional>
#include <gmock/gmock.h>
#include <stdexcept>
#include <vector>

namespace {

using enum DtmState;
using testing::ElementsAre;

struct Observer : IStateObserver
{
    using Seen = std::pair<DtmState, DtmState>;

    // Records before it reacts, so a call is noted even if the reaction throws or changes the
    // state again.
    void OnStateChanged(DtmState from, DtmState to, const Text&) override
    {
        seen.emplace_back(from, to);
        if (react)
            react();
    }

    std::vector<Seen> seen;
    std::function<void()> react;
};

TEST(DTMStateMachineTests, RefusesATransitionThatIsNotLegal)
{
    CDTMStateMachine machine;
    Observer observer;
    machine.GetStateTracker().AddTriggerFromAnyState(Running, observer);

    // Caught by hand, because the code and the details of the error are checked too.
    try {
        machine.SetState(Running);
        FAIL() << "not refused";
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetCode(), ErrorCode::InvalidStateTransition);
        EXPECT_EQ(error.GetDetails(), u"Up -> Running");
    }
    EXPECT_EQ(machine.GetState(), Up);
    EXPECT_TRUE(observer.seen.empty());
}

TEST(DTMStateMachineTests, IsForcedIntoAnyState)
{
    CDTMStateMachine machine;
    Observer observer;
    machine.GetStateTracker().AddTrigger(Up, Online, observer);

    machine.SetState(Online, {}, StateChange::Forced);
    // Setting the state it already has is neither refused nor told, so the observer sees one
    // change.
    machine.SetState(Online);

    EXPECT_THAT(observer.seen, ElementsAre(Observer::Seen(Up, Online)));
}

TEST(DTMStateMachineTests, TellsObserversOfTheirTransitions)
{
    CDTMStateMachine machine;
    machine.SetState(Running, {}, StateChange::Forced);
    Observer failing;
    failing.react = [] { throw std::runtime_error("observer"); };
    Observer fromAnywhere;
    Observer fromCommunication;
    CStateTracker& tracker = machine.GetStateTracker();
    // Registered first, so that its exception comes before the others are called; they must be
    // told all the same.
    tracker.AddTriggerFromAnyState(Configured, failing);
    tracker.AddTriggerFromAnyState(Configured, fromAnywhere);
    const auto id = tracker.AddTrigger(CommunicationSet, Configured, fromCommunication);

    machine.SetState(Configured);
    machine.SetState(CommunicationSet);
    machine.SetState(Configured);
    tracker.RemoveTrigger(id);
    machine.SetState(CommunicationSet);
    machine.SetState(Configured);

    EXPECT_EQ(fromAnywhere.seen.size(), 3u);
    // Configured is entered three times: from Running, then twice from CommunicationSet. The first
    // doesn't match this trigger and the last comes after its removal, which leaves one.
    EXPECT_THAT(fromCommunication.seen, ElementsAre(Observer::Seen(CommunicationSet, Configured)));
}

TEST(DTMStateMachineTests, TellsTheRightTransitionWhenAnObserverMovesTheState)
{
    CDTMStateMachine machine;
    machine.SetState(Configured, {}, StateChange::Forced);
    Observer returning;
    // Moves the state back while the first change is still being told.
    returning.react = [&] { machine.SetState(Configured); };
    Observer late;
    machine.GetStateTracker().AddTriggerFromAnyState(CommunicationSet, returning);
    machine.GetStateTracker().AddTriggerFromAnyState(CommunicationSet, late);

    machine.SetState(CommunicationSet);

    EXPECT_EQ(machine.GetState(), Configured);
    // The late observer is called when the state may already be Configured again, yet it must get
    // the transition it registered for, once, and not one built from the current state.
    EXPECT_THAT(late.seen, ElementsAre(Observer::Seen(Configured, CommunicationSet)));
}

TEST(FrameCallsTests, DependOnTheVersionOfTheFrame)
{
    EXPECT_TRUE(IsConditionAllowed(FrameCall::Topology, Zombie, Fdt::Version::V1_2));
    EXPECT_FALSE(IsConditionAllowed(FrameCall::Topology, Zombie, Fdt::Version::V1_2_1));
    EXPECT_TRUE(IsConditionAllowed(FrameCall::OnPreparedToRelease, Zombie, Fdt::Version::V1_2_1));
}

} // namespace
