/*
 * Describes the status bytes used to simulate device states, with one row for a byte and one list
 * entry for a bit that can be chosen. Full bytes share AllBits, and the others list their own
 * masks.
 */
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

// A list without a mask offers no entry for that bit: lvChkSimDevStatus leaves out 0x10, 0x20 and
// 0x40, so its entries add up to 0x8F. For lvChkSimDevSpecStatus3 the sum is 0xF1. Give a new bit
// its mask here and a text under the matching decimal key.
constexpr ParameterDefinition rows[] = {
    {336, u"lvChkSimDevStatus", BitEnum8, ReadWrite, {.values = Bits<0x01, 0x02, 0x04, 0x08, 0x80>}},
    {337, u"lvChkSimDevSpecStatus0", BitEnum8, ReadWrite, {.values = AllBits}},
    {338, u"lvChkSimDevSpecStatus1", BitEnum8, ReadWrite, {.values = AllBits}},
    {339, u"lvChkSimDevSpecStatus2", BitEnum8, ReadWrite, {.values = AllBits}},
    {340, u"lvChkSimDevSpecStatus3", BitEnum8, ReadWrite, {.values = Bits<0x01, 0x10, 0x20, 0x40, 0x80>}},
    {341, u"lvChkSimDevSpecStatus4", BitEnum8, ReadWrite, {.values = AllBits}},
    {342, u"lvChkSimDevSpecStatus5", BitEnum8, ReadWrite, {.values = Bits<0x01, 0x02>}},
    {343, u"lvChkExtendedFldDevStatus", BitEnum8, ReadWrite, {.values = Bits<0x01, 0x02, 0x04, 0x08, 0x10, 0x20>}},
    {344, u"lvChkSimDevOperatingMode", BitEnum8, ReadWrite, {.values = AllBits}},
    {345, u"lvChkStandardizedStatus0", BitEnum8, ReadWrite, {.values = Bits<0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40>}},
    {346, u"lvChkStandardizedStatus1", BitEnum8, ReadWrite, {.values = Bits<0x01, 0x02, 0x04, 0x08>, .help = u""}},
};

} // namespace

constinit const ParameterTable statusSimulation = rows;
