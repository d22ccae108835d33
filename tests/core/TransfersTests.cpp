#include "frame/MethodPage.h"
#include "frame/UserInterface.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/com/Stream.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/DeviceCommands.h"
#include "tests/support/SkippingClock.h"

#include <gmock/gmock.h>
#include <map>

using namespace testing;
using namespace DeviceCommands;
using namespace ParameterIds;

namespace {

constexpr std::int32_t identity[] = {tag, longTag, date, message, descriptor};

std::vector<std::vector<std::uint8_t>> GetIdentity(const DeviceMemory& device)
{
    std::vector<std::vector<std::uint8_t>> values;
    for (const std::int32_t id : identity)
        values.emplace_back(device.GetBytes(id).begin(), device.GetBytes(id).end());
    return values;
}

/// Stores the instance, and loads it into a new one that uses the same channel.
std::unique_ptr<Instance> StoreAndLoad(PositionerInstance& positioner)
{
    const auto file = CreateMemoryStream();
    EXPECT_TRUE(positioner.instance.Disconnect());
    EXPECT_TRUE(positioner.instance.Save(*file.Get()));
    file->Seek(0, IStream::Origin::Start, nullptr);
    auto loaded = std::make_unique<Instance>(positioner.frame, PositionerInstance::Create(), u"LOADED");
    EXPECT_TRUE(loaded->Load(*file.Get()) && loaded->Configure() && loaded->Connect(positioner.channel.Get()));
    return loaded;
}

/// Changes an attribute of the instance's parameter document, as the engineering tool does.
bool SetInDocument(const Instance& instance, std::u16string_view attribute, std::u16string_view value)
{
    std::u16string document = instance.GetParameters().ToString();
    const std::size_t start = document.find(attribute) + attribute.size();
    document.replace(start, document.find(u'"', start) - start, value);
    VariantBool isDone = VARIANT_FALSE;
    instance.Get<IDtmParameter>()->SetParameters({}, document, &isDone);
    return IsTrue(isDone);
}

void Rename(const Instance& instance, std::u16string_view name)
{
    EXPECT_TRUE(SetInDocument(instance, u"fdt:tag=\"", name));
}

void TypeTag(const Instance& instance, const Text& text)
{
    UserInterface stored(instance, UserInterface::OfflineFunction);
    EXPECT_EQ(stored.SetValue(tag, text), u"");
    EXPECT_TRUE(stored.Apply());
}

/// The instance takes the tag of the device when a window shows it.
void ShowTagOfDevice(const Instance& instance)
{
    UserInterface window(instance, UserInterface::OnlineFunction);
    EXPECT_TRUE(window.CheckDevice());
    EXPECT_TRUE(window.ReadValues(window.FindPages(u"Device information").at(0).viewId));
}

} // namespace

// A write command carries several values, and an instance may know only one of them.
TEST(TransfersTests, ADownloadWritesOnlyWhatTheInstanceKnows)
{
    const SkippingClock clock;
    struct Case
    {
        bool isUploaded;
        std::map<std::int32_t, std::string> entered;
        std::string kept;
    };
    const Case cases[] = {
        {false, {}, "\nTag\nLong tag\nDate\nMessage\nDescriptor"},
        {false, {{tag, "FV-9"}}, "\nLong tag\nDate\nMessage\nDescriptor"},
        {false, {{longTag, "FV-9"}, {descriptor, "STEAM"}, {message, "NEW"}}, "\nTag\nDate"},
        {true, {{tag, ""}, {longTag, ""}, {message, ""}}, ""},
    };
    for (const auto& [isUploaded, entered, kept] : cases) {
        for (const bool isLoaded : {false, true}) {
            SCOPED_TRACE(Message() << isUploaded << entered.size() << (isLoaded ? " loaded" : ""));
            PositionerInstance positioner;
            DeviceMemory& device = positioner.device.GetMemory();
            ASSERT_TRUE(positioner.Connect());
            ASSERT_TRUE(!isUploaded || positioner.instance.Upload());
            DeviceMemory expected = device;
            {
                UserInterface stored(positioner.instance, UserInterface::OfflineFunction);
                for (const auto& [id, text] : entered) {
                    EXPECT_EQ(stored.SetValue(id, FromUtf8(text)), u"");
                    expected.SetText(id, text);
                }
                EXPECT_TRUE(stored.Apply());
            }
            const auto loaded = isLoaded ? StoreAndLoad(positioner) : nullptr;
            Instance& instance = isLoaded ? *loaded : positioner.instance;

            // Nothing may be written while the device's values are unknown.
            const auto refuseReads = [&](std::size_t count) {
                for (const std::int32_t command : {12, 13, 20})
                    positioner.device.RefuseCommand(command, 16, count);
            };
            if (!kept.empty()) {
                const auto former = GetIdentity(device);
                refuseReads(1);
                EXPECT_FALSE(instance.Download());
                EXPECT_EQ(GetIdentity(device), former);
                refuseReads(0);
            }

            for (const std::string& told : {kept, std::string()}) {
                positioner.frame->calls.clear();
                EXPECT_TRUE(instance.Download());
                EXPECT_EQ(GetIdentity(device), GetIdentity(expected));
                const std::string note = told.empty() ? "kept its own" : "over:" + told + ")";
                EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr(note)).Times(told.empty() ? 0 : 1));
            }
        }
    }
}

