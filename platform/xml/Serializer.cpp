#include "platform/xml/Serializer.h"

#include "platform/text/Characters.h"
#include "platform/xml/Escape.h"

#include <algorithm>
#include <string_view>
#include <utility>
#include <vector>

namespace Xml {

namespace {

constexpr std::u16string_view lineEnd = u"\r\n";

/// Writes a node and everything below it. It works without recursion, so deep trees need no stack.
class Serializer
{
public:
    std::u16string Write(const NodeData& top);

private:
    struct Scope
    {
        const NodeData* element;
        Declaration declaration;
    };

    void Open(const NodeData& node);
    void Close(const NodeData& node);
    void OpenElement(const NodeData& element);
    void WriteDeclaration(const NodeData& element, const Declaration& declaration);
    void WriteAttribute(std::u16string_view name, std::u16string_view value);
    void WriteCData(std::u16string_view value);
    template <typename... Texts>
    void Append(const Texts&... texts)
    {
        (m_text.append(texts), ...);
    }

    void FindOuterDeclarations(const NodeData& top);
    void DeclareWhatIsMissing(const NodeData& element, const NodeName& name);
    const Scope* FindScope(std::u16string_view prefix) const;

    bool m_isDocument = false;
    std::u16string m_text;
    /// These declarations apply at the current place. The innermost comes last.
    std::vector<Scope> m_scopes;
    /// The topmost element also gets these declarations, which surround it in its document.
    std::vector<Declaration> m_outer;
};

bool Uses(const NodeData& named, const Declaration& declaration)
{
    return named.name->Prefix() == declaration.prefix && NamespaceOf(named) == declaration.uri;
}

bool IsUsedBelow(const NodeData& top, const Declaration& declaration)
{
    for (const NodeData* node = &top; node; node = NextBelow(top, *node)) {
        if (Uses(*node, declaration))
            return true;
        for (const NodeData* attribute = node->attributes.first; attribute; attribute = attribute->next) {
            if (!declaration.prefix.empty() && Uses(*attribute, declaration))
                return true;
        }
    }
    return false;
}

/// Returns the declaration with the element's namespace if the element uses the same prefix, as the two must not
/// contradict each other.
Declaration Corrected(const NodeData& element, Declaration declaration)
{
    if (element.name->Prefix() == declaration.prefix && !element.name->Uri().empty())
        declaration.uri = element.name->Uri();
    return declaration;
}

std::u16string Serializer::Write(const NodeData& top)
{
    m_isDocument = top.type == NodeType::Document;
    if (top.type == NodeType::Element)
        FindOuterDeclarations(top);

    const NodeData* node = &top;
    while (true) {
        Open(*node);
        if (node->children.first) {
            node = node->children.first;
            continue;
        }
        Close(*node);
        while (node != &top && !node->next) {
            node = node->parent;
            Close(*node);
        }
        if (node == &top)
            return std::move(m_text);
        node = node->next;
    }
}

void Serializer::Open(const NodeData& node)
{
    switch (node.type) {
    case NodeType::Element:
        return OpenElement(node);
    case NodeType::Attribute:
        return WriteAttribute(node.name->Qualified(), node.value);
    case NodeType::Text:
        return AppendEscaped(m_text, node.value, Place::Text);
    case NodeType::CData:
        return WriteCData(node.value);
    case NodeType::Comment:
        return Append(u"<!--", node.value, u"-->");
    case NodeType::ProcessingInstruction:
        return Append(u"<?", node.name->Qualified(), node.value.empty() ? u"" : u" ", node.value, u"?>");
    case NodeType::Document:
        return;
    }
}

void Serializer::Close(const NodeData& node)
{
    if (node.type == NodeType::Element && node.children.first)
        Append(u"</", node.name->Qualified(), u">");
    while (!m_scopes.empty() && m_scopes.back().element == &node)
        m_scopes.pop_back();
    if (m_isDocument && node.parent && node.parent->type == NodeType::Document)
        Append(lineEnd);
}

void Serializer::OpenElement(const NodeData& element)
{
    Append(u"<", element.name->Qualified());
    for (const NodeData* attribute = element.attributes.first; attribute; attribute = attribute->next) {
        if (const auto declaration = ToDeclaration(*attribute))
            m_scopes.push_back({&element, Corrected(element, *declaration)});
    }
    for (const Declaration& declaration : std::exchange(m_outer, {})) {
        if (!FindScope(declaration.prefix))
            WriteDeclaration(element, declaration);
    }
    DeclareWhatIsMissing(element, *element.name);
    for (const NodeData* attribute = element.attributes.first; attribute; attribute = attribute->next) {
        if (!attribute->name->Prefix().empty())
            DeclareWhatIsMissing(element, *attribute->name);
    }
    for (const NodeData* attribute = element.attributes.first; attribute; attribute = attribute->next) {
        const auto declaration = ToDeclaration(*attribute);
        Append(u" ");
        WriteAttribute(attribute->name->Qualified(),
                       declaration ? Corrected(element, *declaration).uri : attribute->value);
    }
    Append(element.children.first ? u">" : u"/>");
}

void Serializer::WriteDeclaration(const NodeData& element, const Declaration& declaration)
{
    m_scopes.push_back({&element, declaration});
    Append(u" xmlns", declaration.prefix.empty() ? u"" : u":");
    WriteAttribute(declaration.prefix, declaration.uri);
}

void Serializer::WriteAttribute(std::u16string_view name, std::u16string_view value)
{
    Append(name, u"=\"");
    AppendEscaped(m_text, value, Place::Attribute);
    Append(u"\"");
}

void Serializer::WriteCData(std::u16string_view value)
{
    constexpr std::u16string_view end = u"]]>";
    Append(u"<![CDATA[");
    for (std::size_t found; (found = value.find(end)) != value.npos; value.remove_prefix(found + 2))
        Append(value.substr(0, found + 2), u"]]><![CDATA[");
    Append(value, end);
}

void Serializer::FindOuterDeclarations(const NodeData& top)
{
    for (const NodeData* element = top.parent; element; element = element->parent) {
        for (const NodeData* attribute = element->attributes.first; attribute; attribute = attribute->next) {
            const auto declaration = ToDeclaration(*attribute);
            if (!declaration || declaration->uri.empty())
                continue;
            const bool holdsHere = FindNamespace(top.parent, declaration->prefix) == declaration->uri;
            const bool wouldChangeTop = top.name->Prefix() == declaration->prefix && !Uses(top, *declaration);
            if (holdsHere && !wouldChangeTop && IsUsedBelow(top, *declaration))
                m_outer.push_back(*declaration);
        }
    }
}

/// Declares the namespace of the name unless a declaration already applies. The element's own declarations are not
/// changed.
void Serializer::DeclareWhatIsMissing(const NodeData& element, const NodeName& name)
{
    if (name.IsUnresolved() || name.Uri() == DeclarationUri || name.Uri() == XmlPrefixUri)
        return;
    const Scope* const scope = FindScope(name.Prefix());
    const std::u16string_view uri = scope ? scope->declaration.uri : std::u16string_view();
    if (uri != name.Uri() && !(scope && scope->element == &element))
        WriteDeclaration(element, {name.Prefix(), name.Uri()});
}

const Serializer::Scope* Serializer::FindScope(std::u16string_view prefix) const
{
    const auto found = std::find_if(m_scopes.rbegin(), m_scopes.rend(),
                                    [prefix](const Scope& scope) { return scope.declaration.prefix == prefix; });
    return found == m_scopes.rend() ? nullptr : &*found;
}

} // namespace

std::u16string Serialize(const NodeData& node)
{
    return Serializer().Write(node);
}

std::u16string TextBelow(const NodeData& top)
{
    if (HasValue(top.type))
        return top.value;
    std::u16string text;
    for (const NodeData* node = &top; node; node = NextBelow(top, *node)) {
        if (IsText(node->type))
            text += node->value;
    }
    return std::u16string(Trim(text));
}

} // namespace Xml
