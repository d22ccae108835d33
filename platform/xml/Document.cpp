#include "platform/xml/Document.h"

#include "platform/com/ComError.h"
#include "platform/text/Utf8.h"
#include "platform/xml/NodeData.h"

#include <algorithm>
#include <libxml/tree.h>

namespace Xml {

namespace {

NamePtr MakeName(std::u16string_view name, std::u16string_view uri = {})
{
    const std::string bytes = ToUtf8(name);
    if (name.empty() || xmlValidateQName(reinterpret_cast<const xmlChar*>(bytes.c_str()), 0) != 0)
        throw ComError(E_INVALIDARG, u"XML allows no such name: \"" + std::u16string(name) + u"\"");
    return std::make_shared<const NodeName>(std::u16string(name), std::u16string(uri));
}

/// Reads "xmlns:p='uri' xmlns:q='uri'".
std::vector<std::pair<std::u16string, std::u16string>> ParseDeclarations(std::u16string_view text)
{
    const ParseResult result = Parse(u"<declarations " + std::u16string(text) + u"/>");
    if (!result.document)
        throw ComError(E_INVALIDARG, u"These are no namespace declarations: " + std::u16string(text));
    std::vector<std::pair<std::u16string, std::u16string>> uris;
    const NodeData& root = *NodeAccess::Get(result.document).children.first;
    for (const NodeData* attribute = root.attributes.first; attribute; attribute = attribute->next) {
        if (const auto declaration = ToDeclaration(*attribute))
            uris.emplace_back(declaration->prefix, declaration->uri);
    }
    return uris;
}

} // namespace

Document Document::Create()
{
    return Document(CreateDocument());
}

Node Document::DocumentElement() const
{
    NodeData* child = NodeAccess::Get(*this).children.first;
    while (child && child->type != NodeType::Element)
        child = child->next;
    return NodeAccess::ToNode(child);
}

Node Document::CreateElement(std::u16string_view name) const
{
    return CreateElement(name, {});
}

Node Document::CreateElement(std::u16string_view name, std::u16string_view namespaceUri) const
{
    return NodeAccess::ToNode(
        CreateAlone(NodeAccess::Get(*this).link.Get(), NodeType::Element, MakeName(name, namespaceUri)));
}

Node Document::CreateAttribute(std::u16string_view name) const
{
    return NodeAccess::ToNode(CreateAlone(NodeAccess::Get(*this).link.Get(), NodeType::Attribute, MakeName(name)));
}

Node Document::CreateText(std::u16string_view text) const
{
    Node node =
        NodeAccess::ToNode(CreateAlone(NodeAccess::Get(*this).link.Get(), NodeType::Text, NameOf(NodeType::Text)));
    node.SetValue(text);
    return node;
}

void Document::SetSelectionNamespaces(std::u16string_view declarations)
{
    NodeAccess::Get(*this).link.Get().selectionPrefixes = {std::u16string(declarations),
                                                           ParseDeclarations(declarations)};
}

std::u16string_view Document::SelectionNamespaces() const
{
    return NodeAccess::Get(*this).link.Get().selectionPrefixes.text;
}

std::vector<std::u16string> Document::NamespaceUris() const
{
    std::vector<std::u16string> uris;
    const auto add = [&uris](std::u16string_view uri) {
        const bool isOwn = uri.empty() || uri == DeclarationUri || uri == XmlPrefixUri;
        if (!isOwn && std::find(uris.begin(), uris.end(), uri) == uris.end())
            uris.emplace_back(uri);
    };
    const NodeData& top = NodeAccess::Get(*this);
    for (const NodeData* node = &top; node; node = NextBelow(top, *node)) {
        add(NamespaceOf(*node));
        for (const NodeData* attribute = node->attributes.first; attribute; attribute = attribute->next) {
            const auto declaration = ToDeclaration(*attribute);
            add(declaration ? declaration->uri : NamespaceOf(*attribute));
        }
    }
    return uris;
}

} // namespace Xml
