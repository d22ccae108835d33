#include "frame/UserInterface.h"
#include "platform/com/Stream.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <gmock/gmock.h>
#include <map>

using namespace testing;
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
                    expected.SetText(id, id == longTag && text.empty() ? std::string(32, ' ') : text);
                }
                EXPECT_TRUE(stored.Apply());
            }
            Instance loaded(positioner.frame, PositionerInstance::Create(), u"LOADED");
            if (isLoaded) {
                const auto file = CreateMemoryStream();
                EXPECT_TRUE(positioner.instance.Disconnect());
                EXPECT_TRUE(positioner.instance.Save(*file.Get()));
                file->Seek(0, IStream::Origin::Start, nullptr);
                ASSERT_TRUE(loaded.Load(*file.Get()) && loaded.Configure() && loaded.Connect(positioner.channel.Get()));
            }
            Instance& instance = isLoaded ? loaded : positioner.instance;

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
