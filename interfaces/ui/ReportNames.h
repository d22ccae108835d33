#pragma once

#include "interfaces/ui/DocumentNames.h"

/// A control asks for a printed report of one of its views like this:
///
///     <ReportControlData viewId="2000100" GraphFileName="/home/me/chart.png"/>
///
/// Any other document is the documentation of an instance.
namespace Ui {

namespace Element {

constexpr XmlName ReportControlData = u"ReportControlData";

// The window that compares valve tests sends an element for each result: <currentResult label="Result"
// value="1(Passed)" unit=""/>. The value is empty when nobody knows it.
constexpr XmlName BaselineResult = u"baselineResult";
constexpr XmlName CurrentResult = u"currentResult";

} // namespace Element

namespace Attribute {

/// This names a file with the picture of a chart.
constexpr XmlName GraphFileName = u"GraphFileName";
/// This holds the rows of a log as a `log` document.
constexpr XmlName GridReportData = u"GridReportData";

// Only the window that compares valve tests sends these.
constexpr XmlName BaselineImage = u"baselineImage";
constexpr XmlName CurrentGraphImage = u"currentGraphImage";
constexpr XmlName TestType = u"TestType";
/// This is the folder of the valve whose tests are shown. When another valve is connected, there is no report.
constexpr XmlName ValveFolder = u"valveFolder";

} // namespace Attribute

} // namespace Ui
