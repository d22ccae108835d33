/*
 * Collects wear and dwell times of the valve in the object, and moves them to the device's
 * parameters in batches. Follow and FollowTemperature only add to the members. Store then
 * transfers whole units and leaves the remainders for its next call, so frequent storing loses
 * nothing.
 */
#include "frame/positioner/UsageCounters.h"

#include "positioner/ParameterIds.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

using namespace std::chrono_literals;

/// Histograms count 3,000 ticks an hour, so each takes this long.
constexpr std::chrono::milliseconds histogramTick = 1200ms;

/// A valve counts as open or closed this close to the end of its travel.
constexpr double countedEnd = 0.1;

// This is the travel in percent that makes one count, so a full stroke of 100 percent adds 4,000.
constexpr double travelUnit = 0.025;

// Values beyond the ends fall into the first or last band. From -40 with 13 bands, 24 degrees give
// 6.4 and so band 6. The clamp must come before the cast, as a negative double doesn't fit an
// unsigned type.
std::size_t FindBand(double value, double lowerEnd, std::size_t bands)
{
    constexpr double width = 10;
    return static_cast<std::size_t>(std::clamp((value - lowerEnd) / width, 0.0, static_cast<double>(bands - 1)));
}

/// Adds the whole units to the parameter and keeps the rest.
void Add(double& counted, DeviceMemory& memory, std::int32_t id)
{
    const double whole = std::floor(counted);
    if (whole == 0)
        return;
    counted -= whole;
    memory.SetNumber(id, memory.GetNumber(id) + whole);
}

} // namespace

UsageCounters::DeadBands UsageCounters::ReadDeadBands(const DeviceMemory& memory)
{
    return {memory.GetValue(ParameterIds::vDevDiagParm00), memory.GetValue(ParameterIds::vDevDiagParm01)};
}

void UsageCounters::Follow(double position, bool isMoving, std::chrono::milliseconds duration,
                           const DeadBands& deadBands)
{
    m_travelTimes[FindBand(position, 0, m_travelTimes.size())] += duration;

    const double distance = std::abs(position - m_lastPosition);
    // The reference stays put until the dead band is exceeded, so slow creeping still adds up.
    // With a dead band of 0.5, three steps of 0.2 count together as 0.6.
    if (distance > deadBands.travel) {
        m_counted[Travel] += distance / travelUnit;
        m_lastPosition = position;
    }
    if (m_turns.HasTurned(position, deadBands.cycles))
        ++m_counted[Cycles];

    // Counts only the change from false to true. The flags start as false, so a valve that is
    // closed at the first call counts as one closing.
    const auto countStart = [&](bool isNow, bool& wasBefore, Counter counter) {
        if (!std::exchange(wasBefore, isNow) && isNow)
            ++m_counted[counter];
    };
    countStart(isMoving, m_wasMoving, Operations);
    countStart(position >= 100 - countedEnd, m_wasOpen, FullOpenings);
    countStart(position <= countedEnd, m_wasClosed, FullClosings);
}

void UsageCounters::FollowTemperature(double celsius, std::chrono::milliseconds duration)
{
    m_temperatureTimes[FindBand(celsius, -40, m_temperatureTimes.size())] += duration;
}

void UsageCounters::Store(DeviceMemory& memory)
{
    // The order of Counter must match the consecutive parameter IDs, as the index is the offset.
    for (std::size_t i = 0; i < m_counted.size(); ++i)
        Add(m_counted[i], memory, ParameterIds::vDevDiagParm18 + static_cast<std::int32_t>(i));
    StoreHistogram(m_travelTimes, memory, ParameterIds::vDevDiagParm20);
    StoreHistogram(m_temperatureTimes, memory, ParameterIds::vDevDiagParm2A);
}

template <std::size_t Bands>
void UsageCounters::StoreHistogram(Histogram<Bands>& histogram, DeviceMemory& memory, std::int32_t firstId)
{
    for (std::size_t band = 0; band < Bands; ++band) {
        // The division drops the fraction: 3,000 ms give 2 ticks, and 600 ms stay in the band.
        const auto ticks = histogram[band] / histogramTick;
        if (ticks == 0)
            continue;
        histogram[band] %= histogramTick;
        const std::int32_t id = firstId + static_cast<std::int32_t>(band);
        memory.SetNumber(id, memory.GetNumber(id) + static_cast<double>(ticks));
    }
}
