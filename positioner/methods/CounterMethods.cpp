#include "positioner/methods/DeviceReads.h"
#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// Numbers what the device can reset. The numbers below the histograms are counters, and also select the counter to
/// read.
enum Recording : std::uint8_t
{
    AccumulatedTravel = 0,
    Cycles = 1,
    Operations = 2,
    FullOpenings = 3,
    FullClosings = 4,
    TravelHistogram = 240,
    TemperatureHistogram = 241,
};

template <Recording recording>
void Reset(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fDiagResetCount_1"});
    library.GetMasks().ClearStatusMasks();
    library.ValueAssign(vDevDiagParm51, recording);
    const CommandStatus status = library.Send(180);
    if (status.responseCode == ResponseCodes::writeProtected.code)
        library.AbortWith(TextKey{u"fDiagResetCount_2"});
    library.AbortIfRefused(180, status);
    if constexpr (recording < TravelHistogram)
        library.ReadElements(159, lvDevDiagCntIdx, {recording, recording});
}

void ReadCounters(CHARTBuiltInLibrary& library)
{
    library.GetMasks().ClearStatusMasks();
    library.PutMessage(TextKey{u"fReadDiagVariables_1"});
    library.DelayTime(1s);
    for (int counter = 0; counter <= 5; ++counter)
        ReadSelected(library, 159, lvDevDiagCntIdx, counter);
    Read(library, 95);
    library.PutMessage(TextKey{u"fReadDiagVariables_2"});
    library.DelayTime(1s);
}

constexpr MethodDefinition rows[] = {
    Method(u"fReadDiagVariables", ReadCounters),
    Method(u"fTvlAcumReset", Reset<AccumulatedTravel>),
    Method(u"fCycleCntReset", Reset<Cycles>),
    Method(u"fOperCntReset", Reset<Operations>),
    Method(u"fFullOpCntReset", Reset<FullOpenings>),
    Method(u"fFullClCntReset", Reset<FullClosings>),
    Method(u"fTravelHistogramReset", Reset<TravelHistogram>),
    Method(u"fTempHistogramReset", Reset<TemperatureHistogram>),
};

} // namespace

constinit const MethodTable counterMethods = rows;