// The plan must arrive in the device that replaces the one that was read, also where it is empty.
TEST(TransfersTests, AnEmptyTextThatWasReadIsWrittenToTheReplacement)
{
    const SkippingClock clock;
    for (const bool isLoaded : {false, true}) {
        SCOPED_TRACE(isLoaded);
        PositionerInstance positioner;
        DeviceMemory& device = positioner.device.GetMemory();
        device.SetText(longTag, "");
        ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
        const auto planned = GetIdentity(device);
        const auto loaded = isLoaded ? StoreAndLoad(positioner) : nullptr;
        device.SetText(longTag, "FV-OLD"); // The spare valve has been used elsewhere.
        EXPECT_TRUE((isLoaded ? *loaded : positioner.instance).Download());
        EXPECT_EQ(GetIdentity(device), planned);
    }
}

// The valve may be a spare, or a neighbour that the user didn't mean.
TEST(TransfersTests, ADownloadKeepsTheNameOfTheInstanceAndTellsTheFormerOne)
{
    const SkippingClock clock;
    struct Case
    {
        std::string former;
        std::u16string given;
        std::string written;
        bool isTold;
    };
    const Case cases[] = {
        {"", u"FV-9", "FV-9", false},
        {"FV-9", u"FV-9", "FV-9", false},
        {"FV-8", u"Valve 9", "VALVE 9", true},
        {"FV-8", u"PV-101 valve_9", "FV-8", false}, // It is too long for the device.
    };
    for (const auto& [former, given, written, isTold] : cases) {
        SCOPED_TRACE(former + " " + ToUtf8(given));
        PositionerInstance positioner;
        DeviceMemory& device = positioner.device.GetMemory();
        device.SetText(tag, former);
        DeviceMemory expected = device;
        expected.SetText(tag, written);
        ASSERT_TRUE(positioner.Connect() && SetInDocument(positioner.instance, u"fdt:tag=\"", given));
        const Text named = positioner.instance.GetParameters();
        positioner.frame->calls.clear();
        EXPECT_TRUE(positioner.instance.Download());
        EXPECT_EQ(GetIdentity(device), GetIdentity(expected));
        EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"" + ToUtf8(given) + "\""));
        EXPECT_THAT(positioner.frame->calls, Not(Contains(StartsWith("OnParameterChanged"))));
        EXPECT_THAT(positioner.frame->calls,
                    Contains(HasSubstr("the tag of this device was \"" + former + "\"")).Times(isTold));
    }
}

TEST(TransfersTests, ADeviceWithoutTagLeavesTheInstanceItsName)
{
    const SkippingClock clock;
    PositionerInstance positioner;
    positioner.device.GetMemory().SetText(tag, "");
    ASSERT_TRUE(positioner.Connect() && SetInDocument(positioner.instance, u"fdt:tag=\"", u"FV-9"));
    ShowTagOfDevice(positioner.instance);
    EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"FV-9\""));
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"FV-9\""));
}

