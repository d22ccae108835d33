#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

constexpr ParameterDefinition rows[] = {
    // Share of each band of temperature
    {347, u"lvTempHistogramPercent00", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {348, u"lvTempHistogramPercent01", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {349, u"lvTempHistogramPercent02", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {350, u"lvTempHistogramPercent03", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {351, u"lvTempHistogramPercent04", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {352, u"lvTempHistogramPercent05", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {353, u"lvTempHistogramPercent06", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {354, u"lvTempHistogramPercent07", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {355, u"lvTempHistogramPercent08", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {356, u"lvTempHistogramPercent09", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {357, u"lvTempHistogramPercent0A", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {358, u"lvTempHistogramPercent0B", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {359, u"lvTempHistogramPercent0C", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},

    // Hours in each band of temperature
    {360, u"lvTempHistogramTime00", UInt32, None},
    {361, u"lvTempHistogramTime01", UInt32, None},
    {362, u"lvTempHistogramTime02", UInt32, None},
    {363, u"lvTempHistogramTime03", UInt32, None},
    {364, u"lvTempHistogramTime04", UInt32, None},
    {365, u"lvTempHistogramTime05", UInt32, None},
    {366, u"lvTempHistogramTime06", UInt32, None},
    {367, u"lvTempHistogramTime07", UInt32, None},
    {368, u"lvTempHistogramTime08", UInt32, None},
    {369, u"lvTempHistogramTime09", UInt32, None},
    {370, u"lvTempHistogramTime0A", UInt32, None},
    {371, u"lvTempHistogramTime0B", UInt32, None},
    {372, u"lvTempHistogramTime0C", UInt32, None},

    // Share of each band of travel
    {373, u"lvTvlHistogramPercent00", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {374, u"lvTvlHistogramPercent01", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {375, u"lvTvlHistogramPercent02", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {376, u"lvTvlHistogramPercent03", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {377, u"lvTvlHistogramPercent04", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {378, u"lvTvlHistogramPercent05", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {379, u"lvTvlHistogramPercent06", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {380, u"lvTvlHistogramPercent07", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {381, u"lvTvlHistogramPercent08", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
    {382, u"lvTvlHistogramPercent09", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 100}}},
};

} // namespace

constinit const ParameterTable histograms = rows;
