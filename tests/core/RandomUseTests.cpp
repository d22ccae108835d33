/*
 * Lets a random sequence of user steps run against a simulated valve, whose memory serves as the
 * truth. A step copies this memory, notes in the copy what should change, acts through the window
 * or the instance, and compares the bytes with CheckDevice. After the step, a random page is read
 * and CheckLine compares its lines with the memory. The choices come from one generator that is
 * seeded with the test parameter, so a failing sequence can be repeated.
 */
#include "frame/UserInterface.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/ParameterCommands.h"
#include "runtime/LanguageSupport.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <cmath>
#include <gmock/gmock.h>
#include <optional>
#include <random>
#include <set>

using namespace testing;
using namespace ParameterIds;

namespace {

/// A technician who does one thing after the other. After each step, his window must show what the valve has, and the
/// valve must have what he has chosen, and nothing else.
class RandomUseTests : public TestWithParam<unsigned>
{
protected:
    // The order counts: the pages are searched once the instance is connected, the valve gets
    // values for the settings found there, and the window opens last, on the valve as it now is.
    void SetUp() override
    {
        ASSERT_TRUE(m_positioner.Connect());
        FindSettings();
        for (const ParameterCommand& command : ListParameterCommands()) {
            if (command.direction == TransferDirection::Write)
                m_writeCommands.insert(command.identifier.commandNumber);
        }
        InstallValve();
        OpenWindow();
    }

    // Gives the simulated device another identity and other contents, as if a different valve were
    // fitted. The two vDevInfoParm values are not mere decoration: GetChoice needs them to tell
    // whether the choices of vDevCfgParm0D are swapped.
    void InstallValve()
    {
        m_device.SetNumber(device_id, Choose(1, 0xFFFFFF));
        m_device.SetNumber(vDevInfoParm00, Choose(50, 51));
        m_device.SetNumber(vDevInfoParm01, Choose(1, 2));
        for (const std::int32_t id : m_settings)
            m_device.SetValue(id, ChooseValue(id));
        for (const std::int32_t id : texts)
            m_device.SetText(id, ChooseText());
    }

    // Entries that were not applied must outlive the window. LetSomethingHappen opens a new one
    // while entries are waiting, and ChangeSettings still expects them to be written.
    void OpenWindow()
    {
        m_window.reset();
        m_window.emplace(m_positioner.instance, UserInterface::OnlineFunction);
        EXPECT_TRUE(m_window->CheckDevice());
    }

    // The steps

