#include "runtime/XMLUtilities.h"

#include "platform/xml/Document.h"
#include "runtime/BaseException.h"

#include <algorithm>

namespace {

void DemandArgument(bool valid, const SourceLocation& location = SourceLocation())
{
    if (!valid)
        throw CBaseException(location, ErrorCode::InvalidArgument);
}

Xml::Node Select(const Xml::Node& node, std::u16string_view query)
{
    return query.empty() ? node : node.SelectSingleNode(query);
}

Xml::Node FindAttributeByAnyName(const Xml::Node& element, std::u16string_view name)
{
    for (std::size_t i = 0; i < element.AttributeCount(); ++i) {
        const Xml::Node attribute = element.AttributeAt(i);
        if (attribute.BaseName() == name || attribute.Name() == name)
            return attribute;
    }
    return {};
}

/// Returns whether the attribute declares the prefix. Such a declaration must not be copied, as it would contradict the
/// copy's own namespace.
bool Declares(const Xml::Node& attribute, std::u16string_view prefix)
{
    return prefix.empty() ? attribute.Name() == u"xmlns"
                          : attribute.Prefix() == u"xmlns" && attribute.BaseName() == prefix;
}

Xml::Node CopyAs(const Xml::Node& node, std::u16string_view name, std::u16string_view namespaceUri)
{
    Xml::Node copy = node.OwnerDocument().CreateElement(name, namespaceUri);
    for (std::size_t i = 0; i < node.AttributeCount(); ++i) {
        const Xml::Node attribute = node.AttributeAt(i);
        if (!Declares(attribute, copy.Prefix()))
            copy.SetAttribute(attribute.Name(), attribute.Value());
    }
    for (const Xml::Node& child : node.Children())
        copy.AppendChild(child.Clone(true));
    return copy;
}

} // namespace

std::u16string CXMLUtilities::GetNodeValue(const Xml::Node& node, std::u16string_view query, Presence presence)
{
    const SourceLocation here(u"CXMLUtilities::GetNodeValue");
    DemandArgument(static_cast<bool>(node), here);

    if (const Xml::Node selected = node.SelectSingleNode(query))
        return std::u16string(selected.Value());
    if (presence == Presence::Mandatory)
        throw CBaseException(here, ErrorCode::InvalidXPath, query);
    return {};
}

void CXMLUtilities::SetNodeValue(const Xml::Node& node, std::u16string_view query, std::u16string_view value)
{
    if (!node)
        return;
    if (Xml::Node selected = node.SelectSingleNode(query))
        selected.SetValue(value);
}

std::u16string CXMLUtilities::GetAttributeValue(const Xml::Node& node, std::u16string_view query,
                                                std::u16string_view name, Presence presence)
{
    const SourceLocation here(u"CXMLUtilities::GetAttributeValue");
    DemandArgument(static_cast<bool>(node), here);

    const Xml::Node element = Select(node, query);
    if (!element.IsElement()) {
        if (presence == Presence::Mandatory)
            throw CBaseException(here, ErrorCode::InvalidXPath, query);
        return {};
    }

    if (const Xml::Node attribute = FindAttributeByAnyName(element, name))
        return std::u16string(attribute.Value());
    if (presence == Presence::Mandatory)
        throw CBaseException(here, ErrorCode::MissingXmlAttribute, name);
    return {};
}

void CXMLUtilities::SetAttributeValue(const Xml::Node& node, std::u16string_view query, std::u16string_view name,
                                      std::u16string_view value)
{
    DemandArgument(static_cast<bool>(node));

    Xml::Node target = Select(node, query);
    if (!target)
        return;
    // The query also finds the attribute when the document writes its namespace with another prefix.
    if (Xml::Node attribute = target.SelectSingleNode(std::u16string(u"./@").append(name)))
        attribute.SetValue(value);
    else
        target.SetAttribute(name, value);
}

void CXMLUtilities::RemoveXMLAttribute(Xml::Node element, std::u16string_view name)
{
    DemandArgument(element.IsElement());
    element.RemoveAttribute(name);
}

void CXMLUtilities::RemoveXMLElement(const Xml::Node& node)
{
    DemandArgument(node && node.Parent() && node.Parent().RemoveChild(node));
}

void CXMLUtilities::ReplaceXMLElement(const Xml::Node& node, const Xml::Node& replacement)
{
    DemandArgument(node && replacement && node.Parent() && node.Parent().ReplaceChild(replacement, node));
}

Xml::Node CXMLUtilities::AddElement(const Xml::Node& parent, std::u16string_view name,
                                    std::initializer_list<XmlAttribute> attributes)
{
    Xml::Node element = parent.OwnerDocument().CreateElement(name);
    for (const XmlAttribute& attribute : attributes)
        std::visit([&](auto value) { element.SetAttribute(attribute.name, value); }, attribute.value);
    return Xml::Node(parent).AppendChild(element);
}

void CXMLUtilities::InsertChild(Xml::Node parent, const Xml::Node& child, ChildPlace place)
{
    parent.InsertBefore(child, place == ChildPlace::First ? parent.FirstChild() : Xml::Node());
}

void CXMLUtilities::InsertChildAt(const Xml::Node& node, std::u16string_view query, const Xml::Node& child,
                                  ChildPlace place)
{
    InsertChild(node.SelectSingleNode(query), child, place);
}

void CXMLUtilities::InsertChildInOrder(Xml::Node parent, const Xml::Node& child,
                                       std::span<const std::u16string_view> precedingNames)
{
    const auto precedes = [&](const Xml::Node& sibling) {
        return sibling.Type() == Xml::NodeType::Comment ||
               std::ranges::any_of(precedingNames, [&](std::u16string_view name) {
                   return sibling.Name() == name || sibling.BaseName() == name;
               });
    };

    Xml::Node next = parent.FirstChild();
    while (next && precedes(next))
        next = next.NextSibling();
    parent.InsertBefore(child, next);
}

Xml::Node CXMLUtilities::CloneNode(const Xml::Node& node, std::u16string_view namespaceUri)
{
    DemandArgument(node.IsElement());
    return CopyAs(node, node.Name(), namespaceUri.empty() ? node.NamespaceUri() : namespaceUri);
}

Xml::Node CXMLUtilities::CloneNodeAs(const Xml::Node& node, std::u16string_view name)
{
    DemandArgument(node.IsElement());
    return CopyAs(node, name, node.NamespaceUri());
}
