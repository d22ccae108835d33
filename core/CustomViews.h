#pragma once

#include <cstdint>

class CDeviceWorker;
class IDeviceModel;

/// Makes the worker read the histogram or the log that the view shows. The view always gets a document, even when
/// nothing could be read. Does nothing for other views.
void QueueRefreshCustomView(CDeviceWorker& worker, std::int32_t viewId);
/// The same for the view whose contents the method resets, if it is such a method.
void QueueRefreshAfterReset(CDeviceWorker& worker, std::int32_t methodId);

/// Reads what the view says of a histogram into the online data set. Nothing happens for other views. Throws what has
/// failed.
void ReadHistogram(IDeviceModel& model, std::int32_t viewId);