    void LookAtAPage()
    {
        const PageLink& page = m_pages[Choose(0, m_pages.size() - 1)];
        SCOPED_TRACE(ToUtf8(page.path));
        // The values must be read before GetPage, or the lines could show what the device had
        // earlier.
        EXPECT_TRUE(m_window->ReadValues(page.viewId));
        for (const PageLine& line : m_window->GetPage(page.viewId))
            CheckLine(line);
    }
    void ChangeSettings()
    {
        // Holds what the valve must have after Apply. Enter puts the entries into it, and the
        // events in between add what the device changes by itself or replace it altogether.
        DeviceMemory expected = m_device;
        std::set<std::int32_t> entered;
        for (int count = Choose(1, 3); count > 0; --count) {
            entered.insert(Enter(expected));
            LetSomethingHappen(expected, entered);
        }
        bool isExchanged = false;
        bool isTakenBack = false;
        // Taken after the entries and their events, so it includes what the device has changed
        // meanwhile. Taking back means entering these values again while the write is under way.
        const DeviceMemory former = m_device;
        LetSomethingHappenDuringWrite(expected, isExchanged, [&] {
            for (const std::int32_t id : entered)
                EXPECT_EQ(m_window->SetValue(id, Print(id, former.GetValue(id))), u"") << id;
            isTakenBack = true;
        });
        // The write may fail only if the valve was exchanged in the middle of it.
        EXPECT_TRUE(m_window->Apply() || isExchanged);
        // Replaces the event on the line. It refers to local variables of this function and must
        // not run in a later step, even if nothing was written and it is still waiting.
        m_positioner.line.After(0, {});
        // The expected memory is now that of the new valve, so none of the entries made for the
        // old one may arrive there.
        if (isExchanged) {
            m_positioner.channel->SetPluggedIn(true);
            OpenWindow();
        }
        CheckDevice(expected);
        // What was entered during the write must not be written without being applied.
        if (isTakenBack) {
            // If the device had 3 and the user entered 7, then 3 again during the write, the check
            // above expects 7, and the second Apply must bring back 3. Without such an entry,
            // Cancel drops whatever is left and the second Apply must change nothing.
            for (const std::int32_t id : entered)
                expected.SetValue(id, former.GetValue(id));
        } else {
            m_window->Cancel();
        }
        EXPECT_TRUE(m_window->Apply());
        CheckDevice(expected);
    }
    void LetSomethingHappenDuringWrite(DeviceMemory& expected, bool& isExchanged, const std::function<void()>& takeBack)
    {
        // The copy is thrown away, because an entry made during the write is not part of what the
        // running Apply should achieve.
        const auto enterAnything = [this] {
            DeviceMemory unapplied = m_device;
            Enter(unapplied);
        };
        // The chosen event runs later, within Apply, when this function has returned. Therefore
        // takeBack and enterAnything are captured by value where they are used. The last event
        // captures by reference, which works because expected and isExchanged refer to variables
        // of the caller.
        const std::function<void()> events[] = {
            [] {},
            [this] { m_window->Cancel(); },
            enterAnything,
            takeBack,
            [this, takeBack] { m_window->Cancel(), takeBack(); },
            [=, this] { enterAnything(), m_window->Discard(), takeBack(); },
            [&] {
                m_positioner.channel->SetPluggedIn(false);
                InstallValve();
                expected = m_device;
                isExchanged = true;
            },
        };
        // The event waits for a command that writes parameters, so reads that Apply makes
        // beforehand don't set it off.
        m_positioner.line.After([this](std::int32_t command) { return m_writeCommands.contains(command); },
                                events[Choose(0, std::size(events) - 1)]);
    }
    /// The user looks away, and what he has entered must wait for him.
    void LetSomethingHappen(DeviceMemory& expected, const std::set<std::int32_t>& entered)
    {
        // 0 does nothing, 1 loses the connection and opens a new window, 2 changes a setting in
        // the device, and 3 lets time pass and reads a page.
        const int event = Choose(0, 3);
        if (event == 1) {
            LoseConnection();
            OpenWindow();
        } else if (event == 2) {
            const std::int32_t id = ChooseSetting();
            const double value = ChooseValue(id);
            // An entry ends when the device has the same value.
            const double wanted = expected.GetValue(id);
            // Suppose the device has 3 and the user has entered 7. If the device changes to 5, the
            // entry stays and 7 is still expected. A change to 7 would end the entry, and a later
            // change would then be expected to survive, so such cases are left out.
            if (entered.contains(id) && (m_device.GetValue(id) == wanted || value == wanted))
                return;
            m_device.SetValue(id, value);
            // A setting without an entry keeps the value from the device, because Apply must not
            // write back the one that the window showed before.
            if (!entered.contains(id))
                expected.SetValue(id, value);
        }
        if (event != 0) {
            m_clock.Skip(std::chrono::seconds(11));
            EXPECT_TRUE(m_window->ReadValues(m_pages[Choose(0, m_pages.size() - 1)].viewId));
        }
    }
    // The entry goes into a copy that is never compared, since the device must refuse it. The
    // result of Apply is left open, and what counts is that the bytes are the same as before.
    // Write protection is not among the settings, so neither a random choice nor CheckDevice
    // touches it.
    void ChangeProtectedSettings()
    {
        const DeviceMemory expected = m_device;
        DeviceMemory refused = m_device;
        m_device.SetNumber(write_protect, 1);
        Enter(refused);
        m_window->Apply();
        m_device.SetNumber(write_protect, 0);
        CheckDevice(expected);
    }
    void LetAnotherMasterChangeSettings()
    {
        for (int count = Choose(1, 20); count > 0; --count) {
            const std::int32_t id = ChooseSetting();
            m_device.SetValue(id, ChooseValue(id));
        }
        m_device.SetText(descriptor, ChooseText());
        // A read that is under way must end first, or its old values would count as new ones. Nothing is written.
        EXPECT_TRUE(m_window->Apply());
        m_clock.Skip(std::chrono::seconds(11)); // For ten seconds, the user sees the old values.
    }
    // Reading must not change the device. Afterwards the offline window is checked for the four
    // texts alone.
    void ReadFromDevice()
    {
        const DeviceMemory expected = m_device;
        EXPECT_TRUE(m_positioner.instance.Upload());
        CheckDevice(expected);
        for (const PageLine& line : UserInterface(m_positioner.instance, UserInterface::OfflineFunction)
                                        .GetParameters(std::vector(std::begin(texts), std::end(texts))))
            CheckLine(line);
    }
    void WriteToDevice()
    {
        // The stored parameters must match the device before one of them is changed. Otherwise the
        // download would write older values over settings that were changed since, and the
        // comparison would fail.
        ReadFromDevice();
        DeviceMemory expected = m_device;
        UserInterface offline(m_positioner.instance, UserInterface::OfflineFunction);
        const std::string text = ChooseText();
        const std::int32_t id = texts[Choose(0, std::size(texts) - 1)];
        offline.SetValue(id, FromUtf8(text));
        expected.SetText(id, text);
        EXPECT_TRUE(offline.Apply());
        EXPECT_TRUE(m_positioner.instance.Download());
        CheckDevice(expected);
    }
    // Combines two ways to lose the old valve with two ways to meet the new one: by a new window,
    // or by an upload while the old window stays open.
    void ExchangeValve()
    {
        if (Choose(0, 1) == 0)
            LoseConnection();
        else
            Unplug();
        InstallValve();
        m_positioner.channel->SetPluggedIn(true);
        if (Choose(0, 1) == 0)
            OpenWindow();
        else
            ReadFromDevice();
        EXPECT_TRUE(m_window->CheckDevice()); // An open window does this by itself.
    }
    void LoseConnection()
    {
        // A late read of the last page may take one of them.
        m_positioner.channel->SetReactions(std::deque(20, HartChannel::Reaction::AbortConnection));
        EXPECT_FALSE(m_positioner.instance.Upload());
        // Reactions that were not used up would abort the next step as well.
        m_positioner.channel->SetReactions({});
    }
    /// The channel doesn't notice that the valve is gone. It only reports that there was no answer.
    void Unplug()
    {
        m_positioner.channel->SetPluggedIn(false);
        // ChooseText never yields this text. CheckDevice compares the descriptor too, so a later
        // step would notice if the entry reached the next valve.
        EXPECT_EQ(m_window->SetValue(descriptor, u"UNREACHABLE"), u"");
        EXPECT_FALSE(m_window->Apply());
    }

