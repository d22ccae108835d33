#include "device_model/services/ChangedValues.h"
#include "tests/device_model/services/DeviceModelFixture.h"

using namespace SmallDevice;

class ChangedValuesTests : public DeviceModelFixture
{
};

TEST_F(ChangedValuesTests, LeaveWhatTheUserTypesMeanwhile)
{
    IVirtualMemory& memory = GetMemory(DataSetId::Online);
    SetValue(First, 30);
    SetValue(Second, 40);
    memory.ApplyEdit();
    SetValue(Second, 41);
    SetValue(Unit, 50);
    {
        const CChangedValues changedValues(memory, First);
        communication.ReadParameter(First);
        communication.ReadParameter(Unit);
        EXPECT_EQ(GetValue(First), 1U);
        SetValue(First, 31);
    }
    EXPECT_EQ(GetValue(First), 30U);
    EXPECT_EQ(GetValue(First, ImageView::Working), 31U);
    EXPECT_EQ(GetValue(Second), 40U);
    EXPECT_EQ(GetValue(Second, ImageView::Working), 41U);
    EXPECT_EQ(GetValue(Unit), 3U) << "a request must not carry the default in its place";
    EXPECT_EQ(GetValue(Unit, ImageView::Working), 50U);
}
