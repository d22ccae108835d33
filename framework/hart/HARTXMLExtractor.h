#pragma once

#include "interfaces/HartAccess.h"
#include "platform/xml/Document.h"

#include <cstdint>
#include <string_view>
#include <vector>

/// Reads a response of a HART channel.
class CHartXMLExtractor
{
public:
    explicit CHartXMLExtractor(std::u16string_view response);

    /// Returns whether the channel reports failed communication instead of an answer.
    bool IsCommunicationError() const;

    // These throw MissingXmlAttribute when a mandatory value is missing.

    std::uint8_t GetCommandNumber() const;
    /// Returns an empty list when the response has no data.
    std::vector<std::uint8_t> GetResponseData() const;
    CDataExchangeStatus GetStatus() const;

private:
    Xml::Node GetNode(std::u16string_view query) const;

    Xml::Document m_document;
};
