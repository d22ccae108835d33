#include "device_model/services/IObserveService.h"
#include "platform/text/Utf8.h"
#include "tests/device_model/services/DeviceModelFixture.h"

using namespace SmallDevice;

using ObserveServiceTests = DeviceModelFixture;

TEST_F(ObserveServiceTests, DescribesWhatTheUserObserves)
{
    IObserveService& observation = model.GetObserveService();
    for (const std::int32_t id : std::vector<std::int32_t>{Name, First, 4711, First, Second})
        observation.AddObservedParameter(id);
    observation.RemoveObservedParameter(Second);
    observation.RemoveObservedParameter(Second);
    EXPECT_EQ(instance.TakeEvents("note 1700").size(), 5U) << "one for each change";

    const std::string document = ToUtf8(observation.GetObserveUIParams());
    EXPECT_NE(document.find("<ObserveUIParams><Parameter parameterID=\"17\" name=\"Name\" label=\"##Name_Label\" "
                            "unit=\"\"/><Parameter parameterID=\"10\""),
              std::string::npos)
        << document;
}