    // Both ends are included, so an index needs size() - 1 and the container must not be empty.
    // The first value must not be greater than the last. Both are unsigned, so a caller has to
    // keep negative numbers away.
    int Choose(std::size_t first, std::size_t last)
    {
        return static_cast<int>(std::uniform_int_distribution(first, last)(m_random));
    }

private:
    static constexpr std::int32_t texts[] = {tag, longTag, descriptor, message};

    /// All numbers, choices and dates on the pages for settings that can be written.
    void FindSettings()
    {
        const UserInterface window(m_positioner.instance, UserInterface::OnlineFunction);
        for (const PageLink& page : window.GetPages()) {
            // The slash at the end demands a page below Configuration or Limits, while the third
            // condition names a single page by the end of its path.
            const bool hasSettings = page.path.find(u"/Configuration/") != page.path.npos ||
                                     page.path.find(u"/Limits/") != page.path.npos ||
                                     page.path.ends_with(u"/Reported alarms");
            if (!hasSettings)
                continue;
            m_pages.push_back(page);
            for (const PageLine& line : window.GetPage(page.viewId)) {
                // A setting that appears on several pages is listed several times and is chosen
                // more often.
                if (line.parameterId && IsSetting(*line.parameterId))
                    m_settings.push_back(*line.parameterId);
            }
        }
    }
    static bool IsSetting(std::int32_t id)
    {
        // They decide whether the device can be reached and changed at all.
        constexpr std::int32_t others[] = {polling_address, write_protect, lock_device_status_code, loop_current_mode,
                                           response_preambles};
        const bool isCounter = id >= vDevDiagParm18 && id <= vDevDiagParm1D;
        const ParameterDefinition& definition = DeviceMemory::GetDefinition(id);
        // This depends on the order of ValueClass: whatever comes up to Floating counts as a
        // number.
        const bool isNumber = GetValueTypeInfo(definition.type).valueClass <= ValueClass::Floating;
        return (isNumber || IsDate(id)) && definition.handling == ParameterHandling::ReadWrite &&
               !IsBitEnumeration(definition.type) && !IsIndex(definition.type) && !isCounter &&
               std::ranges::count(others, id) == 0;
    }
    static bool IsDate(std::int32_t id) { return DeviceMemory::GetDefinition(id).type == EValueType::Date; }
    std::int32_t ChooseSetting() { return m_settings[Choose(0, m_settings.size() - 1)]; }

