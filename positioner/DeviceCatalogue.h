#pragma once

#include <memory>
#include <vector>

class IDeviceModel;
class IInitializer;

/// Creates the initializers that turn a device model into that of this positioner, in the order in which they must run.
/// The model must outlive the initializers.
std::vector<std::unique_ptr<IInitializer>> CreateInitializers(IDeviceModel& model);