// Once the instance has another name, nobody means the one that the tool gave it. A typed or read tag stays.
TEST(TransfersTests, ADownloadWritesNoNameThatTheInstanceHasLost)
{
    const SkippingClock clock;
    using Step = std::function<void(Instance&)>;
    const struct
    {
        const char* name;
        Step plan;
        std::string written;
    } plans[] = {
        {"only the name", [](Instance&) {}, "SPARE"},
        {"a typed tag", [](Instance& instance) { TypeTag(instance, u"FV-9"); }, "FV-9"},
        {"an emptied tag", [](Instance& instance) { TypeTag(instance, u""); }, ""},
        {"a typed tag that the tool repeats",
         [](Instance& instance) {
             TypeTag(instance, u"FV-9");
             Rename(instance, u"fv-9");
         },
         "FV-9"},
        {"a tag that was read", [](Instance& instance) { EXPECT_TRUE(instance.Upload()); }, "DEVICE1"},
    };
    const std::pair<const char*, Step> renamings[] = {
        {"too long for the device", [](Instance& instance) { Rename(instance, u"10-FV-1001A"); }},
        {"blank", [](Instance& instance) { Rename(instance, u"        "); }},
        {"taken from a window", ShowTagOfDevice},
    };
    for (const auto& [name, plan, written] : plans) {
        for (const auto& [newName, rename] : renamings) {
            for (const bool isLoaded : {false, true}) {
                SCOPED_TRACE(Message() << name << ", " << newName << (isLoaded ? ", loaded" : ""));
                PositionerInstance positioner;
                DeviceMemory& device = positioner.device.GetMemory();
                device.SetText(tag, "DEVICE1");
                ASSERT_TRUE(positioner.Connect());
                Rename(positioner.instance, u"Device1");
                plan(positioner.instance);
                const auto loaded = isLoaded ? StoreAndLoad(positioner) : nullptr;
                Instance& instance = isLoaded ? *loaded : positioner.instance;
                device.SetText(tag, "SPARE");
                DeviceMemory expected = device;
                expected.SetText(tag, written);
                rename(instance);
                ASSERT_THAT(ToUtf8(instance.GetParameters()), Not(HasSubstr("Device1")));
                EXPECT_TRUE(instance.Download());
                EXPECT_EQ(GetIdentity(device), GetIdentity(expected));
            }
        }
    }
}

// The instance keeps its name when it reads a device without a tag. The name of a new instance only says its type.
TEST(TransfersTests, TheNameIsWrittenAfterADeviceWithoutTagWasRead)
{
    const SkippingClock clock;
    const std::pair<std::function<void(Instance&)>, std::string> cases[] = {
        {[](Instance& instance) { Rename(instance, u"FV-9"); }, "FV-9"},
        {[](Instance& instance) { TypeTag(instance, u"FV-8"); }, "FV-8"},
        {[](Instance& instance) { Rename(instance, u"10-FV-1001A"); }, ""},
        {[](Instance&) {}, ""},
    };
    for (const auto& [name, written] : cases) {
        for (const bool isLoaded : {false, true}) {
            SCOPED_TRACE(written + (isLoaded ? " loaded" : ""));
            PositionerInstance positioner;
            DeviceMemory& device = positioner.device.GetMemory();
            device.SetText(tag, "");
            DeviceMemory expected = device;
            expected.SetText(tag, written);
            ASSERT_TRUE(positioner.Connect());
            name(positioner.instance);
            EXPECT_TRUE(positioner.instance.Upload());
            const auto loaded = isLoaded ? StoreAndLoad(positioner) : nullptr;
            EXPECT_TRUE((isLoaded ? *loaded : positioner.instance).Download());
            EXPECT_EQ(GetIdentity(device), GetIdentity(expected));
        }
    }
}

TEST(TransfersTests, ATagThatCannotBeReadIsNotReplacedWithoutAWord)
{
    const SkippingClock clock;
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    positioner.device.GetMemory().SetText(tag, "NEIGHBOR");
    positioner.device.RefuseCommand(readTag, 16);
    for (const int count : {1, 0}) {
        positioner.frame->TakeCalls();
        EXPECT_TRUE(positioner.instance.Download());
        EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("its former tag is not known")).Times(count));
    }
}

// One command carries the tag, the date and the descriptor. Each write wears the device's memory.
TEST(TransfersTests, ADownloadSendsEachCommandOnce)
{
    const SkippingClock clock;
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    positioner.channel->TakeCalls();
    EXPECT_TRUE(positioner.instance.Download());
    const std::vector<std::string> calls = positioner.channel->TakeCalls();
    for (const std::int32_t command : {writeMessage, writeTag, writeLongTag})
        EXPECT_THAT(calls, Contains(StartsWith("DataExchangeRequest(" + std::to_string(command) + ",")).Times(1));
}

