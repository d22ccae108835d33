#pragma once

#include "frame/positioner/DeviceMemory.h"

#include <chrono>

/// The valve in its pipe. A process controller moves the loop current slowly up and down around 12 mA, and the valve
/// follows it. All begins at 50 % with no deviation.
class ValveModel
{
public:
    ValveModel();

    /// Brings the process values to the present time. Those that a master has fixed stay.
    void Update(DeviceMemory& memory, bool isCurrentFixed);

private:
    const std::chrono::milliseconds m_start;
    std::chrono::milliseconds m_lastUpdate;
    double m_position = 50;
};
