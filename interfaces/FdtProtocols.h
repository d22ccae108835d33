#pragma once

#include <string_view>

/// These are the ids of protocols. Their letter case doesn't matter.
namespace Fdt {

constexpr std::u16string_view HartProtocol = u"036D1498-387B-11D4-86E1-00E0987270B9";
constexpr std::u16string_view ProfibusProtocol = u"036D1499-387B-11D4-86E1-00E0987270B9";

} // namespace Fdt
