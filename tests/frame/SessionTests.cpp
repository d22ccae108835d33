#include "frame/HartChannel.h"
#include "frame/Session.h"
#include "platform/files/Paths.h"
#include "platform/threads/Apartment.h"

#include <gmock/gmock.h>
#include <sstream>

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

struct SilentDevice : IHartDevice
{
    HartReply Execute(std::uint8_t, std::span<const std::uint8_t>) override { return {}; }
};

class SessionTests : public testing::Test
{
protected:
    bool Run(const std::filesystem::path& driver, ComPtr<IFdtCommunication> channel)
    {
        static const char programPlace = 0;
        const std::filesystem::path folder = GetModulePath(&programPlace).parent_path();
        return Session(folder / driver, std::move(channel), m_output).Run();
    }

    const Threading::ApartmentScope m_apartment;
    SilentDevice m_device;
    std::ostringstream m_output;
};

TEST_F(SessionTests, LeadsADriverThroughItsLife)
{
    EXPECT_TRUE(Run(TEST_DRIVER, MakeCom<HartChannel>(m_device)));
    EXPECT_THAT(m_output.str(), AllOf(HasSubstr("  Test.Driver.1\n"), HasSubstr("  50 % Reading\n"),
                                      EndsWith("Compare the two instances\n  Nothing was lost.\n")));
}

TEST_F(SessionTests, SaysWhichStepHasFailedAndWhy)
{
    EXPECT_FALSE(Run(TEST_DRIVER, nullptr));
    EXPECT_THAT(m_output.str(), EndsWith("Connect it to the device\n"
                                         "  This has failed: The driver refuses the channel to the device.\n"));

    EXPECT_FALSE(Run("missing.so", nullptr));
    EXPECT_THAT(m_output.str(), HasSubstr("missing.so: cannot open shared object file"));
}

} // namespace
