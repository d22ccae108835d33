#pragma once

#include "frame/positioner/DeviceMemory.h"
#include "frame/positioner/TurnDetector.h"

#include <array>
#include <chrono>
#include <cstddef>

/// Counts the travel of the valve, its turns, starts and arrivals at both ends. Also records how long the valve is at
/// each position and at each temperature.
class UsageCounters
{
public:
    explicit UsageCounters(double position) : m_lastPosition(position), m_turns(position) {}

    /// Movements that are smaller than these don't count. Both are in percent.
    struct DeadBands
    {
        double travel;
        double cycles;
    };
    static DeadBands ReadDeadBands(const DeviceMemory& memory);

    void Follow(double position, bool isMoving, std::chrono::milliseconds duration, const DeadBands& deadBands);
    void FollowTemperature(double celsius, std::chrono::milliseconds duration);

    /// Adds what was counted since the last call.
    void Store(DeviceMemory& memory);

private:
    /// Numbers the counters in the order of their parameters.
    enum Counter
    {
        Travel,
        Cycles,
        Operations,
        FullOpenings,
        FullClosings,
        CounterCount,
    };
    template <std::size_t Bands>
    using Histogram = std::array<std::chrono::milliseconds, Bands>;

    template <std::size_t Bands>
    static void StoreHistogram(Histogram<Bands>& histogram, DeviceMemory& memory, std::int32_t firstId);

    double m_lastPosition;
    TurnDetector m_turns;
    bool m_wasMoving = false;
    bool m_wasOpen = false;
    bool m_wasClosed = false;

    std::array<double, CounterCount> m_counted{};
    Histogram<10> m_travelTimes{};
    Histogram<13> m_temperatureTimes{};
};
