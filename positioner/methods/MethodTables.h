#pragma once

#include "device_model/methods/MethodDefinition.h"

#include <span>

using MethodTable = std::span<const MethodDefinition>;

extern const MethodTable loopMethods;
extern const MethodTable counterMethods;
extern const MethodTable partialStrokeMethods;
extern const MethodTable stepTestMethods;
extern const MethodTable valveTraceMethods;

inline constexpr const MethodTable* deviceMethods[] = {
    &loopMethods, &counterMethods, &partialStrokeMethods, &stepTestMethods, &valveTraceMethods,
};
