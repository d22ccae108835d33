#include "framework/BusInformation.h"

#include "platform/xml/Document.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

Xml::Node CBusInformation::GetClonedNode() const
{
    return GetXMLLoader().LoadFromString(WriteToXML()).DocumentElement().Clone(true);
}

void CBusInformation::ReadFromXML(std::u16string_view xml)
{
    Parse(xml);
    ClearDirty();
}