TEST(TransfersTests, AnIncompleteDownloadTellsWhatWasWritten)
{
    const SkippingClock clock;
    struct Case
    {
        const char* name;
        bool isUploaded;
        std::function<void(PositionerInstance&)> happens;
        std::vector<std::string> told;
    };
    const Case cases[] = {
        {"the device refuses the long tag",
         true,
         [](auto& positioner) { positioner.device.RefuseCommand(22, 7); },
         {"has not confirmed these parameters: Long tag, Message.", "Written to the device: Tag, Date, Descriptor."}},
        {"the answer to the tag is lost",
         true,
         [](auto& positioner) { positioner.line.After(writeTag, [&] { positioner.channel->LoseAnswer(); }); },
         {"has not confirmed these parameters: Tag, Long tag, Date, Message, Descriptor."}},
        {"the line is gone after the tag",
         true,
         [](auto& positioner) { positioner.line.After(writeTag, [&] { positioner.channel->SetPluggedIn(false); }); },
         {"has not confirmed these parameters: Long tag, Message.", "Written to the device: Tag, Date, Descriptor."}},
        {"the user cancels after the tag",
         true,
         [](auto& positioner) { positioner.line.After(writeTag, [&] { positioner.instance.CancelTransfer(); }); },
         {"Not written to the device: Long tag, Message.", "Written to the device: Tag, Date, Descriptor."}},
        {"a new instance can't read what it doesn't know",
         false,
         [](auto& positioner) { positioner.device.RefuseCommand(20, 16); },
         {"Nothing was written to the device."}},
    };
    for (const auto& [name, isUploaded, happens, told] : cases) {
        SCOPED_TRACE(name);
        PositionerInstance positioner;
        ASSERT_TRUE(positioner.Connect() && (!isUploaded || positioner.instance.Upload()));
        positioner.frame->calls.clear();
        happens(positioner);
        ASSERT_TRUE(positioner.instance.BeginDownload());
        const std::string message = positioner.frame->WaitForCall("OnErrorMessage");
        for (const std::string& part : told)
            EXPECT_THAT(message, HasSubstr(part));
        EXPECT_THAT(message, Not(HasSubstr(": .")));
    }
}

// It isn't among the values that a download writes. But it belongs to one valve.
TEST(TransfersTests, AFailedDownloadKeepsTheResultOfATest)
{
    const SkippingClock clock;
    for (const bool isExchanged : {false, true}) {
        SCOPED_TRACE(isExchanged);
        PositionerInstance positioner;
        ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
        UserInterface window(positioner.instance, UserInterface::OnlineFunction);
        ASSERT_TRUE(window.CheckDevice() && window.RunMethod(u"fReadPstResult", [](const MethodPage&) {}));
        const auto getResult = [&] {
            return window.GetParameters(std::vector<std::int32_t>{vPstResultCodeMsg})[0].value;
        };
        EXPECT_EQ(getResult(), u"1(Passed)");
        positioner.channel->SetPluggedIn(false);
        EXPECT_FALSE(positioner.instance.Download());
        positioner.channel->SetPluggedIn(true);
        DeviceMemory& device = positioner.device.GetMemory();
        device.SetNumber(device_id, device.GetNumber(device_id) + isExchanged);
        positioner.device.RefuseCommand(22, 7);
        EXPECT_FALSE(positioner.instance.Download());
        EXPECT_EQ(getResult(), isExchanged ? u"" : u"1(Passed)");
    }
}

// The values of the device stay known, so the check ends without reading them.
TEST(TransfersTests, AWindowFindsTheDeviceAgainAfterAFailedDownload)
{
    const SkippingClock clock;
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    UserInterface window(positioner.instance, UserInterface::OnlineFunction);
    ASSERT_TRUE(window.CheckDevice());
    positioner.line.After(identify, [&] { positioner.channel->SetPluggedIn(false); });
    EXPECT_FALSE(positioner.instance.Download());
    positioner.channel->SetPluggedIn(true);
    positioner.channel->TakeCalls();
    EXPECT_TRUE(window.CheckDevice());
    EXPECT_THAT(positioner.channel->TakeCalls(), ElementsAre("DataExchangeRequest(0)"));
}

