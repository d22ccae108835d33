#pragma once

#include "device_model/methods/MethodDefinition.h"

#include <span>

using MethodTable = std::span<const MethodDefinition>;

extern const MethodTable loopMethods;
extern const MethodTable counterMethods;

inline constexpr const MethodTable* deviceMethods[] = {
    &loopMethods,
    &counterMethods,
};
