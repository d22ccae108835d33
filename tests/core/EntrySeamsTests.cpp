/*
 * Tests what reaches a simulated positioner, and what the user is told, when something happens
 * between typing a value and writing it. The fixture connects an instance, opens the online user
 * interface on it and controls time through a clock that can skip. A test types with SetValue,
 * then writes with Apply or queues an order with BeginApply. It disturbs this through the channel,
 * which can be unplugged or hold and lose answers, or through line.After, which runs an action at
 * a given command. The outcome is read from the device's memory and from the calls that the frame
 * has recorded. The rows of a table share one fixture, so they set up the device again before they
 * type.
 */
#include "frame/MethodPage.h"
#include "frame/UserInterface.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <functional>
#include <gmock/gmock.h>
#include <optional>

using namespace testing;
using namespace ParameterIds;

namespace {

/// Whatever happens between an entry and the last written value, the valve gets what the user had chosen when he
/// applied it, or he is told what it doesn't have.
class EntrySeamsTests : public Test
{
protected:
    // These two are values of vSpUnit. The entries are typed while the device has percent, and
    // SwitchUnit changes it to milliamperes.
    static constexpr std::uint8_t percent = 57;
    static constexpr std::uint8_t milliamperes = 39;

    EntrySeamsTests()
    {
        // The memory is filled before the connection, so that the first values the window reads
        // are known: a setpoint of 50 that isn't fixed, in a device without write protection.
        m_device.SetNumber(vSp, 50);
        m_device.SetNumber(vSpSimulated, 0);
        m_device.SetNumber(write_protect, 0);
        EXPECT_TRUE(m_positioner.Connect());
        // The window is built on an instance that is connected already, which is why the member is
        // optional. The page can be looked up once the device has been checked.
        m_window.emplace(m_positioner.instance, UserInterface::OnlineFunction);
        EXPECT_TRUE(m_window->CheckDevice());
        m_page = m_window->FindPages(u"Commissioning").at(0).viewId;
        Read();
    }

    void Read() { EXPECT_TRUE(m_window->ReadValues(m_page)); }
    void WatchLiveValues()
    {
        // The live setpoint passes both entries that the cases use, 50 and 33, and ends at 80. A
        // later 33 or 50 in the device therefore comes from the user's entry and not from the last
        // live value.
        for (const double setpoint : {20, 50, 33, 80}) {
            m_device.SetNumber(vSp, setpoint);
            m_clock.Skip(std::chrono::seconds(5));
            Read();
        }
    }
    void LoseLine()
    {
        m_positioner.channel->SetPluggedIn(false);
        // Unplugging alone tells the instance nothing. The failed upload is how it learns that the
        // line is gone.
        EXPECT_FALSE(m_positioner.instance.Upload());
        m_clock.Skip(std::chrono::seconds(20));
    }
    void FindLineAgain()
    {
        m_positioner.channel->SetPluggedIn(true);
        EXPECT_TRUE(m_window->CheckDevice());
    }
    /// The worker waits for an answer until the channel sends what it holds.
    void KeepWorkerBusy()
    {
        // Leaves the worker inside a read whose answer is held, so that an order queued afterwards
        // has to wait until the test calls SendHeldAnswers.
        m_clock.Skip(std::chrono::seconds(15));
        // Empties the record first, so that the next call found in it belongs to the read
        // requested below. The reaction must also be set before that request, or the read would be
        // answered at once.
        m_positioner.channel->TakeCalls();
        m_positioner.channel->SetReactions({HartChannel::Reaction::HoldAnswer});
        VariantBool isAccepted = VARIANT_FALSE;
        m_positioner.instance.Get<IParameterAccess>()->RequestParameterRead(DataSetCode::Online, u"TEST", vTemp,
                                                                            VARIANT_FALSE, &isAccepted);
        EXPECT_TRUE(ServeUntil([this] { return !m_positioner.channel->TakeCalls().empty(); }));
    }
    bool IsWorking() const
    {
        Variant value;
        m_positioner.instance.Get<IDTMBaseServices>()->GetProperty(Ui::Property::IsWorking, &value);
        return value == Variant(true);
    }
    void ExpectText(std::int32_t id, std::string_view text)
    {
        // The expected text goes through a device memory of its own, so both sides are compared in
        // the form in which the device stores them.
        DeviceMemory expected;
        expected.SetText(id, text);
        EXPECT_THAT(m_device.GetBytes(id), ElementsAreArray(expected.GetBytes(id)));
    }
    /// Shows the page with the descriptor, which the user then looks at for a while.
    void ShowFormerDescriptor(std::string_view text)
    {
        m_device.SetText(descriptor, text);
        m_clock.Skip(std::chrono::seconds(15));
        EXPECT_TRUE(m_window->ReadValues(m_window->FindPages(u"Device").at(0).viewId));
        m_clock.Skip(std::chrono::seconds(15));
    }
    // BeginApply returns before its order is done, so a test has to wait here before it looks at
    // the device. The wait serves this thread meanwhile and asks the instance's IsWorking
    // property.
    bool AwaitWorker() const
    {
        return ServeUntil([this] { return !IsWorking(); });
    }
    void SwitchUnit()
    {
        m_device.SetNumber(vSpUnit, milliamperes);
        // 12 mA is the middle of 4 to 20 mA, as 4 + 0.5 * 16 = 12. The valve stays where it was at
        // 50 percent, and just the number and its unit change.
        m_device.SetNumber(vSp, 12);
    }

