#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <variant>

/// A value whose kind is settled only between the one who gives it and the one who takes it.
using Variant = std::variant<std::monostate, Text, bool, std::int8_t, std::uint8_t, std::int16_t, std::uint16_t,
                             std::int32_t, std::uint32_t, std::int64_t, std::uint64_t, float, double>;