TEST(TransfersTests, WhatIsEnteredAfterAFailedDownloadIsSaved)
{
    const SkippingClock clock;
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    positioner.line.After(identify, [&] { positioner.channel->SetPluggedIn(false); });
    EXPECT_FALSE(positioner.instance.Download());
    positioner.channel->SetPluggedIn(true);
    {
        UserInterface stored(positioner.instance, UserInterface::OfflineFunction);
        EXPECT_EQ(stored.SetValue(descriptor, u"PLANNED"), u"");
        EXPECT_TRUE(stored.Apply());
    }
    const auto loaded = StoreAndLoad(positioner);
    UserInterface stored(*loaded, UserInterface::OfflineFunction);
    EXPECT_EQ(stored.GetParameters(std::vector<std::int32_t>{descriptor})[0].value, u"PLANNED");
}

TEST(TransfersTests, ADownloadWaitsUntilTheFormerAddressIsLeft)
{
    const SkippingClock clock;
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect() && positioner.instance.Upload());
    positioner.channel->TakeCalls();
    positioner.channel->SetReactions({HartChannel::Reaction::HoldAnswer});
    ASSERT_TRUE(SetInDocument(positioner.instance, u"slaveAddress=\"", u"5"));
    std::vector<std::string> calls;
    EXPECT_TRUE(ServeUntil([&] {
        calls = positioner.channel->TakeCalls();
        return !calls.empty();
    }));
    EXPECT_THAT(calls, ElementsAre(StartsWith("DisconnectRequest")));
    EXPECT_TRUE(positioner.instance.BeginDownload());
    positioner.channel->SendHeldAnswers();
    EXPECT_THAT(positioner.frame->WaitForCall("OnDownloadFinished"), EndsWith("yes)"));
    EXPECT_THAT(positioner.channel->TakeCalls().at(0), AllOf(StartsWith("ConnectRequest"), EndsWith(", 5)")));
}

TEST(TransfersTests, ARefusedTransferTellsWhy)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Configure());
    EXPECT_FALSE(positioner.instance.BeginDownload());
    EXPECT_THAT(positioner.frame->calls, Contains(HasSubstr("There is no connection to the device.")));
}

// Its command carries other values, too.
TEST(TransfersTests, OnlyATagThatWasWrittenReplacesTheGivenName)
{
    SkippingClock clock;
    const struct
    {
        std::int32_t parameter;
        Text value;
        bool isRefused;
        std::string name;
    } cases[] = {
        {longTag, u"PUMP", false, "FV-9"},
        {descriptor, u"PUMP HOUSE", false, "FV-9"},
        {tag, u"FV-8", true, "FV-9"},
        {tag, u"FV-7", false, "FV-7"}, // the device has it already
    };
    for (const auto& [parameter, value, isRefused, name] : cases) {
        for (const bool isApplied : {false, true}) {
            SCOPED_TRACE(Message() << ToUtf8(value) << isApplied);
            PositionerInstance positioner;
            positioner.device.GetMemory().SetText(tag, "FV-7");
            ASSERT_TRUE(positioner.Connect());
            ShowTagOfDevice(positioner.instance);
            Rename(positioner.instance, u"FV-9");
            if (isRefused)
                positioner.device.RefuseCommand(writeTag, 7);
            clock.Skip(std::chrono::seconds(30)); // The user may enter an old value again.
            UserInterface window(positioner.instance, UserInterface::OnlineFunction);
            EXPECT_EQ(window.SetValue(parameter, value), u"");
            if (isApplied) {
                EXPECT_NE(window.Apply(), isRefused);
            } else {
                VariantBool isAccepted = VARIANT_FALSE;
                positioner.instance.Get<IParameterAccess>()->RequestParameterWrite(DataSetCode::Online, {}, parameter,
                                                                                   VARIANT_FALSE, &isAccepted);
                EXPECT_TRUE(IsTrue(isAccepted));
                EXPECT_TRUE(ServeUntil([&] {
                    Variant isWorking;
                    positioner.instance.Get<IDTMBaseServices>()->GetProperty(Ui::Property::IsWorking, &isWorking);
                    return isWorking == Variant(false);
                }));
            }
            EXPECT_THAT(ToUtf8(positioner.instance.GetParameters()), HasSubstr("fdt:tag=\"" + name + "\""));
        }
    }
}