    // The order of these members matters. The clock is there before the instance and goes after
    // it, m_device refers into m_positioner, and the window is destroyed before the instance it
    // works on.
    SkippingClock m_clock;
    PositionerInstance m_positioner;
    DeviceMemory& m_device = m_positioner.device.GetMemory();
    std::optional<UserInterface> m_window;
    std::int32_t m_page = 0;
};

} // namespace

TEST_F(EntrySeamsTests, ValveIsFixedWhereTheUserHasChosenOrNotAtAll)
{
    struct Case
    {
        const char* name;
        /// 50 is where the setpoint already stands.
        const char16_t* entry;
        // Runs after both entries were typed and before they are applied.
        std::function<void()> happens;
        // Stands for the result of Apply and for both values in the device: the setpoint and its
        // simulation arrive together or not at all.
        bool isWritten;
    };
    const Case cases[] = {
        {"nothing", u"33", [] {}, true},
        {"live values", u"33", [&] { WatchLiveValues(); }, true},
        {"live values after the same number", u"50", [&] { WatchLiveValues(); }, true},
        {"a lost line", u"33", [&] { LoseLine(), FindLineAgain(); }, true},
        {"another unit", u"26.4", [&] { SwitchUnit(), Read(); }, false},
        {"another unit that nobody has read yet", u"26.4",
         [&] { m_clock.Skip(std::chrono::seconds(15)), SwitchUnit(); }, false},
        {"another unit while the line is gone", u"26.4", [&] { LoseLine(), SwitchUnit(), FindLineAgain(); }, false},
    };
    for (const auto& [name, entry, happens, isWritten] : cases) {
        SCOPED_TRACE(name);
        // The rows before may have left the device fixed, at another setpoint or in milliamperes,
        // so each row starts again at 50 percent and not simulated, and the window reads that.
        m_device.SetNumber(vSpUnit, percent);
        m_device.SetNumber(vSp, 50);
        m_device.SetNumber(vSpSimulated, 0);
        m_clock.Skip(std::chrono::seconds(15));
        Read();
        EXPECT_EQ(m_window->SetValue(vSpSimulated, u"1"), u"");
        EXPECT_EQ(m_window->SetValue(vSp, entry), u"");
        happens();
        EXPECT_EQ(m_window->Apply(), isWritten);
        EXPECT_EQ(m_device.GetNumber(vSpSimulated), isWritten);
        // After "another unit", for example, 26.4 was typed as percent, but the device holds 12 in
        // milliamperes. Apply must fail, the simulation must stay 0 and the setpoint must not
        // become 26.4.
        EXPECT_EQ(m_device.GetNumber(vSp) == ParseNumber<double>(entry).value, isWritten);
    }
}

