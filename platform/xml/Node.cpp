/*
 * Implements the handles through which callers read and change an XML tree. Each filled handle
 * raises a count on its node's link, which keeps the node's whole tree alive; NodeAccess::Get
 * turns a handle into node data and throws when it is empty. Reading follows the links between
 * nodes. Inserting a child checks the request first, then takes the node out of its old tree with
 * Detach and puts it into the new one with Attach, so a refused call changes nothing. Both need a
 * handle to the moving node, which the methods have as a parameter or a local.
 */
#include "platform/xml/Node.h"

#include "platform/com/ComError.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Escape.h"
#include "platform/xml/NodeData.h"
#include "platform/xml/Query.h"
#include "platform/xml/Serializer.h"

#include <utility>

namespace Xml {

namespace {

NodeData& GetElement(const Node& node)
{
    NodeData& data = NodeAccess::Get(node);
    if (data.type != NodeType::Element)
        throw ComError(E_INVALIDARG, u"Only elements have attributes.");
    return data;
}

/// Comments and instructions can't escape the characters that end them.
void RefuseTerminator(NodeType type, std::u16string_view value)
{
    // A single hyphen at the end counts too, because it would join the closing "-->" and form a
    // "--" inside the comment.
    const bool endsComment = value.find(u"--") != value.npos || value.ends_with(u'-');
    const bool endsInstruction = value.find(u"?>") != value.npos;
    if ((type == NodeType::Comment && endsComment) || (type == NodeType::ProcessingInstruction && endsInstruction))
        throw ComError(E_INVALIDARG, u"The text would end the comment or instruction that holds it.");
}

// Skips `element`, which may only be moving within this document, and `replaced`, which is about
// to leave. An element can therefore replace the top one, but not be appended beside it.
bool HasOtherElement(const NodeData& document, const NodeData& element, const NodeData* replaced)
{
    for (const NodeData* child = document.children.first; child; child = child->next) {
        if (child->type == NodeType::Element && child != &element && child != replaced)
            return true;
    }
    return false;
}

void CheckPlace(const NodeData& parent, const NodeData& child, const NodeData* replaced = nullptr)
{
    const auto refuse = [](std::u16string_view reason) { throw ComError(E_INVALIDARG, reason); };
    if (HasValue(parent.type))
        refuse(u"Only elements and documents have children.");
    if (child.type == NodeType::Attribute || child.type == NodeType::Document)
        refuse(u"Attributes and documents cannot be children.");
    // A child without children can't contain the parent, so the climb through the ancestors is
    // spared for it.
    if (&parent == &child || (child.children.first && IsWithin(parent, child)))
        refuse(u"A node cannot be put below itself.");
    if (parent.type == NodeType::Element)
        return;
    if (IsText(child.type))
        refuse(u"A document holds no text outside its element.");
    if (child.type == NodeType::Element && HasOtherElement(parent, child, replaced))
        refuse(u"A document has only one element at its top.");
}

// Names are resolved on the way, because the copy may stand where the declaration of a prefix is
// out of reach.
void CopyValues(const NodeData& source, NodeData& copy)
{
    copy.value = source.value;
    for (const NodeData* attribute = source.attributes.first; attribute; attribute = attribute->next)
        AppendNew(copy, NodeType::Attribute, ResolvedName(*attribute)).value = attribute->value;
}

// Walks the source without recursion, so deep trees need no stack. `parent` is the copy of the
// current node's parent, and both move down and up together. With a and c below the source and b
// below a, the walk copies a, then b into the copy of a, climbs back to a, and adds c to the
// target. Reaching the source again ends it, so its own siblings are not copied.
void CopyChildren(const NodeData& source, NodeData& target)
{
    NodeData* parent = &target;
    for (const NodeData* node = source.children.first; node;) {
        NodeData& copy = AppendNew(*parent, node->type, ResolvedName(*node));
        CopyValues(*node, copy);
        if (node->children.first) {
            parent = &copy;
            node = node->children.first;
            continue;
        }
        while (node != &source && !node->next) {
            node = node->parent;
            parent = parent->parent;
        }
        node = node == &source ? nullptr : node->next;
    }
}

} // namespace

Node::Node(NodeData* data) noexcept : m_data(data)
{
    if (m_data)
        m_data->link.AddHandle();
}

Node::Node(const Node& other) noexcept : Node(other.m_data) {}

// The count stays as it is, since the new handle takes over the one that the other held.
Node::Node(Node&& other) noexcept : m_data(std::exchange(other.m_data, nullptr)) {}

// The parameter is already a handle of its own, so assigning a handle to itself does no harm.
// After the swap it holds the old node and releases it on return.
Node& Node::operator=(Node other) noexcept
{
    std::swap(m_data, other.m_data);
    return *this;
}

Node::~Node()
{
    if (m_data)
        m_data->link.ReleaseHandle();
}

NodeType Node::Type() const
{
    return NodeAccess::Get(*this).type;
}

std::u16string_view Node::Name() const
{
    return NodeAccess::Get(*this).name->Qualified();
}

std::u16string_view Node::BaseName() const
{
    return NodeAccess::Get(*this).name->Base();
}

std::u16string_view Node::Prefix() const
{
    return NodeAccess::Get(*this).name->Prefix();
}

std::u16string_view Node::NamespaceUri() const
{
    return NamespaceOf(NodeAccess::Get(*this));
}

std::u16string_view Node::Value() const
{
    const NodeData& data = NodeAccess::Get(*this);
    if (!HasValue(data.type))
        throw ComError(DISP_E_TYPEMISMATCH, u"The node has no value.");
    return data.value;
}

void Node::SetValue(std::u16string_view value)
{
    NodeData& data = NodeAccess::Get(*this);
    if (!HasValue(data.type))
        throw ComError(DISP_E_TYPEMISMATCH, u"The node has no value.");
    RefuseTerminator(data.type, value);
    data.value = ToXmlCharacters(value);
}

std::u16string Node::InnerText() const
{
    return TextBelow(NodeAccess::Get(*this));
}

void Node::SetInnerText(std::u16string_view text)
{
    NodeData& data = NodeAccess::Get(*this);
    // Other nodes take the text as their value, and a document throws there because it has none.
    if (data.type != NodeType::Element)
        return SetValue(text);
    // The new text is created before the children go, because `text` may be a view of the value of
    // one of them. An empty text leaves the element without children.
    const Node textNode = text.empty() ? Node() : OwnerDocument().CreateText(text);
    while (data.children.first)
        RemoveChild(Node(data.children.first));
    if (textNode)
        AppendChild(textNode);
}

Node Node::Parent() const
{
    return Node(NodeAccess::Get(*this).parent);
}

Node Node::FirstChild() const
{
    return Node(NodeAccess::Get(*this).children.first);
}

Node Node::LastChild() const
{
    return Node(NodeAccess::Get(*this).children.last);
}

Node Node::NextSibling() const
{
    return Node(NodeAccess::Get(*this).next);
}

std::vector<Node> Node::Children() const
{
    std::vector<Node> children;
    for (NodeData* child = NodeAccess::Get(*this).children.first; child; child = child->next)
        children.push_back(Node(child));
    return children;
}

Document Node::OwnerDocument() const
{
    // A removed node sits in a separate tree, but that tree still refers to the tree of its
    // document, whose root is the document node.
    return NodeAccess::ToDocument(NodeAccess::Get(*this).link.Get().DocumentTree().Root());
}

std::size_t Node::AttributeCount() const
{
    std::size_t count = 0;
    for (const NodeData* attribute = NodeAccess::Get(*this).attributes.first; attribute; attribute = attribute->next)
        ++count;
    return count;
}

Node Node::AttributeAt(std::size_t index) const
{
    // An index past the end runs off the chain and gives an empty handle.
    NodeData* attribute = NodeAccess::Get(*this).attributes.first;
    for (; attribute && index > 0; --index)
        attribute = attribute->next;
    return Node(attribute);
}

Node Node::FindAttribute(std::u16string_view name) const
{
    return Node(Xml::FindAttribute(NodeAccess::Get(*this), name));
}

// A missing attribute and an empty one give the same result here. FindAttribute tells them apart.
std::u16string_view Node::GetAttribute(std::u16string_view name) const
{
    const NodeData* const attribute = Xml::FindAttribute(NodeAccess::Get(*this), name);
    return attribute ? std::u16string_view(attribute->value) : std::u16string_view();
}

void Node::SetAttribute(std::u16string_view name, std::u16string_view value)
{
    NodeData& element = GetElement(*this);
    if (NodeData* const existing = Xml::FindAttribute(element, name)) {
        existing->value = ToXmlCharacters(value);
        return;
    }
    // The attribute gets its value before it joins the element, and this local is the handle that
    // Attach demands.
    Node attribute = OwnerDocument().CreateAttribute(name);
    attribute.SetValue(value);
    Attach(element, *attribute.m_data, nullptr);
}

void Node::SetAttribute(std::u16string_view name, std::int64_t value)
{
    SetAttribute(name, PrintNumber(value));
}

void Node::SetAttributeNode(const Node& attribute)
{
    NodeData& element = GetElement(*this);
    NodeData& added = NodeAccess::Get(attribute);
    if (added.type != NodeType::Attribute)
        throw ComError(E_INVALIDARG, u"The node is no attribute.");
    const Node replaced = FindAttribute(added.name->Qualified());
    if (replaced == attribute)
        return;
    Detach(added);
    // Read before the old attribute is detached, as that clears its links. Replacing b in a, b, c
    // thus inserts the new one before c.
    NodeData* const next = replaced ? replaced.m_data->next : nullptr;
    if (replaced)
        Detach(*replaced.m_data);
    Attach(element, added, next);
}

bool Node::RemoveAttribute(std::u16string_view name)
{
    // Called only for its check, which throws when the node isn't an element.
    GetElement(*this);
    const Node attribute = FindAttribute(name);
    if (attribute)
        Detach(*attribute.m_data);
    return static_cast<bool>(attribute);
}

Node Node::AppendChild(const Node& child)
{
    return InsertBefore(child, Node());
}

Node Node::InsertBefore(const Node& child, const Node& next)
{
    NodeData& parent = NodeAccess::Get(*this);
    NodeData& inserted = NodeAccess::Get(child);
    CheckPlace(parent, inserted);
    // An attribute also has the element as its parent, so the parent alone doesn't prove that
    // `next` is a child.
    if (next && (next.m_data->parent != &parent || next.Type() == NodeType::Attribute))
        throw ComError(E_INVALIDARG, u"The node to insert before is no child of this one.");
    // Detaching the child would take away the very node to insert before, and it already stands in
    // the right place.
    if (child == next)
        return child;
    Detach(inserted);
    Attach(parent, inserted, next.m_data);
    return child;
}

Node Node::RemoveChild(const Node& child)
{
    NodeData& removed = NodeAccess::Get(child);
    if (removed.parent != &NodeAccess::Get(*this) || removed.type == NodeType::Attribute)
        return Node();
    Detach(removed);
    return child;
}

Node Node::ReplaceChild(const Node& replacement, const Node& child)
{
    NodeData& parent = NodeAccess::Get(*this);
    NodeData& added = NodeAccess::Get(replacement);
    NodeData& replaced = NodeAccess::Get(child);
    if (replaced.parent != &parent || replaced.type == NodeType::Attribute)
        return Node();
    CheckPlace(parent, added, &replaced);
    if (replacement == child)
        return child;
    // The replacement leaves its old place before `next` is read, because it may be the next
    // sibling itself. Replacing a by b in a, b, c finds c as the next node and gives b, c.
    Detach(added);
    NodeData* const next = replaced.next;
    Detach(replaced);
    Attach(parent, added, next);
    return child;
}

Node Node::Clone(bool deep) const
{
    const NodeData& source = NodeAccess::Get(*this);
    const bool isDocument = source.type == NodeType::Document;
    // The copy has no parent to look up prefixes through, so it takes the resolved name. The
    // handle keeps its new tree alive while the values and children are added.
    const Node clone(isDocument ? CreateDocument() : CreateAlone(source.link.Get(), source.type, ResolvedName(source)));
    if (isDocument)
        clone.m_data->link.Get().selectionPrefixes = source.link.Get().selectionPrefixes;
    CopyValues(source, *clone.m_data);
    if (deep)
        CopyChildren(source, *clone.m_data);
    return clone;
}

Node Node::SelectSingleNode(std::u16string_view query) const
{
    return Node(SelectFirst(NodeAccess::Get(*this), query));
}

std::vector<Node> Node::SelectNodes(std::u16string_view query) const
{
    std::vector<Node> nodes;
    // With a handle for each match, the results stay valid even if their nodes are removed later.
    for (NodeData* node : SelectAll(NodeAccess::Get(*this), query))
        nodes.push_back(Node(node));
    return nodes;
}

std::u16string Node::ToXml() const
{
    return Serialize(NodeAccess::Get(*this));
}

} // namespace Xml
