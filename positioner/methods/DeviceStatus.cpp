#include "positioner/methods/DeviceStatus.h"

#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/HARTBuiltInLibrary.h"
#include "positioner/ParameterIds.h"

using namespace ParameterIds;

bool IsSetpointSimulated(CHARTBuiltInLibrary& library)
{
    return library.GetDataSet().GetPrimitiveParameter(vSpSimulated).IsKnown() &&
           library.GetDeviceValue(vSpSimulated) == 1;
}
