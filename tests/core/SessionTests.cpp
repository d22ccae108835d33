#include "frame/FastClock.h"
#include "frame/Session.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "platform/files/Paths.h"
#include "platform/threads/Apartment.h"
#include "positioner/ParameterIds.h"
#include "tests/core/TestMachine.h"

#include <gmock/gmock.h>
#include <sstream>

using namespace testing;

namespace {

/// The whole road through the library as it is installed, with nothing linked in.
class SessionTests : public Test
{
protected:
    bool Run(const std::filesystem::path& driver = "libVarnetZorvikQ50.so")
    {
        TestMachine();
        const std::filesystem::path folder = GetModulePath(reinterpret_cast<const void*>(&TestMachine)).parent_path();
        return Session(folder / driver, m_channel, m_clock, m_output).Run();
    }

private:
    FastClock m_clock;
    const Threading::ApartmentScope m_apartment;

protected:
    SimulatedPositioner m_device;
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_device);
    std::ostringstream m_output;
};

} // namespace

TEST_F(SessionTests, EngineerSetsUpThePositioner)
{
    EXPECT_TRUE(Run()) << m_output.str();
    EXPECT_EQ(m_device.GetMemory().GetNumber(ParameterIds::vDevDiagParm11), 5000);
    EXPECT_THAT(m_output.str(),
                AllOf(ContainsRegex("Temperature +24\\.[0-9] °C"), HasSubstr("Message = CHECKED IN MAY"),
                      HasSubstr("Calibration Completed"), ContainsRegex("Result +1.Passed."),
                      HasSubstr("Nothing was lost."), Not(HasSubstr("##"))));
    EXPECT_TRUE(m_device.IsInService());
}

TEST_F(SessionTests, EngineerHearsOfTheWrongDevice)
{
    m_device.GetMemory().SetNumber(DeviceMemory::GetId(u"device_type"), 12);
    EXPECT_FALSE(Run());
    EXPECT_THAT(m_output.str(), AllOf(HasSubstr("It is another device"), HasSubstr("Another device is connected.")));
}

TEST_F(SessionTests, EngineerHearsOfAMissingDriver)
{
    EXPECT_FALSE(Run("missing.so"));
    EXPECT_THAT(m_output.str(), HasSubstr("missing.so: cannot open shared object file"));
}
