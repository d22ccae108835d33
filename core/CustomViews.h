#pragma once

#include <cstdint>

class CDeviceWorker;
class IDeviceModel;

/// Has the worker read what the view shows of the device besides parameters: a histogram or a log. The view gets a
/// document in any case, an empty one when nothing could be read. Nothing happens for other views.
void QueueRefreshCustomView(CDeviceWorker& worker, std::int32_t viewId);

/// Reads what the view says of a histogram into the online data set. Nothing happens for other views. Throws what has
/// failed.
void ReadHistogram(IDeviceModel& model, std::int32_t viewId);
