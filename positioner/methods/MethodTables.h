#pragma once

#include "device_model/methods/MethodDefinition.h"

#include <span>

using MethodTable = std::span<const MethodDefinition>;

extern const MethodTable loopMethods;
extern const MethodTable counterMethods;
extern const MethodTable alarmMethods;
extern const MethodTable simulationMethods;
extern const MethodTable statusMapMethods;
extern const MethodTable calibrationMethods;
extern const MethodTable restartMethods;
extern const MethodTable partialStrokeMethods;
extern const MethodTable stepTestMethods;
extern const MethodTable valveTraceMethods;
extern const MethodTable histogramMethods;
extern const MethodTable deviceLogMethods;
extern const MethodTable pstReaderMethods;

inline constexpr const MethodTable* deviceMethods[] = {
    &loopMethods,        &counterMethods,   &alarmMethods,         &simulationMethods, &statusMapMethods,
    &calibrationMethods, &restartMethods,   &partialStrokeMethods, &stepTestMethods,   &valveTraceMethods,
    &histogramMethods,   &deviceLogMethods, &pstReaderMethods,
};
