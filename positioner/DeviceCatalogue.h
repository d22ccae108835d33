#pragma once

#include <memory>
#include <vector>

class IDeviceModel;
class IInitializer;

/// All that makes a device model the model of this positioner, in the order in which it must run. The model must
/// outlive the initializers.
std::vector<std::unique_ptr<IInitializer>> CreateInitializers(IDeviceModel& model);
