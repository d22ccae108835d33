#pragma once

#include "platform/xml/Node.h"
#include "runtime/XMLLoader.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

/// Walks the values that a query selects in an XML text:
///
///     CXmlNodeValueEnumerator tags;
///     tags.Initialize(xml, u"//DtmSystemTag/@systemTag", Validation::Off, GetNullNamespaceManager());
///     while (tags.MoveNext())
///         Use(tags.GetValue());
class CXmlNodeValueEnumerator
{
public:
    void Initialize(std::u16string_view xml, std::u16string_view query, Validation validation,
                    const INamespaceManager& namespaces);
    /// Answers false at the end.
    bool MoveNext();
    std::u16string_view GetValue() const { return m_current.Value(); }

private:
    std::vector<Xml::Node> m_nodes;
    std::size_t m_next = 0;
    Xml::Node m_current;
};
