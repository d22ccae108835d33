#pragma once

#include "frame/positioner/DeviceFaults.h"

/// Simulates the stem of the valve and the air that moves it. Positions are in percent of the travel. The valve starts
/// half open.
class Valve
{
public:
    /// The faults must outlive the valve.
    explicit Valve(const DeviceFaults& faults) : m_faults(faults) {}

    /// Moves towards the target for the given time. Use short steps, as the speed depends on the distance.
    void Move(double target, double seconds);

    bool IsMoving() const { return m_isMoving; }
    /// Returns the position that the sensor measures.
    double GetPosition() const;

private:
    double GetSpeed(double target);

    const DeviceFaults& m_faults;
    double m_stem = 50;
    bool m_isMoving = false;
    /// Says on which side of the target an unstable valve will turn.
    double m_huntingSide = 1;
};
