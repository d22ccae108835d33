/*
 * Links nodes into trees and decides when they are freed. A node belongs to one tree at a time,
 * either a document's or a separate one for a created or removed node, and a tree deletes the
 * nodes below its root when its last reference goes. A node counts as one reference however many
 * handles it has, and a separate tree holds one on its document's tree. Detach and Attach move a
 * whole subtree by switching the link of every node in it.
 */
#include "platform/xml/NodeData.h"

#include "platform/com/ComError.h"

#include <algorithm>
#include <exception>
#include <utility>

namespace Xml {

namespace {

/// Deletes a whole tree. It keeps a list of nodes to delete instead of recursing, so deep trees need no stack.
void DeleteAll(NodeData* root) noexcept
{
    // The nodes' own `next` links form the list. For a root with children a, b and an attribute x,
    // it holds x, a, b after the first round.
    NodeData* pending = root;
    const auto putInFront = [&pending](const NodeChain& chain) {
        if (!chain.first)
            return;
        chain.last->next = pending;
        pending = chain.first;
    };
    while (pending) {
        const std::unique_ptr<NodeData> node(std::exchange(pending, pending->next));
        putInFront(node->children);
        putInFront(node->attributes);
    }
}

/// Calls the function for the node, all nodes below it, and all their attributes.
template <typename Function>
void ForEachNode(NodeData& top, Function function)
{
    for (NodeData* node = &top; node; node = NextBelow(top, *node)) {
        function(*node);
        for (NodeData* attribute = node->attributes.first; attribute; attribute = attribute->next)
            function(*attribute);
    }
}

std::u16string ReservedUri(std::u16string_view qualified)
{
    if (qualified == u"xmlns" || qualified.starts_with(u"xmlns:"))
        return std::u16string(DeclarationUri);
    return std::u16string(qualified.starts_with(u"xml:") ? XmlPrefixUri : u"");
}

} // namespace

// The base starts after the first colon, at index 2 for "p:item". Without a colon, `npos + 1`
// wraps to 0, which marks a name without a prefix.
NodeName::NodeName(std::u16string qualified, std::u16string uri)
    : m_qualified(std::move(qualified))
    , m_uri(uri.empty() ? ReservedUri(m_qualified) : std::move(uri))
    , m_baseStart(m_qualified.find(u':') + 1)
{
}

Tree::Tree(NodeData* root, Tree* document) : m_root(root), m_document(document)
{
    if (m_document)
        m_document->AddReference();
}

Tree::~Tree()
{
    DeleteAll(m_root);
    if (m_document)
        m_document->Release();
}

void Tree::Release() noexcept
{
    if (m_references.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete this;
}

void TreeLink::AddHandle() noexcept
{
    const std::uint64_t before = m_bits.fetch_add(1, std::memory_order_relaxed);
    if ((before & CountMask) == 0)
        ToTree(before).AddReference();
    // A full count of 1,048,575 has just carried into the address bits, so the link no longer
    // leads to its tree and the program must end.
    if ((before & CountMask) == CountMask)
        std::terminate();
}

void TreeLink::ReleaseHandle() noexcept
{
    // Only the earlier value is used from here on. Once the count is down, another thread may move
    // the node, and the release may delete the tree together with this link.
    const std::uint64_t before = m_bits.fetch_sub(1, std::memory_order_acq_rel);
    if ((before & CountMask) == 1)
        ToTree(before).Release();
}

void TreeLink::MoveTo(Tree& tree) noexcept
{
    std::uint64_t before = m_bits.load(std::memory_order_acquire);
    if ((before & CountMask) == 0)
        return m_bits.store(ToBits(tree), std::memory_order_relaxed);
    // Taken before the swap, because right after it another thread may drop the last handle and
    // release this reference. A failed swap reloads `before`, so the count carried over is
    // current.
    tree.AddReference();
    while (!m_bits.compare_exchange_weak(before, ToBits(tree) | (before & CountMask), std::memory_order_acq_rel)) {
    }
    // If the last handle has gone in the meantime, the node no longer counts as a reference, so the one taken in
    // advance is released.
    ((before & CountMask) == 0 ? tree : ToTree(before)).Release();
}

void NodeChain::Insert(NodeData& node, NodeData* next) noexcept
{
    node.next = next;
    node.previous = next ? next->previous : last;
    (node.previous ? node.previous->next : first) = &node;
    (next ? next->previous : last) = &node;
}

void NodeChain::Remove(NodeData& node) noexcept
{
    (node.previous ? node.previous->next : first) = node.next;
    (node.next ? node.next->previous : last) = node.previous;
    node.previous = nullptr;
    node.next = nullptr;
}

NodeData& NodeAccess::Get(const Node& node)
{
    if (!node.m_data)
        throw ComError(E_POINTER);
    return *node.m_data;
}

// The names are never freed, so they stay usable while static objects are destroyed at exit. Call
// this only for types without a name of their own, as an element would get "#document".
const NamePtr& NameOf(NodeType type)
{
    const auto make = [](const char16_t* name) -> const NamePtr& {
        return *new NamePtr(std::make_shared<const NodeName>(name, u""));
    };
    static const NamePtr& text = make(u"#text");
    static const NamePtr& data = make(u"#cdata-section");
    static const NamePtr& comment = make(u"#comment");
    static const NamePtr& document = make(u"#document");
    switch (type) {
    case NodeType::Text:
        return text;
    case NodeType::CData:
        return data;
    case NodeType::Comment:
        return comment;
    default:
        return document;
    }
}

NodeData* NextBelow(const NodeData& top, const NodeData& node)
{
    if (node.children.first)
        return node.children.first;
    for (const NodeData* current = &node; current && current != &top; current = current->parent) {
        if (current->next)
            return current->next;
    }
    return nullptr;
}

bool IsWithin(const NodeData& node, const NodeData& top)
{
    const NodeData* current = &node;
    while (current && current != &top)
        current = current->parent;
    return current != nullptr;
}

NodeData* FindAttribute(const NodeData& element, std::u16string_view name)
{
    NodeData* attribute = element.attributes.first;
    while (attribute && attribute->name->Qualified() != name)
        attribute = attribute->next;
    return attribute;
}

std::optional<Declaration> ToDeclaration(const NodeData& attribute)
{
    const NodeName& name = *attribute.name;
    if (name.Uri() != DeclarationUri)
        return std::nullopt;
    return Declaration{name.Prefix().empty() ? std::u16string_view() : name.Base(), attribute.value};
}

std::u16string_view FindNamespace(const NodeData* element, std::u16string_view prefix)
{
    // The nearest declaration wins. An empty one ends the search too, so it hides a default
    // namespace declared further out.
    for (; element; element = element->parent) {
        for (const NodeData* attribute = element->attributes.first; attribute; attribute = attribute->next) {
            const auto declaration = ToDeclaration(*attribute);
            if (declaration && declaration->prefix == prefix)
                return declaration->uri;
        }
    }
    return {};
}

std::u16string_view NamespaceOf(const NodeData& node)
{
    if (!node.name->IsUnresolved())
        return node.name->Uri();
    // An attribute starts at its element, where the declarations are. Without a parent it finds
    // nothing.
    return FindNamespace(node.type == NodeType::Attribute ? node.parent : &node, node.name->Prefix());
}

NamePtr ResolvedName(const NodeData& node)
{
    if (!node.name->IsUnresolved())
        return node.name;
    return std::make_shared<const NodeName>(std::u16string(node.name->Qualified()), std::u16string(NamespaceOf(node)));
}

NodeData& AppendNew(NodeData& parent, NodeType type, NamePtr name)
{
    auto* const node = new NodeData(parent.link.Get(), type, std::move(name));
    node->parent = &parent;
    parent.ChainOf(type).Insert(*node, nullptr);
    return *node;
}

NodeData* CreateAlone(Tree& tree, NodeType type, NamePtr name)
{
    // The tree comes first because the node's link needs its address. It has no reference yet, so
    // the caller must put the node in a handle, which then keeps both alive.
    auto* const alone = new Tree(nullptr, &tree.DocumentTree());
    alone->SetRoot(new NodeData(*alone, type, std::move(name)));
    return alone->Root();
}

NodeData* CreateDocument()
{
    auto* const tree = new Tree(nullptr, nullptr);
    tree->SetRoot(new NodeData(*tree, NodeType::Document, NameOf(NodeType::Document)));
    return tree->Root();
}

void Detach(NodeData& node)
{
    if (!node.parent)
        return;
    // Prefixes are looked up through the parents, so names are resolved while the node is still
    // linked to them.
    ForEachNode(node, [](NodeData& leaving) { leaving.name = ResolvedName(leaving); });
    auto* const alone = new Tree(&node, &node.link.Get().DocumentTree());
    // Unlinking comes before the moves, as these may release the last reference to the old tree,
    // which then deletes everything still below its root.
    node.parent->ChainOf(node.type).Remove(node);
    node.parent = nullptr;
    ForEachNode(node, [alone](NodeData& moved) { moved.link.MoveTo(*alone); });
}

void Attach(NodeData& parent, NodeData& node, NodeData* next)
{
    Tree& tree = parent.link.Get();
    Tree& alone = node.link.Get();
    // The moves may release every other reference to `alone`, which would delete the nodes during
    // the walk. This one holds it until its root is cleared, so that its end leaves the nodes to
    // their new tree.
    alone.AddReference();
    ForEachNode(node, [&tree](NodeData& moved) { moved.link.MoveTo(tree); });
    alone.SetRoot(nullptr);
    alone.Release();
    node.parent = &parent;
    parent.ChainOf(node.type).Insert(node, next);
}

} // namespace Xml
