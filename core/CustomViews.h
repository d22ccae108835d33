#pragma once

#include <cstdint>

class CDeviceWorker;

/// Has the worker read what the view shows of the device besides parameters: a histogram or a log. The view gets a
/// document in any case, an empty one when nothing could be read. Nothing happens for other views.
void QueueRefreshCustomView(CDeviceWorker& worker, std::int32_t viewId);
