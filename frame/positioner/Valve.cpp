/*
 * Moves a stem at a speed that depends on its distance from the target and on the faults, and adds
 * the sensor's drift only when the position is read. GetSpeed needs m_isMoving from the previous
 * step, so Move updates it afterwards.
 */
#include "frame/positioner/Valve.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double slowestSpeed = 0.05;
/// An unstable valve overshoots by this much.
constexpr double huntingDistance = 2;

} // namespace

void Valve::Move(double target, double seconds)
{
    const double speed = GetSpeed(target);
    const double next = std::clamp(m_stem + speed * seconds, m_faults.lowerStop, m_faults.upperStop);
    // A stem that pushes against a stop doesn't count as moving.
    m_isMoving = std::abs(speed) >= slowestSpeed && next != m_stem;
    if (m_isMoving)
        m_stem = next;
}

double Valve::GetSpeed(double target)
{
    if (!m_faults.hasAir)
        return -m_faults.closingSpeed;

    if (m_faults.isUnstable) {
        const double aim = std::clamp(target + m_huntingSide * huntingDistance, m_faults.lowerStop, m_faults.upperStop);
        // The aim is limited to the stops, else a stem at a stop would never reach it and turn
        // back.
        if ((aim - m_stem) * m_huntingSide <= 0)
            m_huntingSide = -m_huntingSide;
        return m_huntingSide > 0 ? m_faults.openingSpeed : -m_faults.closingSpeed;
    }

    const double error = target - m_stem;
    // A resting stem needs a larger error to start than a moving one needs to go on, if stiction
    // exceeds friction.
    if (std::abs(error) <= (m_isMoving ? m_faults.friction : m_faults.stiction))
        return 0;
    // The controller slows down over the last second of the way.
    return std::clamp(error - std::copysign(m_faults.friction, error), -m_faults.closingSpeed, m_faults.openingSpeed);
}

double Valve::GetPosition() const
{
    return m_stem + m_faults.zeroDrift * (1 - m_stem / 100) + m_faults.endDrift * m_stem / 100;
}
