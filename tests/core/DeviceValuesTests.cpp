#include "frame/MethodPage.h"
#include "frame/UserInterface.h"
#include "interfaces/ParameterAccess.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/DeviceCommands.h"
#include "tests/support/SkippingClock.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace ParameterIds;

namespace {

/// What the user sees in the window of the connected device must be what the device has, and what he enters what it
/// gets.
class DeviceValuesTests : public Test
{
protected:
    static std::vector<PageLine> Read(UserInterface& window, std::u16string_view page,
                                      std::initializer_list<std::int32_t> ids)
    {
        const std::vector<PageLink> found = window.FindPages(page);
        EXPECT_THAT(found, SizeIs(1));
        EXPECT_TRUE(window.ReadValues(found.at(0).viewId));
        return window.GetParameters(std::vector(ids));
    }

    SkippingClock m_clock;
};

} // namespace

TEST_F(DeviceValuesTests, ChoicesAndLimitsFitTheVariantOfTheDevice)
{
    for (const auto transfer : {&Instance::Upload, &Instance::Download}) {
        for (const bool isCheckedFirst : {true, false}) {
            for (const auto& [variant, sensor, choice] :
                 {std::tuple(50, 1, u"Choice A"), {51, 2, u"Choice A"}, {50, 2, u"Choice B"}, {51, 1, u"Choice B"}}) {
                SCOPED_TRACE(Message() << (transfer == &Instance::Upload ? "upload " : "download ") << isCheckedFirst
                                       << ' ' << variant << ' ' << sensor);
                PositionerInstance positioner;
                DeviceMemory& device = positioner.device.GetMemory();
                device.SetNumber(vDevInfoParm00, variant);
                device.SetNumber(vDevInfoParm01, sensor);
                device.SetNumber(vDevCfgParm0D, 0);
                device.SetNumber(vDevCalibParm00, 5000);
                ASSERT_TRUE(positioner.Connect());
                UserInterface window(positioner.instance, UserInterface::OnlineFunction);
                EXPECT_TRUE(!isCheckedFirst || window.CheckDevice());
                EXPECT_TRUE((positioner.instance.*transfer)());

                EXPECT_EQ(Read(window, u"Configuration/Device", {vDevCfgParm0D})[0].value, choice);
                EXPECT_EQ(Read(window, u"Calibration", {vDevCalibParm00})[0].fault.empty(), sensor == 1);
            }
        }
    }
}

TEST_F(DeviceValuesTests, HalfADownloadIsNotWrittenBack)
{
    for (const bool isCanceled : {true, false}) {
        PositionerInstance positioner;
        DeviceMemory& device = positioner.device.GetMemory();
        ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
        UserInterface window(positioner.instance, UserInterface::OnlineFunction);
        ASSERT_TRUE(window.CheckDevice());
        Read(window, u"Review", {});

        UserInterface stored(positioner.instance, UserInterface::OfflineFunction);
        stored.SetValue(tag, u"NEW");
        ASSERT_TRUE(stored.Apply());
        // The tag is the first value that is written.
        VariantBool isAccepted = VARIANT_FALSE;
        const auto transfers = positioner.instance.Get<IDtmOnlineParameter>();
        int progress = 0;
        if (isCanceled)
            positioner.frame->reactions["OnProgress"] = [&] {
                if (++progress == 2)
                    transfers->CancelAction(u"download", &isAccepted);
            };
        else
            positioner.device.RefuseCommand(22, 7);
        const std::size_t seen = positioner.frame->calls.size();
        transfers->DownloadRequest(u"download", {}, &isAccepted);
        const std::string title = isCanceled ? "" : "Writing to the device";
        EXPECT_NE(positioner.frame->WaitForCall("OnProgress(DEVICE, " + title + ", 100, no)", seen), "");
        positioner.frame->reactions.clear();

        DeviceMemory expected = device;
        expected.SetText(descriptor, "CHECKED");
        window.SetValue(descriptor, u"CHECKED");
        EXPECT_TRUE(window.Apply());
        for (const std::int32_t id : {tag, descriptor, date})
            EXPECT_THAT(device.GetBytes(id), ElementsAreArray(expected.GetBytes(id))) << id;
        expected.SetText(tag, "NEW");
        EXPECT_THAT(device.GetBytes(tag), ElementsAreArray(expected.GetBytes(tag)));
    }
}

