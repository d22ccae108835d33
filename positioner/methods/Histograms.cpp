#include "device_model/IHistogramDataCallback.h"
#include "positioner/methods/DeviceReads.h"
#include "positioner/methods/MethodRows.h"

#include <array>
#include <numeric>

using namespace ParameterIds;

namespace {

/// The device counts how often a value is in each band. It checks 3,000 times an hour.
template <std::size_t BandCount>
struct Histogram
{
    /// The device sends its counters in blocks of four.
    int firstBlock;
    int lastBlock;
    std::int32_t firstCounter;
    std::int32_t firstPercentage;
    float lowest;

    std::array<double, BandCount> Read(CHARTBuiltInLibrary& library) const
    {
        library.GetMasks().ClearStatusMasks();
        for (std::size_t band = 0; band < BandCount; ++band)
            library.ForgetResult(firstPercentage + static_cast<std::int32_t>(band));
        for (int block = firstBlock; block <= lastBlock; ++block)
            ReadSelected(library, 150, lvHistogramIdx, block);
        std::array<double, BandCount> counters{};
        for (std::size_t band = 0; band < BandCount; ++band)
            counters[band] = library.GetDeviceValue(firstCounter + static_cast<std::int32_t>(band));
        return counters;
    }

    /// Shows each band as two points, one at each end.
    void Show(CHARTBuiltInLibrary& library, IHistogramDataCallback& callback,
              const std::array<double, BandCount>& counters) const
    {
        constexpr float bandWidth = 10;
        constexpr float gap = 0.01F;
        const double total = std::accumulate(counters.begin(), counters.end(), 0.0);
        std::array<float, 2 * BandCount> limits{};
        std::array<float, 2 * BandCount> percentages{};
        for (std::size_t band = 0; band < BandCount; ++band) {
            const float lower = lowest + bandWidth * static_cast<float>(band);
            limits[2 * band] = band == 0 ? lower : lower + gap;
            limits[2 * band + 1] = lower + bandWidth;

            const double percentage = total == 0 ? 0 : 100 * counters[band] / total;
            library.StoreResult(firstPercentage + static_cast<std::int32_t>(band), percentage);
            percentages[2 * band] = percentages[2 * band + 1] = static_cast<float>(percentage);
        }
        callback.AddValues(limits, percentages);
    }
};

constexpr Histogram<10> travel = {0, 2, vDevDiagParm20, lvTvlHistogramPercent00, 0};
constexpr Histogram<13> temperature = {3, 6, vDevDiagParm2A, lvTempHistogramPercent00, -40};

void ReadTravelHistogram(CHARTBuiltInLibrary& library, IHistogramDataCallback& callback)
{
    travel.Show(library, callback, travel.Read(library));
}

void ReadTemperatureHistogram(CHARTBuiltInLibrary& library, IHistogramDataCallback& callback)
{
    constexpr int countsInAnHour = 3'000;
    for (std::int32_t id = lvTempHistogramTime00; id <= lvTempHistogramTime0C; ++id)
        library.ForgetResult(id);
    const auto counters = temperature.Read(library);
    for (std::size_t band = 0; band < counters.size(); ++band)
        library.StoreResult(lvTempHistogramTime00 + static_cast<std::int32_t>(band), counters[band] / countsInAnHour);
    temperature.Show(library, callback, counters);
}

constexpr MethodDefinition rows[] = {
    Method(u"fTvlHistogram", nullptr, {.readHistogram = ReadTravelHistogram}),
    Method(u"fTempHistogram", nullptr, {.readHistogram = ReadTemperatureHistogram}),
};

} // namespace

constinit const MethodTable histogramMethods = rows;
