#include "frame/positioner/SimulatedPositioner.h"
#include "platform/files/Paths.h"
#include "runtime/Settings.h"

#include <gtest/gtest.h>

TEST(InstalledSettingsTests, DeviceTakesTheInstalledFactoryDefaultGuard)
{
    static constexpr char here = 0;
    const Settings settings = ReadSettings(CombinePath(GetModuleDirectory(&here), u"XML/DTMSettings.xml"));
    EXPECT_EQ(settings.factoryDefaultGuard, SimulatedPositioner::factoryDefaultGuard);
}
