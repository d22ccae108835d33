#include "positioner/commands/CommandRows.h"

namespace {

using namespace ParameterIds;
using namespace ResponseCodes;

/// Lists a part of the status map. It begins with the number of the first entry and the number of entries. Each byte
/// holds two entries, with the later one in the high bits.
template <std::uint8_t First, std::uint8_t Count>
constexpr auto entries = [] {
    ItemArray<2 + Count> items{Constant(First), Constant(Count)};
    for (std::int32_t i = 0; i < Count; i += 2) {
        items[2 + i] = {statusmap_variable_000 + First + i + 1, 0xF0};
        items[3 + i] = {statusmap_variable_000 + First + i, 0x0F};
    }
    return items;
}();

constexpr TransactionItems firstEntries = entries<0, 48>;
constexpr TransactionItems otherEntries = entries<48, 40>;

constexpr CommandDefinition rows[] = {
    {{523,
      {{{firstEntries.first(2), firstEntries}, {otherEntries.first(2), otherEntries}}},
      Codes<success, tooFewBytes, setToNearestValue>},
     {CommandUse::Read, CommandUse::Read}},
    {{524,
      {{{firstEntries, firstEntries}, {otherEntries, otherEntries}}},
      DelayableCodes<success, invalidSelection, tooFewBytes, deviceSpecificError, writeProtected, setToNearestValue,
                     invalidStatusMap, accessRestricted, busy>},
     {CommandUse::Write, CommandUse::Write}},
    Execute(525, {}, DelayableCodes<success, deviceSpecificError, writeProtected, accessRestricted, busy>),
    Execute(526, Items<status_simulate_mode>,
            DelayableCodes<success, invalidSelection, tooFewBytes, deviceSpecificError, writeProtected,
                           accessRestricted, busy>),
    Execute(527, Items<simulate_bit_index, simulate_bit_value>,
            DelayableCodes<success, invalidSelection, tooFewBytes, accessRestricted, busy>),
};

} // namespace

constinit const CommandTable statusMapCommands = rows;
