#include "ui/common/model/ReportRequest.h"

#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/ReportNames.h"
#include "platform/text/Format.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/model/CoreAccess.h"

void RequestReport(const CoreAccess& core, const ITextResource& texts, std::int32_t viewId,
                   const std::function<void(Xml::Node& report)>& fill)
try {
    const Xml::Document document = Xml::Document::Create();
    Xml::Node report =
        CXMLUtilities::AddElement(document, Ui::Element::ReportControlData, {{Ui::Attribute::ViewId, viewId}});
    fill(report);
    core.SetProperty(Ui::Property::PrintZVQ50Report, Text(report.ToXml()));
} catch (...) {
    LogCurrentException(u"");
    core.ShowMessage(Fdt::MessageType::Stop, texts.GetText(TextKey{u"REPORT_TITLE"}),
                     Format(texts.GetText(TextKey{u"CREATE_REPORT_FAILED"}), DescribeCurrentException()));
}
