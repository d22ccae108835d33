#pragma once

namespace Xml {
class Node;
}

class CXMLComparer
{
public:
    /// Whether two elements and all below them carry the same attributes, in whatever order elements and attributes
    /// stand. Texts, comments, namespace declarations and elements without attributes don't count.
    static bool Compare(const Xml::Node& node, const Xml::Node& other);
};
