#pragma once

#include <cstdint>

class CDeviceWorker;
class IDeviceModel;

/// Makes the worker read the histogram or the log that the view shows. The view always gets a document, even when
/// nothing could be read. Does nothing for other views.
void QueueRefreshCustomView(CDeviceWorker& worker, std::int32_t viewId);
/// Does the same for the view whose contents the method resets. Does nothing for other methods.
void QueueRefreshAfterReset(CDeviceWorker& worker, std::int32_t methodId);

/// Reads the histogram that the view shows into the online data set. Does nothing for other views. Throws when the
/// device can't be read.
void ReadHistogram(IDeviceModel& model, std::int32_t viewId);
