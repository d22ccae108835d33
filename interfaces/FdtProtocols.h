#pragma once

#include <string_view>

/// The ids of protocols. Their letter case doesn't count.
namespace Fdt {

constexpr std::u16string_view HartProtocol = u"036D1498-387B-11D4-86E1-00E0987270B9";
constexpr std::u16string_view ProfibusProtocol = u"036D1499-387B-11D4-86E1-00E0987270B9";

} // namespace Fdt
