#include "positioner/methods/DeviceStatus.h"

#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/HARTBuiltInLibrary.h"
#include "device_model/methods/WayBack.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

bool IsSetpointSimulated(CHARTBuiltInLibrary& library)
{
    return library.GetDataSet().GetPrimitiveParameter(vSpSimulated).IsKnown() &&
           library.GetDeviceValue(vSpSimulated) == 1;
}

void ResetFormerFailure(CHARTBuiltInLibrary& library, std::uint8_t alarm)
{
    const CWayBack restoreMasks([&library, masks = library.GetMasks()] { library.GetMasks() = masks; });
    library.GetMasks().ClearStatusMasks();
    library.ValueAssign(lvDiagResetAlarmBit, alarm);
    library.Send(190);
}