    /// As a user sees it. A date is the number that its bytes make: day, month, and years since 1900.
    double ChooseValue(std::int32_t id)
    {
        // Choosing 14, 4 and 99 gives 0x0F0563, which Print shows as 1999-05-15. The day ends at
        // 28, so it exists in any month.
        if (IsDate(id))
            return 0x010100 + 0x010000 * Choose(0, 27) + 0x0100 * Choose(0, 11) + Choose(0, 255);
        const ParameterAttributes& attributes = DeviceMemory::GetDefinition(id).attributes;
        if (!attributes.values.empty())
            return attributes.values[Choose(0, attributes.values.size() - 1)].value;
        const auto show = [&](double raw) { return (raw + attributes.offset) * attributes.scale; };
        // With a scale of 0.1, an offset of 5 and a raw range from 0 to 1000, the user sees 0.5 to
        // 100.5. The first whole number is 1 and the last is the smaller of 100 and 51, so the
        // choice is from 1 to 51. Whole numbers survive the conversion to int in Print, and the
        // lower limit of 0 suits Choose, which takes unsigned values.
        const double first = std::max(std::ceil(show(attributes.range.minimum)), 0.0);
        return Choose(first, std::min(std::floor(show(attributes.range.maximum)), first + 50));
    }
    static std::u16string Print(std::int32_t id, double value)
    {
        const int number = static_cast<int>(value);
        return IsDate(id) ? Format(u"%04d-%02d-%02d", 1900 + (number & 0xFF), number >> 8 & 0xFF, number >> 16)
                          : Format(u"%d", number);
    }
    std::string ChooseText() { return "TEXT " + std::to_string(Choose(0, 999)); }

    // Changes the window and the expected memory, but not the device. An empty answer of SetValue
    // means that the entry was accepted.
    std::int32_t Enter(DeviceMemory& expected)
    {
        const std::int32_t id = ChooseSetting();
        const double value = ChooseValue(id);
        EXPECT_EQ(m_window->SetValue(id, Print(id, value)), u"") << id;
        expected.SetValue(id, value);
        return id;
    }

    // Compares the whole list of settings and texts, not just those that a step has changed, so a
    // value that was written by mistake is found too.
    void CheckDevice(const DeviceMemory& expected)
    {
        for (const auto& ids : {std::span<const std::int32_t>(m_settings), std::span<const std::int32_t>(texts)}) {
            for (const std::int32_t id : ids)
                EXPECT_THAT(m_device.GetBytes(id), ElementsAreArray(expected.GetBytes(id)))
                    << ToUtf8(DeviceMemory::GetDefinition(id).name);
        }
    }

