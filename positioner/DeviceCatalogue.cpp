#include "positioner/DeviceCatalogue.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModel.h"
#include "device_model/IParameters.h"
#include "device_model/services/IHARTCommunication.h"
#include "positioner/CommandInitializer.h"
#include "positioner/DeviceModelServicesInitializer.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/MenuInitializer.h"
#include "positioner/MethodInitializer.h"

std::vector<std::unique_ptr<IInitializer>> CreateInitializers(IDeviceModel& model)
{
    IParameters& parameters = model.GetParameters();
    ICommandBasedCommunication& communication = model.GetCommunicationService();

    std::vector<std::unique_ptr<IInitializer>> initializers;
    initializers.push_back(std::make_unique<CHARTParameterInitializer>(parameters.GetVirtualMemory(DataSetId::Online),
                                                                       &model.GetCommonServices()));
    // The first data set has already registered the names of the parameters.
    initializers.push_back(
        std::make_unique<CHARTParameterInitializer>(parameters.GetVirtualMemory(DataSetId::Offline), nullptr));
    initializers.push_back(
        std::make_unique<CCommandInitializer>(communication.GetCommandAssembler(), communication.GetCommandSelector()));
    initializers.push_back(std::make_unique<CDeviceModelServicesInitializer>(model));
    initializers.push_back(std::make_unique<CMethodInitializer>(model.GetMethodEnvironment()));
    initializers.push_back(
        std::make_unique<CMenuInitializer>(model.GetMenuBuilder(), model.GetCommonServices().GetNameLookup()));
    return initializers;
}
