#pragma once

#include "device_model/ParameterDefinition.h"

#include <span>

using ParameterTable = std::span<const ParameterDefinition>;

/// What every HART device has.
extern const ParameterTable standardHartParameters;

// The device's own parameters, in the order in which their values lie in a stored instance. Neither tables
// nor rows are ever reordered.
extern const ParameterTable processValues;
extern const ParameterTable alarmEnables;
extern const ParameterTable diagnostics;
extern const ParameterTable partialStrokeTest;
extern const ParameterTable calibration;
extern const ParameterTable controlAndValve;
extern const ParameterTable configuration;
extern const ParameterTable statusSimulation;
extern const ParameterTable histograms;
extern const ParameterTable testMode;
extern const ParameterTable methodVariables;
extern const ParameterTable statusMap;
extern const ParameterTable codeTables;
extern const ParameterTable universalVariables;
extern const ParameterTable deviceStatus;
extern const ParameterTable loopAndRange;

inline constexpr const ParameterTable* deviceParameters[] = {
    &processValues, &alarmEnables,       &diagnostics,  &partialStrokeTest, &calibration,     &controlAndValve,
    &configuration, &statusSimulation,   &histograms,   &testMode,          &methodVariables, &statusMap,
    &codeTables,    &universalVariables, &deviceStatus, &loopAndRange,
};

// What leads to them by number.
extern const std::span<const GroupDefinition> collections;
extern const std::span<const GroupDefinition> arrays;
extern const std::span<const ImageDefinition> images;