TEST_F(EntrySeamsTests, LostChangeNeverReachesTheDeviceLater)
{
    // Taken before any entry. The device must still have this value after both rounds.
    const double limit = m_device.GetNumber(vDevDiagParm11);
    for (const bool isInstanceTold : {false, true}) {
        m_window->SetValue(vDevDiagParm11, u"5000");
        m_window->SetValue(descriptor, u"LOST");
        // In one round a failed upload has already shown the instance that the line is gone. In
        // the other, Apply is the first to find out.
        if (isInstanceTold)
            LoseLine();
        m_positioner.channel->SetPluggedIn(false);
        m_positioner.frame->TakeCalls();
        EXPECT_FALSE(m_window->Apply());
        const std::vector<std::string> calls = m_positioner.frame->TakeCalls();
        // One dialog names both lost entries together with the reason. The check below makes sure
        // that the loss isn't reported as an error message too.
        EXPECT_THAT(calls, Contains(AllOf(StartsWith("UserDialog"), HasSubstr("Cycle count: limit"),
                                          HasSubstr("Descriptor"), HasSubstr("no connection"))));
        EXPECT_THAT(calls, Not(Contains(StartsWith("OnErrorMessage"))));

        FindLineAgain();
        // A later order must carry nothing but its own entry. If the failed Apply had kept the
        // limit of 5000, this one would write it.
        m_window->SetValue(message, u"NEXT CHANGE");
        EXPECT_TRUE(m_window->Apply());
        EXPECT_EQ(m_device.GetNumber(vDevDiagParm11), limit);
    }
}

