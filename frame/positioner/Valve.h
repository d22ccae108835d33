#pragma once

#include "frame/positioner/DeviceFaults.h"

/// The stem of the valve and the air that moves it. Positions are percent of the travel; the valve begins half open.
class Valve
{
public:
    /// The faults must outlive the valve.
    explicit Valve(const DeviceFaults& faults) : m_faults(faults) {}

    /// Drives towards the target for so many seconds. Steps must be short, as the speed follows the distance.
    void Move(double target, double seconds);

    bool IsMoving() const { return m_isMoving; }
    /// As the sensor tells it.
    double GetPosition() const;

private:
    double GetSpeed(double target);

    const DeviceFaults& m_faults;
    double m_stem = 50;
    bool m_isMoving = false;
    /// On which side of the target an unstable valve will turn.
    double m_huntingSide = 1;
};
