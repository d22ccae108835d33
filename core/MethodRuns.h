#pragma once

#include "platform/text/Text.h"

class CDeviceWorker;

/// Has the worker run a device method. Answers whether it will; the control hears of the end in any case.
bool RunMethodByName(CDeviceWorker& worker, const Text& controlKey, const Text& methodName);