// One command writes the tag, the descriptor and the date.
TEST_F(EntrySeamsTests, ValveGetsWhatWasChosenWhenItWasApplied)
{
    // These are the commands that line.After waits for. An action tied to the first one runs when
    // Apply is already under way, but before the descriptor has been written.
    constexpr std::uint8_t readIdentity = 13;
    constexpr std::uint8_t writeIdentity = 18;
    using Reaction = HartChannel::Reaction;
    struct Case
    {
        const char* name;
        // Runs between the entry and Apply.
        std::function<void()> happensBefore;
        // Runs during Apply, as soon as the device has been asked for its identity.
        std::function<void()> happensDuring;
        const char* descriptor;
        const char* tag = "TAG";
        /// What the user reads, or nothing when all was written.
        const char* message = "";
        /// The next "Apply" writes this, or nothing.
        const char* later = "";
    };
    // The same memory now plays another valve: it has a new device id, and a descriptor that shows
    // whether the order for the former valve has reached it.
    const auto exchange = [&] {
        m_device.SetNumber(device_id, m_device.GetNumber(device_id) + 1);
        m_device.SetText(descriptor, "NEXT VALVE");
    };
    const auto loseNextAnswer = [&] { m_positioner.channel->SetReactions({Reaction::AbortConnection}); };
    const Case cases[] = {
        {"nothing", [] {}, [] {}, "CHOSEN"},
        {"the next valve identifies itself, and then an upload fails",
         [&] {
             LoseLine();
             exchange();
             m_positioner.channel->SetPluggedIn(true);
             // Reactions are used up one by one. Two answers let the new valve identify itself,
             // and the third exchange breaks the connection, so the upload fails after the device
             // has become known.
             m_positioner.channel->SetReactions({Reaction::Answer, Reaction::Answer, Reaction::AbortConnection});
             EXPECT_FALSE(m_positioner.instance.Upload());
             m_positioner.channel->SetPluggedIn(true);
         },
         [] {}, "NEXT VALVE", "TAG", "Another device answers"},
        {"the valve is exchanged together with the lost answer", [] {},
         [&] { loseNextAnswer(), m_positioner.line.After(writeIdentity, exchange); }, "NEXT VALVE", "TAG",
         "did not confirm these changes"},
        {"the channel has given up the connection, as nobody used it",
         [&] { m_clock.Skip(std::chrono::seconds(15)), loseNextAnswer(); }, [] {}, "CHOSEN"},
        {"the user types on", [] {}, [&] { m_window->SetValue(descriptor, u"LATER"); }, "CHOSEN", "TAG", "", "LATER"},
        {"the user types the former value again", [] {}, [&] { m_window->SetValue(descriptor, u"OLD"); }, "CHOSEN",
         "TAG", "", "OLD"},
        {"another master has just changed the tag", [&] { m_device.SetText(tag, "OTHER"); }, [] {}, "CHOSEN", "OTHER"},
        {"the answer is lost", [] {}, loseNextAnswer, "CHOSEN"},
        {"the line is lost together with the answer", [] {},
         [&] {
             // The write reaches the device, so CHOSEN is in its memory, but with the line gone
             // nothing can confirm it. When just the answer is lost, in the row before, Apply
             // still succeeds and no dialog appears.
             loseNextAnswer(),
                 m_positioner.line.After(writeIdentity, [&] { m_positioner.channel->SetPluggedIn(false); });
         },
         "CHOSEN", "TAG", "did not confirm these changes"},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        // The row before may have ended with the line unplugged.
        m_positioner.channel->SetPluggedIn(true);
        m_device.SetText(tag, "TAG");
        m_device.SetText(descriptor, "OLD");
        m_clock.Skip(std::chrono::seconds(15));
        m_window->CheckDevice();
        // The page must show OLD before CHOSEN is typed, because some rows later return to this
        // former value.
        EXPECT_TRUE(m_window->ReadValues(m_window->FindPages(u"Device").at(0).viewId));

        m_window->SetValue(descriptor, u"CHOSEN");
        row.happensBefore();
        // Drops the calls made during the preparation, so that the dialogs counted below come from
        // Apply.
        m_positioner.frame->TakeCalls();
        m_positioner.line.After(readIdentity, row.happensDuring);
        // A row without a message expects success and no dialog. A row with one expects Apply to
        // fail with exactly one dialog that contains the message.
        const bool isWritten = row.message[0] == '\0';
        EXPECT_EQ(m_window->Apply(), isWritten);
        const std::vector<std::string> calls = m_positioner.frame->TakeCalls();
        EXPECT_EQ(std::ranges::count_if(calls, [](const auto& call) { return call.starts_with("UserDialog"); }),
                  isWritten ? 0 : 1);
        EXPECT_TRUE(isWritten || Matches(Contains(HasSubstr(row.message)))(calls)) << PrintToString(calls);
        ExpectText(descriptor, row.descriptor);
        ExpectText(tag, row.tag);

        m_positioner.channel->SetPluggedIn(true);
        m_window->CheckDevice();
        // Shows what the window still regards as unwritten. When the user typed LATER during the
        // first Apply, that order still writes CHOSEN, and this one writes LATER. Where nothing is
        // left, the descriptor stays as it was.
        EXPECT_TRUE(m_window->Apply());
        ExpectText(descriptor, row.later[0] == '\0' ? row.descriptor : row.later);
    }
}

TEST_F(EntrySeamsTests, UserMayChangeHisMindWhileAnOrderWaits)
{
    // Just queues the order, so the user can act before the worker gets to it.
    const auto apply = [this] { m_window->BeginApply(); };
    const auto enter = [this](const char16_t* text) { m_window->SetValue(descriptor, text); };
    struct Case
    {
        const char* name;
        // What the user does while his order for CHOSEN waits behind the held answer.
        std::function<void()> click;
        // The descriptor once the waiting orders are done.
        const char* written;
        // The descriptor after one more "Apply", which sends whatever is still entered then.
        const char* writtenNext;
    };
    // Cancel takes back the waiting order too, so OLD stays in the device. Discard drops just what
    // was typed since, so the order for CHOSEN goes on. Typing OLD without applying it doesn't
    // stop the order either: CHOSEN is written first, and the next "Apply" brings OLD back.
    const Case cases[] = {
        {"no", [] {}, "CHOSEN", "CHOSEN"},
        {"Cancel", [&] { m_window->Cancel(); }, "OLD", "OLD"},
        {"Cancel, and the same again", [&] { m_window->Cancel(), enter(u"CHOSEN"); }, "OLD", "CHOSEN"},
        {"another value", [&] { enter(u"SECOND"), apply(); }, "SECOND", "SECOND"},
        {"another value, which he drops", [&] { enter(u"SECOND"), m_window->Discard(); }, "CHOSEN", "CHOSEN"},
        {"the former value", [&] { enter(u"OLD"); }, "CHOSEN", "OLD"},
        {"another value, then the former one", [&] { enter(u"SECOND"), enter(u"OLD"); }, "CHOSEN", "OLD"},
        {"the former value, after he has dropped another one",
         [&] { enter(u"SECOND"), m_window->Discard(), enter(u"OLD"); }, "CHOSEN", "OLD"},
    };
    for (const auto& [name, click, written, writtenNext] : cases) {
        SCOPED_TRACE(name);
        ShowFormerDescriptor("OLD");
        enter(u"CHOSEN");
        // Must come before apply. With an idle worker the order could be finished before the
        // click.
        KeepWorkerBusy();
        apply();
        click();
        m_positioner.channel->SendHeldAnswers();
        EXPECT_TRUE(AwaitWorker());
        ExpectText(descriptor, written);
        apply();
        EXPECT_TRUE(AwaitWorker());
        ExpectText(descriptor, writtenNext);
    }
}