    void CheckLine(const PageLine& line)
    {
        if (!line.parameterId)
            return;
        const std::int32_t id = *line.parameterId;
        const ParameterDefinition& definition = DeviceMemory::GetDefinition(id);
        SCOPED_TRACE(ToUtf8(definition.name));
        EXPECT_TRUE(line.isAvailable);
        if (std::ranges::count(texts, id) > 0) {
            // The shown text is put into an empty memory and its bytes are compared, so both sides
            // have the form in which the device stores the text.
            DeviceMemory shown;
            shown.SetText(id, ToUtf8(line.value));
            EXPECT_THAT(m_device.GetBytes(id), ElementsAreArray(shown.GetBytes(id)));
        } else if (std::ranges::count(m_settings, id) > 0) {
            EXPECT_EQ(line.fault, u"");
            EXPECT_EQ(line.unit, GetUnit(definition));
            // Dates and choices must match exactly. A number may differ by the rounding of its
            // text: 12.3 passes for 12.34, but 12.2 does not.
            if (IsDate(id))
                EXPECT_EQ(line.value, Print(id, m_device.GetNumber(id)));
            else if (definition.attributes.values.empty())
                EXPECT_NEAR(ParseNumber<double>(line.value).value, m_device.GetValue(id), 0.051);
            else
                EXPECT_EQ(line.value, GetChoice(definition));
        }
    }
    std::u16string GetChoice(const ParameterDefinition& definition) const
    {
        auto value = static_cast<std::uint32_t>(m_device.GetNumber(definition.id));
        // 50 with 1 and 51 with 2 give false, while 50 with 2 and 51 with 1 give true. Then 0 is
        // shown as the choice 1, and 1 as the choice 0.
        const bool isSwapped = (m_device.GetNumber(vDevInfoParm00) == 50) != (m_device.GetNumber(vDevInfoParm01) == 1);
        if (definition.id == vDevCfgParm0D && isSwapped)
            value = 1 - value;
        // The value must be among the choices of the parameter, since the result is used without a
        // check for the end.
        const auto choice = std::ranges::find(definition.attributes.values, value, &CPossibleEnumValue::value);
        return GetLanguageText(ExpandKey(choice->description, definition.name)).ToString();
    }
    std::u16string GetUnit(const ParameterDefinition& definition) const
    {
        const ParameterAttributes& attributes = definition.attributes;
        // A unit that is itself a setting changes with the device, so its text is looked up as the
        // current choice of that parameter. Otherwise the definition has a fixed unit or none.
        if (attributes.unitParameter != 0)
            return GetChoice(DeviceMemory::GetDefinition(attributes.unitParameter));
        return attributes.unit.empty() ? u"" : GetLanguageText(ExpandKey(attributes.unit, definition.name)).ToString();
    }

    SkippingClock m_clock;
    std::mt19937 m_random{GetParam()};
    // The memory below is a reference into this member, which must therefore come first. The
    // window is declared later and so goes before the instance that it uses.
    PositionerInstance m_positioner;
    DeviceMemory& m_device = m_positioner.device.GetMemory();
    std::optional<UserInterface> m_window;
    std::vector<PageLink> m_pages;
    std::vector<std::int32_t> m_settings;
    std::set<std::int32_t> m_writeCommands;
};

} // namespace

TEST_P(RandomUseTests, ShowsWhatTheValveHasAndWritesWhatWasChosen)
{
    const std::pair<std::string_view, std::function<void()>> steps[] = {
        {"look at a page", [&] { LookAtAPage(); }},
        {"change settings", [&] { ChangeSettings(); }},
        {"change protected settings", [&] { ChangeProtectedSettings(); }},
        {"another master changes settings", [&] { LetAnotherMasterChangeSettings(); }},
        {"read from the device", [&] { ReadFromDevice(); }},
        {"write to the device", [&] { WriteToDevice(); }},
        {"exchange the valve", [&] { ExchangeValve(); }},
    };
    std::string history;
    // The loop ends with the first failure, so the last line of the history is the step that
    // caused it.
    for (int count = 0; count < 60 && !HasFailure(); ++count) {
        const auto& [name, take] = steps[Choose(0, std::size(steps) - 1)];
        history.append("\n").append(name);
        SCOPED_TRACE(history);
        take();
        // The page is also read after steps that compare only the device, so a window that has
        // fallen behind shows up at once.
        LookAtAPage();
    }
}

// The end of the range is excluded, which gives the seeds 0, 1 and 2.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomUseTests, Range(0U, 3U));
