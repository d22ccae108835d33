#include "runtime/XmlNodeValueEnumerator.h"

#include "runtime/StaticData.h"

void CXmlNodeValueEnumerator::Initialize(std::u16string_view xml, std::u16string_view query, Validation validation,
                                         const INamespaceManager& namespaces)
{
    m_nodes = GetXMLLoader().LoadFromString(xml, validation, namespaces).SelectNodes(query);
    m_next = 0;
    m_current = {};
}

bool CXmlNodeValueEnumerator::MoveNext()
{
    m_current = m_next < m_nodes.size() ? m_nodes[m_next++] : Xml::Node();
    return static_cast<bool>(m_current);
}
