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

} // namespace Element

namespace Attribute {

/// This names a file with the picture of a chart.
constexpr XmlName GraphFileName = u"GraphFileName";
/// This holds the rows of a log as a `log` document.
constexpr XmlName GridReportData = u"GridReportData";

// Only the window that compares graph tests sends these.
constexpr XmlName BaselineImage = u"baselineImage";
constexpr XmlName CurrentGraphImage = u"currentGraphImage";
constexpr XmlName TestType = u"TestType";

} // namespace Attribute

} // namespace Ui