TEST_F(DeviceValuesTests, AnotherValveBringsItsOwnValues)
{
    PositionerInstance positioner;
    DeviceMemory& device = positioner.device.GetMemory();
    ASSERT_TRUE(positioner.Connect());
    UserInterface window(positioner.instance, UserInterface::OnlineFunction);
    ASSERT_TRUE(window.CheckDevice());
    EXPECT_EQ(Read(window, u"Configuration/Device", {vDevCfgParm0D})[0].value, u"Choice B");

    positioner.channel->SetReactions(std::deque(20, HartChannel::Reaction::AbortConnection));
    EXPECT_FALSE(positioner.instance.Upload());
    positioner.channel->SetReactions({});
    device.SetNumber(device_id, 4711);
    device.SetNumber(vDevInfoParm00, 51);
    device.SetNumber(vDevCfgParm0D, 1);
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_FALSE(window.GetParameters(std::vector<std::int32_t>{vDevCfgParm0D})[0].isAvailable);

    EXPECT_NE(window.SetValue(vDevCfgParm0D, u"0"), u"") << "the window still shows the texts of the former valve";
    ASSERT_TRUE(window.CheckDevice());
    // The former valve had this value, so it looks the same.
    window.SetValue(vDevCfgParm0D, u"0");
    EXPECT_TRUE(window.Apply());
    EXPECT_EQ(device.GetNumber(vDevCfgParm0D), 0);
    EXPECT_EQ(Read(window, u"Configuration/Device", {vDevCfgParm0D})[0].value, u"Choice A");
}

// Most commands write several values at once.
TEST_F(DeviceValuesTests, ChangesOfAnotherMasterStay)
{
    PositionerInstance positioner;
    DeviceMemory& device = positioner.device.GetMemory();
    ASSERT_TRUE(positioner.Connect());
    UserInterface window(positioner.instance, UserInterface::OnlineFunction);
    ASSERT_TRUE(window.CheckDevice());
    struct Case
    {
        std::u16string_view page;
        std::int32_t changedByUser;
        std::int32_t changedByOther;
        double value;
        Text method = {};
    };
    for (const auto& [page, changedByUser, changedByOther, value, method] : std::initializer_list<Case>{
             {u"Reported alarms", vDevAlarmEnab04, vDevAlarmEnab14, 0},
             {u"HART variables", secondary_variable_code, tertiary_variable_code, 2},
             {u"21-point characteristic", vDevValveParm0D, vDevValveParm21, 3},
             {u"NE 107 categories", statusmap_variable_007, statusmap_variable_000, 4, u"fSet_ne107_config"},
         }) {
        SCOPED_TRACE(ToUtf8(page));
        Read(window, page, {});
        m_clock.Skip(std::chrono::seconds(11));
        device.SetValue(changedByOther, value);
        EXPECT_EQ(window.SetValue(changedByUser, Format(u"%d", static_cast<int>(value))), u"");
        EXPECT_TRUE(method.IsEmpty() ? window.Apply() : window.RunMethod(method, [](const MethodPage&) {}));
        EXPECT_EQ(device.GetValue(changedByUser), value);
        EXPECT_EQ(device.GetValue(changedByOther), value);
    }
}

