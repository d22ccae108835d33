/*
 * Compares two XML trees by turning each into a sorted list of attribute texts. The root `<a
 * x='1'><b y='2'/></a>` gives "/b/y:2" and "a/x:1".
 */
#include "runtime/XMLComparer.h"

#include "platform/xml/Node.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace {

using Keys = std::vector<std::u16string>;

void CollectAttributes(const Xml::Node& element, const std::u16string& path, Keys& keys)
{
    for (std::size_t i = 0; i < element.AttributeCount(); ++i) {
        const Xml::Node attribute = element.AttributeAt(i);
        // Skips every attribute whose name contains "xmlns", with or without a prefix after it.
        if (attribute.Name().find(u"xmlns") == std::u16string_view::npos)
            keys.push_back((path + u"/").append(attribute.Name()).append(u":").append(attribute.Value()));
    }
}

void CollectBelow(const Xml::Node& node, const std::u16string& path, Keys& keys)
{
    for (const Xml::Node& child : node.Children()) {
        if (!child.IsElement())
            continue;
        const std::u16string childPath = (path + u"/").append(child.Name());
        CollectAttributes(child, childPath, keys);
        CollectBelow(child, childPath, keys);
    }
}

/// Returns a text for each attribute. Only the texts of the root's own attributes contain the root's name.
Keys CollectKeys(const Xml::Node& root)
{
    Keys keys;
    if (root.Type() == Xml::NodeType::Element)
        CollectAttributes(root, std::u16string(root.Name()), keys);
    // The path starts empty, so the name of a root element doesn't affect the texts of its
    // descendants.
    CollectBelow(root, {}, keys);
    // Sorting makes the order of elements and attributes irrelevant. Duplicates stay, so two equal
    // siblings differ from one.
    std::ranges::sort(keys);
    return keys;
}

} // namespace

bool CXMLComparer::Compare(const Xml::Node& node, const Xml::Node& other)
{
    return CollectKeys(node) == CollectKeys(other);
}
