/*
 * Loads the frame's device list with schema validation and finds its device elements.
 */
#include "framework/channels/DtmDeviceList.h"

#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

CDtmDeviceList::CDtmDeviceList(std::u16string_view xml)
{
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"devList", u"x-schema:DTMDeviceListSchema.xml");
    m_document = GetXMLLoader().LoadFromString(xml, Validation::On, namespaces);
}

std::vector<Xml::Node> CDtmDeviceList::GetDevices() const
{
    // The union matches documents with or without the schema's namespace, in document order.
    return m_document.SelectNodes(u"/FDT/DeviceList/Device|/devList:FDT/devList:DeviceList/devList:Device");
}