// Half an order would leave the valve with settings that don't fit together, so it is finished. Then the user must know
// it, and can have the former value back.
TEST_F(EntrySeamsTests, CancelDuringAWriteSaysWhatTheDeviceHas)
{
    constexpr std::uint8_t writeIdentity = 18;
    // The second member says whether the user must be told. After Cancel he expects the former
    // value, so a dialog has to say that the descriptor was written. With Discard he drops just
    // SECOND, which wasn't part of the order, so there is nothing to tell.
    const std::pair<std::function<void()>, bool> cases[] = {
        {[&] { m_window->Cancel(); }, true},
        {[&] { m_window->SetValue(descriptor, u"SECOND"), m_window->Discard(); }, false},
    };
    for (const auto& [giveUp, isTold] : cases) {
        ShowFormerDescriptor("OLD");
        m_window->SetValue(descriptor, u"CHOSEN");
        m_positioner.frame->TakeCalls();
        // The action runs at the write command itself, when the order can't be taken back any
        // more.
        m_positioner.line.After(writeIdentity, giveUp);
        EXPECT_TRUE(m_window->Apply());
        ExpectText(descriptor, "CHOSEN");
        EXPECT_THAT(m_positioner.frame->TakeCalls(),
                    Contains(AllOf(StartsWith("UserDialog"), HasSubstr("pressed Cancel"), HasSubstr("Descriptor")))
                        .Times(isTold ? 1 : 0));

        ShowFormerDescriptor("OLD");
        m_window->SetValue(descriptor, u"CHOSEN");
        // Now the user also types the former value and applies it while the first order is being
        // written. OLD must be written although the page showed OLD before the order, since the
        // device has CHOSEN by then.
        m_positioner.line.After(writeIdentity, [&] {
            giveUp();
            m_window->SetValue(descriptor, u"OLD");
            m_window->BeginApply();
        });
        m_window->BeginApply();
        // Waits for both orders, the one queued here and the one queued from within the write.
        EXPECT_TRUE(AwaitWorker());
        ExpectText(descriptor, "OLD");
    }
}

