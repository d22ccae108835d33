#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

constexpr ParameterDefinition rows[] = {
    {91, u"EnableCode", Enum8, None, {.values = Choices<0, 1>, .label = u"", .help = u""}},
    {92, u"vDevAlarmEnab00", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {93, u"vDevAlarmEnab01", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {94, u"vDevAlarmEnab02", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {95, u"vDevAlarmEnab03", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {96, u"vDevAlarmEnab04", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {97, u"vDevAlarmEnab05", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {98, u"vDevAlarmEnab06", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {99, u"vDevAlarmEnab07", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {100, u"vDevAlarmEnab08", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {101, u"vDevAlarmEnab09", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {102, u"vDevAlarmEnab0A", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {103, u"vDevAlarmEnab0B", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {104, u"vDevAlarmEnab0C", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {105, u"vDevAlarmEnab0D", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {106, u"vDevAlarmEnab0E", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {107, u"vDevAlarmEnab0F", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {108, u"vDevAlarmEnab10", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {109, u"vDevAlarmEnab11", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {110, u"vDevAlarmEnab12", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {111, u"vDevAlarmEnab13", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {112, u"vDevAlarmEnab14", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {113, u"vDevAlarmEnab15", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {114, u"vDevAlarmEnab16", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {115, u"vDevAlarmEnab17", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {116, u"vDevAlarmEnab18", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {117, u"vDevAlarmEnab19", Enum8, ReadWrite, {.values = Choices<0, 1>, .label = u""}},
    {118, u"vDevAlarmEnab1A", Enum8, ReadWrite, {.values = Choices<0, 1>, .label = u""}},
    {119, u"vDevAlarmEnab1B", Enum8, ReadWrite, {.values = Choices<0, 1>, .label = u""}},
    {120, u"vDevAlarmEnab1C", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {121, u"vDevAlarmEnab1D", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {122, u"vDevAlarmEnab1E", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {123, u"vDevAlarmEnab1F", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {124, u"vDevAlarmEnab20", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {125, u"vDevAlarmEnab21", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {126, u"vDevAlarmEnab22", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {127, u"vDevAlarmEnab23", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {128, u"vDevAlarmEnab24", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {129, u"vDevAlarmEnab25", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {130, u"vDevAlarmEnab26", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {131, u"vDevAlarmEnab27", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {132, u"vDevAlarmEnab28", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {133, u"vDevAlarmEnab29", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {134, u"vDevAlarmEnab2A", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {135, u"vDevAlarmEnab2B", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {136, u"vDevAlarmEnab2C", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {137, u"vDevAlarmEnab2D", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {138, u"vDevAlarmEnab2E", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {139, u"vDevAlarmEnab2F", Enum8, ReadWrite, {.values = Choices<0, 1>}},
};

} // namespace

constinit const ParameterTable alarmEnables = rows;
