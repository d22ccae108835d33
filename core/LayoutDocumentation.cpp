#include "core/LayoutDocumentation.h"

#include "core/DocumentVariables.h"
#include "core/UploadForPrinting.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ui/IUIService.h"
#include "framework/Documentation.h"
#include "interfaces/ui/DocumentNames.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

using namespace Ui;

void CLayoutDocumentation::AddEntries()
{
    const Xml::Document layout = GetXMLLoader().LoadFromString(
        m_shown.userInterfaces.GetLayoutDescription(m_shown.roles, m_shown.progId, m_shown.dataSet.GetDataSetId()));
    for (const Xml::Node& entry : layout.SelectNodes(u"//NavigationArea/Entry"))
        AddEntry(entry);
}

void CLayoutDocumentation::AddEntry(const Xml::Node& entry)
{
    const std::int32_t viewId = CConversions::to_long(entry.GetAttribute(Attribute::AssignedApplicationViewId));
    const Xml::Document layout = GetXMLLoader().LoadFromString(m_shown.userInterfaces.GetViewLayoutDescription(
        m_shown.roles, m_shown.progId, m_shown.dataSet.GetDataSetId(), viewId));
    const Xml::Node view =
        layout.SelectSingleNode(Format(u"//ApplicationArea/(GenericView | TabbedContainer)[@viewId='%d']", viewId));
    if (!view) {
        throw CBaseException(ErrorCode::MissingXmlElement, Format(u"GenericView %d", viewId));
    }

    m_document.PushVariableList(entry.GetAttribute(Attribute::Label));
    if (view.Name() == Element::GenericView)
        AddPage(view);
    for (const Xml::Node& tab : view.SelectNodes(Element::GenericView)) {
        m_document.PushVariableList(tab.GetAttribute(Attribute::Label));
        AddPage(tab);
        m_document.PopVariableList();
    }
    for (const Xml::Node& child : entry.SelectNodes(Element::Entry))
        AddEntry(child);
    m_document.PopVariableList();
}

void CLayoutDocumentation::AddPage(const Xml::Node& page)
{
    const auto forEachParameter = [&](const auto& function) {
        for (const Xml::Node& control : page.SelectNodes(u"*[@tag]")) {
            // The tag of a button is the name of a method, not the id of a parameter.
            if (const auto id = ParseNumber<std::int32_t>(control.GetAttribute(Attribute::Tag)))
                function(control, id.value);
        }
    };
    if (m_upload) {
        forEachParameter([&](const Xml::Node&, std::int32_t id) { m_upload->ReadParameter(id); });
        m_upload->ReadHistogram(CConversions::to_long(page.GetAttribute(Attribute::ViewId)));
    }
    forEachParameter([&](const Xml::Node& control, std::int32_t id) {
        if (control.Name() == Control::Bit)
            InsertBitEnumBitToDocumentVariable(m_document, m_shown.dataSet, id, control, m_start);
        else
            InsertDocumentVariable(m_document, m_shown.dataSet, id, m_start);
    });
}