// The device never tells whether the setpoint is fixed, and a live setpoint can be anywhere.
TEST_F(EntrySeamsTests, LostAnswerLeavesOpenWhetherTheSetpointIsFixed)
{
    constexpr std::uint8_t writeSetpoint = 79;
    struct Case
    {
        const char* name;
        // Whether the setpoint is fixed before the order whose answer gets lost.
        bool wasFixed;
        const char16_t* simulation;
        // Null means that the user enters no setpoint and just changes the simulation.
        const char16_t* setpoint;
        // If false, the device ends up as though it had ignored the change of the simulation.
        bool hasObeyed = true;
    };
    const Case cases[] = {
        {"released", true, u"0", u"33"},
        {"not released, but the setpoint is the same", true, u"0", u"50", false},
        {"fixed", false, u"1", u"33"},
        {"fixed where it stands", false, u"1", nullptr},
    };
    for (const auto& [name, wasFixed, simulation, setpoint, hasObeyed] : cases) {
        SCOPED_TRACE(name);
        m_device.SetNumber(vSp, 50);
        m_clock.Skip(std::chrono::seconds(15));
        Read();
        // This first order is answered and brings the device into the state that the row starts
        // from.
        m_window->SetValue(vSpSimulated, wasFixed ? u"1" : u"0");
        EXPECT_TRUE(m_window->Apply());
        m_window->SetValue(vSpSimulated, simulation);
        if (setpoint)
            m_window->SetValue(vSp, setpoint);
        m_clock.Skip(std::chrono::seconds(15));
        m_positioner.frame->TakeCalls();
        m_positioner.line.After(writeSetpoint, [&] {
            // The device has already taken the command when this runs, so disobedience is played
            // by putting the former state back. In the second row that means 1 again although 0
            // was sent, while the setpoint is 50 either way and gives no hint.
            if (!hasObeyed)
                m_device.SetNumber(vSpSimulated, wasFixed);
            m_positioner.channel->LoseAnswer();
        });
        EXPECT_FALSE(m_window->Apply());
        // The dialog may say that the change wasn't confirmed, but not that it wasn't written, as
        // nobody knows that.
        EXPECT_THAT(m_positioner.frame->TakeCalls(),
                    AllOf(Contains(AllOf(HasSubstr("did not confirm"), HasSubstr("Setpoint: simulation"))),
                          Not(Contains(HasSubstr("were not written")))));
        EXPECT_TRUE(m_window->CheckDevice());
        bool isFixed = false;
        // The method shows several pages, and one that mentions the simulation is enough. It is
        // expected in the row "released" as well, since without the answer the release isn't
        // certain.
        m_window->RunMethod(u"fSpCalib4mA", [&](const MethodPage& page) {
            isFixed |= page.GetText().find(u"being simulated") != std::u16string::npos;
        });
        EXPECT_TRUE(isFixed) << "It may be.";
    }
}

TEST_F(EntrySeamsTests, WriteProtectionIsRemovedFirstAndSetLast)
{
    // The first round sets the protection, so the message has to be written before it. The second
    // removes it, so the message has to come after it. The protection is typed first in both
    // rounds, so the order of the entries can't be what decides.
    for (const char16_t* const protection : {u"1", u"0"}) {
        // The text differs between the rounds, so the second can't pass with what the first has
        // left in the device.
        const Text text = Format(u"CHANGE %s", protection);
        m_window->SetValue(write_protect, protection);
        m_window->SetValue(message, text);
        EXPECT_TRUE(m_window->Apply());
        DeviceMemory expected;
        expected.SetText(message, ToUtf8(text));
        EXPECT_THAT(m_device.GetBytes(message), ElementsAreArray(expected.GetBytes(message)));
    }
}

