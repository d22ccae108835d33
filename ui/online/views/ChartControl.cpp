#include "ui/online/views/ChartControl.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "ui/common/model/CoreAccess.h"

#include <QFile>

namespace Online {

namespace {

constexpr QSize plotSize{680, 256};

double ReadNumber(const Xml::Node& point, std::u16string_view name)
{
    const Xml::Node attribute = point.FindAttribute(name);
    return attribute ? CConversions::to_double(attribute.Value()) : 0.0;
}

} // namespace

CFdtiPlotControl::CFdtiPlotControl(std::int32_t controlId, std::u16string_view label, IApplicationView& view,
                                   IUIController* controller)
    : CZorvikCustomControl(controlId, label, view, controller), m_plot(new Plot(this))
{
    column = 2;
    SetContent(*m_plot, plotSize);
}

CFdtiPlotControl::~CFdtiPlotControl()
{
    DeleteImage();
}

void CFdtiPlotControl::AddPoints(const Xml::Node& graph)
try {
    for (const Xml::Node& point : graph.FirstChild().Children())
        m_plot->Append(0, {ReadNumber(point, Ui::Attribute::X), ReadNumber(point, Ui::Attribute::Y)});
} catch (...) {
    LogCurrentException(u"");
}

std::u16string CFdtiPlotControl::SaveImage(const CoreAccess& core)
{
    DeleteImage();
    m_image = core.GetTextProperty(Ui::Property::TempImageFileName);
    m_plot->SaveImage(std::filesystem::path(m_image));
    return m_image;
}

void CFdtiPlotControl::DeleteImage()
{
    if (!m_image.empty())
        QFile::remove(ToQt(m_image));
    m_image.clear();
}

} // namespace Online
