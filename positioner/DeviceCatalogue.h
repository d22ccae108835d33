#pragma once

#include <memory>
#include <vector>

class IDeviceModel;
class IInitializer;

/// Creates the initializers that fill the device model for this positioner, in the order in which they must run. The
/// model must outlive them.
std::vector<std::unique_ptr<IInitializer>> CreateInitializers(IDeviceModel& model);
