#include "positioner/DeviceModelServicesInitializer.h"

#include "device_model/IDeviceModel.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/services/IIdentificationService.h"
#include "device_model/services/ITransferService.h"
#include "positioner/ParameterIds.h"

namespace {

using namespace ParameterIds;

constexpr std::int32_t uploadedParameters[] = {
    tag,
    primary_variable_code,
    secondary_variable_code,
    tertiary_variable_code,
    quaternary_variable_code,
    longTag,
    date,
    message,
    descriptor,
};

constexpr std::int32_t downloadedParameters[] = {tag, longTag, date, message, descriptor};

constexpr DeviceIdentification expectedDevice = {.manufacturer = 180, .deviceType = 11, .deviceRevision = 1};

/// A restart ends the simulation. What the user has just chosen stays, as it is still to be written.
void ForgetSimulatedSetpoint(IVirtualMemory& online)
{
    online.GetPrimitiveParameter(vSpSimulated).GetValueWrapper().Forget();
    online.Notify(UpdateCode::ValueRefreshed, vSpSimulated);
}

} // namespace

void CDeviceModelServicesInitializer::Initialize()
{
    for (const std::int32_t id : uploadedParameters)
        m_model.GetUploadService().AddParameter(id);
    for (const std::int32_t id : downloadedParameters)
        m_model.GetDownloadService().AddParameter(id);
    m_model.GetDownloadService().SetNameParameter(tag);
    m_model.GetIdentificationService().SetExpectedIdentification(expectedDevice);
    m_model.GetIdentificationService().SetRestartHandler(
        [&online = m_model.GetParameters().GetVirtualMemory(DataSetId::Online)] { ForgetSimulatedSetpoint(online); });
}
