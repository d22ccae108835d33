#include "positioner/methods/DeviceStatus.h"

#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/HARTBuiltInLibrary.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

bool IsSetpointSimulated(const IVirtualMemory& online)
{
    const CPrimitiveParameter& simulation = online.GetPrimitiveParameter(vSpSimulated);
    return simulation.IsKnown() && simulation.GetValueWrapper().GetDouble(ImageView::Stored) == 1;
}

bool IsSetpointSimulated(CHARTBuiltInLibrary& library)
{
    return IsSetpointSimulated(library.GetDataSet());
}

void ResetFormerFailure(CHARTBuiltInLibrary& library, std::uint8_t alarm)
{
    const auto clearedMasks = library.ClearStatusMasks();
    library.ValueAssign(lvDiagResetAlarmBit, alarm);
    library.Send(190);
}
