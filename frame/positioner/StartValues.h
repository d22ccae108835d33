#pragma once

#include "frame/positioner/DeviceMemory.h"

/// What a positioner holds that has worked on a healthy valve for some time.
const DeviceMemory& GetStartValues();
