#pragma once

#include "platform/xml/Document.h"

#include <string>
#include <string_view>
#include <vector>

/// The devices below a channel, as the frame lists them. Whoever gives them addresses changes their elements.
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
