#pragma once

#include "platform/text/Text.h"

class CDeviceWorker;

/// Makes the worker run a device method. Returns whether it will; the control is notified of the end in any case.
bool RunMethodByName(CDeviceWorker& worker, const Text& controlKey, const Text& methodName);
/// The one that runs, or waits for its turn.
void CancelMethod(CDeviceWorker& worker);
