/*
 * Defines the rows of the temperature and travel histograms and publishes them as one table. The
 * rows take their attributes from two shared sets, so a change of format or range reaches a whole
 * group at once. The published span does not own the rows but views them, which works because they
 * are constants that live as long as the program.
 */
#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

// The format pads to five characters with one decimal, which 100.0 at the top of the range just
// fills.
constexpr ParameterAttributes share{.format = u"%5.1f", .unit = u"Percent", .isResult = true, .range = {0, 100}};
constexpr ParameterAttributes hours{.isResult = true};

// The last two digits of a name are the band in hexadecimal. For temperature, band n has its share
// at 347 + n and its hours at 360 + n, so band 0B, which is 11, is at 358 and 371. Travel has ten
// bands from 373 on, with shares but no hours.
constexpr ParameterDefinition rows[] = {
    // Share of each band of temperature
    {347, u"lvTempHistogramPercent00", Float, None, share},
    {348, u"lvTempHistogramPercent01", Float, None, share},
    {349, u"lvTempHistogramPercent02", Float, None, share},
    {350, u"lvTempHistogramPercent03", Float, None, share},
    {351, u"lvTempHistogramPercent04", Float, None, share},
    {352, u"lvTempHistogramPercent05", Float, None, share},
    {353, u"lvTempHistogramPercent06", Float, None, share},
    {354, u"lvTempHistogramPercent07", Float, None, share},
    {355, u"lvTempHistogramPercent08", Float, None, share},
    {356, u"lvTempHistogramPercent09", Float, None, share},
    {357, u"lvTempHistogramPercent0A", Float, None, share},
    {358, u"lvTempHistogramPercent0B", Float, None, share},
    {359, u"lvTempHistogramPercent0C", Float, None, share},

    // Hours in each band of temperature
    {360, u"lvTempHistogramTime00", UInt32, None, hours},
    {361, u"lvTempHistogramTime01", UInt32, None, hours},
    {362, u"lvTempHistogramTime02", UInt32, None, hours},
    {363, u"lvTempHistogramTime03", UInt32, None, hours},
    {364, u"lvTempHistogramTime04", UInt32, None, hours},
    {365, u"lvTempHistogramTime05", UInt32, None, hours},
    {366, u"lvTempHistogramTime06", UInt32, None, hours},
    {367, u"lvTempHistogramTime07", UInt32, None, hours},
    {368, u"lvTempHistogramTime08", UInt32, None, hours},
    {369, u"lvTempHistogramTime09", UInt32, None, hours},
    {370, u"lvTempHistogramTime0A", UInt32, None, hours},
    {371, u"lvTempHistogramTime0B", UInt32, None, hours},
    {372, u"lvTempHistogramTime0C", UInt32, None, hours},

    // Share of each band of travel
    {373, u"lvTvlHistogramPercent00", Float, None, share},
    {374, u"lvTvlHistogramPercent01", Float, None, share},
    {375, u"lvTvlHistogramPercent02", Float, None, share},
    {376, u"lvTvlHistogramPercent03", Float, None, share},
    {377, u"lvTvlHistogramPercent04", Float, None, share},
    {378, u"lvTvlHistogramPercent05", Float, None, share},
    {379, u"lvTvlHistogramPercent06", Float, None, share},
    {380, u"lvTvlHistogramPercent07", Float, None, share},
    {381, u"lvTvlHistogramPercent08", Float, None, share},
    {382, u"lvTvlHistogramPercent09", Float, None, share},
};

} // namespace

// The extern declaration in the header gives this const object external linkage; without that
// include it would stay private to this unit. constinit makes the compiler refuse an initializer
// that has to run at start-up, so other units can use the table during their own initialization.
constinit const ParameterTable histograms = rows;
