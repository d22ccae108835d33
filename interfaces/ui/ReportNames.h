#pragma once

#include "interfaces/ui/DocumentNames.h"

/// How a control asks for a printed report of one of its views:
///
///     <ReportControlData viewId="2000100" GraphFileName="/home/me/chart.png"/>
///
/// Any other document is the documentation of an instance.
namespace Ui {

namespace Element {

constexpr XmlName ReportControlData = u"ReportControlData";

} // namespace Element

namespace Attribute {

/// The picture of a chart.
constexpr XmlName GraphFileName = u"GraphFileName";
/// The rows of a log, as a `log` document.
constexpr XmlName GridReportData = u"GridReportData";

// Of the window that compares graph tests
constexpr XmlName BaselineImage = u"baselineImage";
constexpr XmlName CurrentGraphImage = u"currentGraphImage";
constexpr XmlName TestType = u"TestType";

} // namespace Attribute

} // namespace Ui
