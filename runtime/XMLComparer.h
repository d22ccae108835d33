#pragma once

namespace Xml {
class Node;
}

class CXMLComparer
{
public:
    /// Returns whether two elements and everything below them have the same attributes, in any order. Ignores texts,
    /// comments, namespace declarations and elements without attributes.
    static bool Compare(const Xml::Node& node, const Xml::Node& other);
};