// The simulation alone would fix the valve where it happens to stand.
TEST_F(EntrySeamsTests, SetpointAndItsSimulationStayTogetherWhenOneIsAppliedAgain)
{
    struct Case
    {
        const char16_t* simulation;
        // The one parameter that the user changes and applies again while his first order still
        // waits.
        std::int32_t changed;
        const char16_t* value;
        /// The device has this unit when the worker gets to it.
        std::uint8_t unit;
        // The setpoint and the simulation in the device after each write of the setpoint, in
        // order. Empty means that no such command may be sent.
        std::vector<std::pair<double, double>> written;
    };
    // In the first row 33 is ordered with the simulation, then 60 replaces it, so one write with
    // 60 and 1 is left. In the second the simulation is switched on later and must bring along the
    // 33 from the first order. In the third the unit has changed, so 33 would mean something else
    // and nothing is written.
    const Case cases[] = {
        {u"1", vSp, u"60", percent, {{60, 1}}},
        {u"0", vSpSimulated, u"1", percent, {{33, 1}}},
        {u"0", vSpSimulated, u"1", milliamperes, {}},
    };
    for (const auto& [simulation, changed, value, unit, written] : cases) {
        SCOPED_TRACE(PrintToString(written));
        m_device.SetNumber(vSp, 50);
        m_device.SetNumber(vSpSimulated, 0);
        m_clock.Skip(std::chrono::seconds(15));
        Read();
        m_window->SetValue(vSpSimulated, simulation);
        m_window->SetValue(vSp, u"33");
        KeepWorkerBusy();
        m_window->BeginApply();
        m_window->SetValue(changed, value);
        m_window->BeginApply();
        // Changed behind the window's back while both orders wait, so the worker is the first to
        // meet the new unit.
        m_device.SetNumber(vSpUnit, unit);

        m_positioner.frame->TakeCalls();
        std::vector<std::pair<double, double>> positions;
        // Used as the condition of a hook. It notes the state at each write of the setpoint and
        // returns false, so the hook's own action doesn't run and the hook stays in place for
        // further commands.
        const auto watch = [&](std::int32_t command) {
            constexpr std::int32_t writeSetpoint = 79;
            if (command == writeSetpoint)
                positions.emplace_back(m_device.GetNumber(vSp), m_device.GetNumber(vSpSimulated));
            return false;
        };
        m_positioner.line.After(watch, [] {});
        m_positioner.channel->SendHeldAnswers();
        EXPECT_TRUE(AwaitWorker());
        // Replaces the hook, which refers to locals of this round, before they go out of scope.
        m_positioner.line.After(0, {});
        EXPECT_EQ(positions, written);
        EXPECT_THAT(m_positioner.frame->TakeCalls(), Contains(StartsWith("UserDialog")).Times(written.empty() ? 1 : 0));
    }
}

TEST_F(EntrySeamsTests, ProtectedDeviceTakesNeitherTheSetpointNorItsSimulation)
{
    m_device.SetNumber(write_protect, 1);
    m_window->SetValue(vSpSimulated, u"1");
    m_window->SetValue(vSp, u"33");
    m_window->SetValue(descriptor, u"NEW");
    m_positioner.frame->TakeCalls();
    EXPECT_FALSE(m_window->Apply());
    // The dialog is recorded as XML, where &#10; is a line break. One list names all three refused
    // entries, with the setpoint ahead of its simulation although they were typed the other way
    // round.
    EXPECT_THAT(m_positioner.frame->TakeCalls(),
                Contains(AllOf(HasSubstr("not written"), HasSubstr("Setpoint&#10;Setpoint: simulation&#10;Descriptor"),
                               HasSubstr("write-protected"))));
    m_device.SetNumber(write_protect, 0);
    // Nothing is left to write. The refused simulation must not reach the device as soon as the
    // protection is gone.
    EXPECT_TRUE(m_window->Apply());
    EXPECT_EQ(m_device.GetNumber(vSpSimulated), 0);
}

TEST_F(EntrySeamsTests, ClosedConnectionNamesOnlyWhatTheUserStillWants)
{
    m_window->SetValue(descriptor, u"FIRST");
    // All three orders below wait behind this read. The first is cancelled, and the third replaces
    // the message of the second.
    KeepWorkerBusy();
    m_window->BeginApply();
    m_window->Cancel();
    m_window->SetValue(message, u"SECOND");
    m_window->BeginApply();
    m_window->SetValue(message, u"THIRD");
    m_window->BeginApply();
    m_positioner.frame->TakeCalls();
    // The held answer is released no earlier than the moment when the frame is given an error
    // message, so the worker is still waiting when the disconnection begins.
    m_positioner.frame->reactions["OnErrorMessage"] = [this] { m_positioner.channel->SendHeldAnswers(); };
    EXPECT_TRUE(m_positioner.instance.Disconnect());
    std::vector<std::string> losses = m_positioner.frame->TakeCalls();
    // Keeps just the reports about unwritten values. Exactly one must remain: it names the message
    // once for both orders, and leaves out the cancelled descriptor.
    std::erase_if(losses, [](const std::string& call) { return call.find("not written") == call.npos; });
    EXPECT_THAT(losses, ElementsAre(AllOf(HasSubstr("Message"), Not(HasSubstr("Descriptor")))));
}
