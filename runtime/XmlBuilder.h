#pragma once

#include "platform/xml/Document.h"

#include <cstdint>
#include <string>
#include <string_view>

/// Builds a document element by element:
///
///     CXmlBuilder builder;
///     builder.AddElement(u"Values");
///     builder.AddElement(u"Value");
///     builder.SetAttribute(u"id", 7);
///     return builder.GetXml();
class CXmlBuilder
{
public:
    CXmlBuilder();
    /// Continues an existing document, below the given element.
    CXmlBuilder(Xml::Document document, Xml::Node currentElement);

    /// Adds a child to the current element, or the document's root, and makes it current.
    void AddElement(std::u16string_view name);
    void AddElementNS(std::u16string_view name, std::u16string_view namespaceUri);

    // These change the current element. Without one, they throw a `ComError` with E_POINTER.
    void SetAttribute(std::u16string_view name, std::u16string_view value);
    void SetAttribute(std::u16string_view name, std::int64_t value);
    void SetText(std::u16string_view text);

    /// Makes the parent current.
    void CloseElement();

    std::u16string GetXml() const;

private:
    void Open(const Xml::Node& element);

    Xml::Document m_document;
    Xml::Node m_current;
};
