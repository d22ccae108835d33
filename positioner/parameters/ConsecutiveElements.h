#pragma once

#include "device_model/ParameterDefinition.h"
#include "positioner/parameters/NumberedKey.h"

#include <array>
#include <cstdint>
#include <utility>

/// Lists the elements 0, 1, 2 and so on of an array. Their parameters have consecutive ids.
template <std::int32_t FirstId, std::int32_t Count>
inline constexpr auto Elements = []<std::int32_t... Index>(std::integer_sequence<std::int32_t, Index...>) {
    return std::array{GroupMember{Index, FirstId + Index}...};
}(std::make_integer_sequence<std::int32_t, Count>());

/// Does the same for elements with texts.
template <std::int32_t FirstId, std::int32_t Count>
inline constexpr auto DescribedElements = []<std::int32_t... Index>(std::integer_sequence<std::int32_t, Index...>) {
    return std::array{GroupMember{Index, FirstId + Index, NumberedKey<u"*_", Index, u"_Descr">,
                                  NumberedKey<u"*_", Index, u"_Help">}...};
}(std::make_integer_sequence<std::int32_t, Count>());
