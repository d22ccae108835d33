#include "runtime/XmlBuilder.h"

#include <utility>

CXmlBuilder::CXmlBuilder() : m_document(Xml::Document::Create()) {}

CXmlBuilder::CXmlBuilder(Xml::Document document, Xml::Node currentElement)
    : m_document(std::move(document)), m_current(std::move(currentElement))
{
}

void CXmlBuilder::AddElement(std::u16string_view name)
{
    Open(m_document.CreateElement(name));
}

void CXmlBuilder::AddElementNS(std::u16string_view name, std::u16string_view namespaceUri)
{
    Open(m_document.CreateElement(name, namespaceUri));
}

void CXmlBuilder::Open(const Xml::Node& element)
{
    Xml::Node& parent = m_current ? m_current : m_document;
    parent.AppendChild(element);
    m_current = element;
}

void CXmlBuilder::SetAttribute(std::u16string_view name, std::u16string_view value)
{
    m_current.SetAttribute(name, value);
}

void CXmlBuilder::SetAttribute(std::u16string_view name, std::int64_t value)
{
    m_current.SetAttribute(name, value);
}

void CXmlBuilder::SetText(std::u16string_view text)
{
    m_current.SetInnerText(text);
}

void CXmlBuilder::CloseElement()
{
    if (!m_current)
        return;
    m_current = m_current.Parent();
    if (!m_current.IsElement())
        m_current = {};
}

std::u16string CXmlBuilder::GetXml() const
{
    return m_document.ToXml();
}
