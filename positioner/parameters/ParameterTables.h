#pragma once

#include "device_model/ParameterDefinition.h"

#include <span>

using ParameterTable = std::span<const ParameterDefinition>;

/// Every HART device has these parameters.
extern const ParameterTable standardHartParameters;

// These are the device's own parameters. A stored instance holds their values in this order, so never reorder tables or
// rows.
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

// These lead to the parameters by numbers, or show pictures.
extern const std::span<const GroupDefinition> collections;
extern const std::span<const GroupDefinition> arrays;
extern const std::span<const ImageDefinition> images;
