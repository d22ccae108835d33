#pragma once

#include "frame/positioner/DeviceMemory.h"

// The device's logs. Each brings the record that its index parameter names into the parameters of one record, and
// answers whether there is such a record.

bool LoadTestRecord(DeviceMemory& memory);
bool LoadLogEntry(DeviceMemory& memory);
