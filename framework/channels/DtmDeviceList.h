#pragma once

#include "platform/xml/Document.h"

#include <string>
#include <string_view>
#include <vector>

/// Holds the frame's list of the devices below a channel. To give a device its address, change its element.
class CDtmDeviceList
{
public:
    /// Throws InvalidXml when the document breaks its schema.
    explicit CDtmDeviceList(std::u16string_view xml);

    std::vector<Xml::Node> GetDevices() const;
    std::u16string GetXML() const { return m_document.ToXml(); }

private:
    Xml::Document m_document;
};
