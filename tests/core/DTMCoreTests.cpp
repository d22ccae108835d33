#include "core/UserInterfaces.h"
#include "framework/FunctionManager.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ObserveUIAccess.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UserInteraction.h"
#include "interfaces/fdt/DtmDocumentation.h"
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"

#include <gmock/gmock.h>

using namespace testing;
using Threading::Apartment;

namespace {

using Reaction = HartChannel::Reaction;

Text Print(const Instance& instance, std::int32_t functionId)
{
    Text documentation;
    EXPECT_EQ(instance.Get<IDtmDocumentation>()->GetDocumentation(CFunctionManager::BuildFunctionCall(functionId),
                                                                  &documentation),
              S_OK);
    return documentation;
}

Text SetValue(const Instance& instance, std::int32_t dataSet, std::int32_t parameterId, const Text& value)
{
    Text refusal;
    EXPECT_EQ(instance.Get<IParameterAccess>()->SetParameterValue(dataSet, parameterId, value, &refusal), S_OK);
    return refusal;
}

bool Edit(const Instance& instance, std::int32_t dataSet, EditSessionAction action, const Text& text = {})
{
    VariantBool result = VARIANT_FALSE;
    EXPECT_EQ(instance.Get<IParameterAccess>()->ManageEditSession(dataSet, action, text, &result), S_OK);
    return IsTrue(result);
}

constexpr std::int32_t Offline = 1;
constexpr std::int32_t Online = 2;

} // namespace

TEST(DTMCoreTests, PrintsWhatTheUserInterfacesShow)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    EXPECT_THAT(ToUtf8(Print(positioner.instance, OfflineFunction)), HasSubstr("<DocumentVariable"));
    EXPECT_THAT(ToUtf8(Print(positioner.instance, OnlineFunction)), HasSubstr("<DocumentVariable"));
    EXPECT_TRUE(Print(positioner.instance, AboutFunction).IsEmpty());
}

TEST(DTMCoreTests, PrintingEndsWithTheConnection)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    positioner.channel->SetReactions({Reaction::HoldAnswer});
    VariantBool isAccepted = VARIANT_FALSE;
    positioner.instance.Get<IDtmOnlineParameter>()->UploadRequest(u"upload", {}, &isAccepted);
    positioner.frame->WaitForCall("OnProgress"); // It runs.

    Apartment::Current()->Post([&] { positioner.instance.Get<IDtm>()->PrepareToReleaseCommunication(&isAccepted); });
    EXPECT_TRUE(Print(positioner.instance, OfflineFunction).IsEmpty());
    positioner.channel->SendHeldAnswers();
    positioner.frame->WaitForCall("OnPreparedToReleaseCommunication");
}

/// The worker waits for the frame at that moment, so it can't print.
TEST(DTMCoreTests, PrintingWithinAnEventIsRefused)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    Text documentation = u"none yet";
    positioner.frame->reactions["OnProgress"] = [&] { documentation = Print(positioner.instance, OfflineFunction); };
    EXPECT_TRUE(positioner.instance.Upload());
    EXPECT_TRUE(documentation.IsEmpty());
}

TEST(DTMCoreTests, EditsReachTheDeviceAndTheStoredInstance)
{
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    ASSERT_TRUE(positioner.instance.Upload());
    const DeviceMemory& device = positioner.device.GetMemory();
    DeviceMemory expected = device;

    EXPECT_EQ(SetValue(positioner.instance, Offline, ParameterIds::message, u"CHECKED IN MAY"), u"");
    Edit(positioner.instance, Offline, EditSessionAction::Commit);
    EXPECT_TRUE(positioner.instance.Download());
    expected.SetText(ParameterIds::message, "CHECKED IN MAY");
    EXPECT_TRUE(std::ranges::equal(device.GetBytes(ParameterIds::message), expected.GetBytes(ParameterIds::message)));

    // The command that writes this limit carries others, which nobody has read before.
    EXPECT_EQ(SetValue(positioner.instance, Online, ParameterIds::vDevDiagParm11, u"5000"), u"");
    Edit(positioner.instance, Online, EditSessionAction::Commit);
    const auto isWritten = [&] { return device.GetNumber(ParameterIds::vDevDiagParm11) == 5000; };
    EXPECT_TRUE(positioner.WaitUntil(isWritten));
    for (std::int32_t id = ParameterIds::vDevDiagParm12; id <= ParameterIds::vDevDiagParm14; ++id)
        EXPECT_EQ(device.GetNumber(id), expected.GetNumber(id)) << id;
    EXPECT_TRUE(positioner.instance.Disconnect());

    const auto file = CreateMemoryStream();
    EXPECT_TRUE(positioner.instance.Save(*file.Get()));
    file->Seek(0, IStream::Origin::Start, nullptr);
    Instance loaded(positioner.frame, PositionerInstance::Create(), u"LOADED");
    ASSERT_TRUE(loaded.Load(*file.Get()));
    EXPECT_TRUE(loaded.Configure());
    EXPECT_EQ(loaded.GetParameters(), positioner.instance.GetParameters());
    EXPECT_THAT(ToUtf8(Print(loaded, OfflineFunction)), HasSubstr("CHECKED IN MAY"));
}
