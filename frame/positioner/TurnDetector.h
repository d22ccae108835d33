#pragma once

#include <cmath>

/// Detects when a movement turns back by more than a dead band.
class TurnDetector
{
public:
    explicit TurnDetector(double position) : m_extreme(position) {}

    bool HasTurned(double position, double deadBand)
    {
        const double distance = position - m_extreme;
        if (distance * m_direction > 0) {
            m_extreme = position;
            return false;
        }
        if (std::abs(distance) <= deadBand)
            return false;
        const bool isTurn = m_direction != 0;
        m_direction = distance > 0 ? 1 : -1;
        m_extreme = position;
        return isTurn;
    }

private:
    double m_extreme;
    /// It is 0 until the first movement.
    int m_direction = 0;
};
