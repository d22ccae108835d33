#pragma once

#include "frame/positioner/DeviceMemory.h"

/// Returns the memory of a positioner that has worked on a healthy valve for some time.
const DeviceMemory& GetStartValues();