// The texts of an option's choices depend on two values that the device may refuse to tell. The range of the setpoint
// depends on its unit.
TEST_F(DeviceValuesTests, AValueIsOfferedOnlyWhenItsMeaningIsKnown)
{
    enum Refusal
    {
        None,
        WhileOpening,
        Always,
    };
    for (const std::uint8_t code : {6, 16, 32}) {
        for (const Refusal refusal : {None, WhileOpening, Always}) {
            SCOPED_TRACE(Message() << "code " << int{code} << ", refusal " << refusal);
            PositionerInstance positioner;
            DeviceMemory& device = positioner.device.GetMemory();
            device.SetNumber(vDevCfgParm0D, 0);
            ASSERT_TRUE(positioner.Connect());
            UserInterface window(positioner.instance, UserInterface::OnlineFunction);
            const auto refuseReads = [&](std::size_t count) {
                for (const std::int32_t command : {9, 128})
                    positioner.device.RefuseCommand(command, code, count);
            };
            refuseReads(refusal == None ? 0 : 1'000);
            EXPECT_TRUE(window.CheckDevice()) << "the rest can be used";
            if (refusal == WhileOpening)
                refuseReads(0);
            const auto countMessages = [&] {
                const auto isMessage = AnyOf(StartsWith("UserDialog"), StartsWith("OnErrorMessage"));
                return std::ranges::count_if(positioner.frame->calls,
                                             [&](const std::string& call) { return Matches(isMessage)(call); });
            };
            const std::ptrdiff_t told = countMessages();

            const std::vector<std::int32_t> ids{vDevCfgParm0D, vDevCfgParm0E};
            const auto access = positioner.instance.Get<IParameterAccess>();
            VariantBool isAccepted = VARIANT_FALSE;
            for (const std::int32_t id : ids)
                access->RequestParameterRead(DataSetCode::Online, {}, id, VARIANT_FALSE, &isAccepted);
            EXPECT_TRUE(ServeUntil([&] { return window.GetParameters(ids)[1].isAvailable; }));
            const std::vector<PageLine> lines = window.GetParameters(ids);
            EXPECT_EQ(lines[0].isAvailable, refusal != Always);
            EXPECT_EQ(lines[0].value, refusal == Always ? u"" : u"Choice B");
            EXPECT_EQ(countMessages(), told);

            EXPECT_EQ(window.SetValue(vDevCfgParm0D, u"1").IsEmpty(), refusal != Always);
            if (refusal == Always) {
                // A window may ask for the write all the same.
                device.SetNumber(vDevCfgParm0D, 1);
                access->RequestParameterWrite(DataSetCode::Online, {}, vDevCfgParm0D, VARIANT_FALSE, &isAccepted);
                EXPECT_TRUE(ServeUntil([&] { return countMessages() > told; }));
            }
            EXPECT_EQ(window.SetValue(vDevCfgParm0E, u"1"), u"");
            EXPECT_TRUE(window.Apply());
            EXPECT_EQ(device.GetNumber(vDevCfgParm0D), 1);
            EXPECT_EQ(device.GetNumber(vDevCfgParm0E), 1);

            const auto isSetpointAccepted = [&] { return window.SetValue(vSp, u"10").IsEmpty(); };
            EXPECT_EQ(isSetpointAccepted(), refusal == None);
            access->RequestParameterRead(DataSetCode::Online, {}, vSp, VARIANT_FALSE, &isAccepted);
            EXPECT_TRUE(refusal == Always || ServeUntil(isSetpointAccepted));
        }
    }
}

// The device is asked for its status after each answer that says there is some. When that request is lost, somebody may
// have plugged the line into the next valve.
TEST_F(DeviceValuesTests, AChangeNeverReachesTheNextValve)
{
    PositionerInstance positioner;
    DeviceMemory& device = positioner.device.GetMemory();
    device.SetBits(device_specific_status_3, 0x20, true);
    ASSERT_TRUE(positioner.Connect());
    UserInterface window(positioner.instance, UserInterface::OnlineFunction);
    ASSERT_TRUE(window.CheckDevice());
    window.SetValue(vSp, u"30");
    window.SetValue(vSpSimulated, u"1");
    positioner.line.After(DeviceCommands::readStatus, [&] {
        positioner.channel->LoseAnswer();
        device.SetNumber(device_id, device.GetNumber(device_id) + 1);
    });
    EXPECT_FALSE(window.Apply());
    EXPECT_EQ(device.GetNumber(vSpSimulated), 0) << "the next valve has moved to 30 %";
    EXPECT_THAT(positioner.frame->calls,
                Contains(AllOf(HasSubstr("were not written"), HasSubstr("Another device answers than before"))));
}
