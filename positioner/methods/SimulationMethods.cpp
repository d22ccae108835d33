#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// The response codes of the simulation commands have the same meanings as those of this command.
constexpr std::int32_t writeStatusMap = 524;

/// Numbers the status bytes that a master can simulate. The number also selects the parameter in which the user sets
/// the bits.
enum StatusByte : std::uint8_t
{
    FieldDeviceStatus = 0,
    DeviceStatus0 = 1,
    DeviceStatus1,
    DeviceStatus2,
    DeviceStatus3,
    DeviceStatus4,
    DeviceStatus5,
    ExtendedStatus = 7,
    StandardizedStatus0 = 9,
    StandardizedStatus1,
};

template <StatusByte statusByte>
void SimulateStatus(CHARTBuiltInLibrary& library)
{
    constexpr std::int32_t simulatedStatus = std::int32_t{lvChkSimDevStatus} + statusByte;
    library.GetMasks().ClearStatusMasks();
    library.GetDevVarValue(TextKey{u"fSetSimulationMask_1"}, simulatedStatus);
    const auto bits = static_cast<std::uint8_t>(library.GetValue(simulatedStatus));
    for (int bit = 0; bit < 8; ++bit) {
        library.ValueAssign(simulate_bit_index, 8 * statusByte + bit);
        library.ValueAssign(simulate_bit_value, bits >> bit & 1);
        const std::uint8_t responseCode = library.Send(527).responseCode;
        // The device would refuse the other bits, too.
        if (responseCode == ResponseCodes::accessRestricted.code)
            library.AbortWith(TextKey{u"fSetSimulationMask_2"});
        if (responseCode != 0)
            library.DisplayResponseStatus(writeStatusMap, responseCode);
        library.DelayTime(1s);
    }
}

void SwitchSimulation(CHARTBuiltInLibrary& library, TextKey announcement, int mode)
{
    library.PutMessage(announcement);
    library.DelayTime(2s);
    if (mode != 0) // A simulation hides the status, so it ends even when the window is closed.
        library.ThrowIfCancelled();
    library.GetMasks().ClearStatusMasks();
    library.ValueAssign(status_simulate_mode, mode);
    const std::uint8_t responseCode = library.Send(526).responseCode;
    if (responseCode != 0)
        library.DisplayResponseStatus(writeStatusMap, responseCode);
    if (responseCode == ResponseCodes::writeProtected.code)
        library.AbortWith(TextKey{u"SimulationMode_1"});
    library.DelayTime(1s);
    library.Send(48, 0);
    library.Send(48, 1);
}

void StartSimulation(CHARTBuiltInLibrary& library)
{
    SwitchSimulation(library, TextKey{u"SimulationEnable_1"}, 1);
}

void EndSimulation(CHARTBuiltInLibrary& library)
{
    SwitchSimulation(library, TextKey{u"SimulationDisable_1"}, 0);
}

constexpr MethodDefinition rows[] = {
    Method(u"SimulationEnable", StartSimulation),
    Method(u"SimulationDisable", EndSimulation),
    Method(u"fSetSimDevStatus", SimulateStatus<FieldDeviceStatus>),
    Method(u"fSetSimDevSpecStatus0", SimulateStatus<DeviceStatus0>),
    Method(u"fSetSimDevSpecStatus1", SimulateStatus<DeviceStatus1>),
    Method(u"fSetSimDevSpecStatus2", SimulateStatus<DeviceStatus2>),
    Method(u"fSetSimDevSpecStatus3", SimulateStatus<DeviceStatus3>),
    Method(u"fSetSimDevSpecStatus4", SimulateStatus<DeviceStatus4>),
    Method(u"fSetSimDevSpecStatus5", SimulateStatus<DeviceStatus5>),
    Method(u"fSetExtendedFldDevStatus", SimulateStatus<ExtendedStatus>),
    Method(u"fSetStandardizedStatus0", SimulateStatus<StandardizedStatus0>),
    Method(u"fSetStandardizedStatus1", SimulateStatus<StandardizedStatus1>),
};

} // namespace

constinit const MethodTable simulationMethods = rows;
