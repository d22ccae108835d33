#pragma once

#include "interfaces/ui/DocumentNames.h"

#include <cstdint>

// These names belong to the pages that show more than fields, and to the documents with their data.

namespace Ui {

namespace Page {

constexpr std::int32_t OperationTrend = 1005020;
constexpr std::int32_t TemperatureTrend = 1005021;
constexpr std::int32_t ErrorLog = 2000003;
constexpr std::int32_t StrokeTestLog = 2000103;
constexpr std::int32_t TravelHistogram = 2000100;
constexpr std::int32_t TemperatureHistogram = 2000101;
/// The window that runs valve tests has only this page.
constexpr std::int32_t ValveTests = 3000000;

} // namespace Page

/// These are the ids of the controls that show the lists of a log.
namespace LogList {

constexpr std::int32_t Errors = 19005;
constexpr std::int32_t StrokeTests = 19006;
constexpr std::int32_t BaselineStrokeTests = 19007;

} // namespace LogList

/// Valve tests have the order of the list from which users choose.
enum class ValveTest : std::int32_t
{
    FullStroke,
    NormalStep,
    LargeStep,
    SmallStep,
    BaselinePartialStroke,
    NormalPartialStroke,
    Trace,
};

namespace Element {

// This document holds the rows of a log. Commas separate the cells of a row.
//
//     <GridView viewId="2000003"><GridControl controlId="19005"><GirdRows><row value="..."/></GirdRows></GridControl>
//     </GridView>
constexpr XmlName GridView = u"GridView";
constexpr XmlName GridControl = u"GridControl";
constexpr XmlName GridRows = u"GirdRows";
constexpr XmlName Row = u"row";

// This document holds a histogram:
// <GraphData viewId="2000100"><Channel1><StepValue x="0" y="12.5"/></Channel1></GraphData>
constexpr XmlName GraphData = u"GraphData";
constexpr XmlName Channel1 = u"Channel1";
constexpr XmlName StepValue = u"StepValue";

} // namespace Element

namespace Attribute {

constexpr XmlName X = u"x";
constexpr XmlName Y = u"y";

// These describe a running valve test. "Tp" is the target position, "Ap" the actual one.
constexpr XmlName XIncrement = u"xIncrement";
constexpr XmlName TpAxisMin = u"yTpAxisMin";
constexpr XmlName TpAxisMax = u"yTpAxisMax";
constexpr XmlName ApAxisMin = u"yApAxisMin";
constexpr XmlName ApAxisMax = u"yApAxisMax";
constexpr XmlName TargetPosition = u"tp";
constexpr XmlName ActualPosition = u"ap";

} // namespace Attribute

} // namespace Ui
