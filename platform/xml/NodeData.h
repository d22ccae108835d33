#pragma once

#include "platform/xml/Document.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Handles (`Node`) refer to these nodes and the trees that they form.

namespace Xml {

constexpr std::u16string_view DeclarationUri = u"http://www.w3.org/2000/xmlns/";
constexpr std::u16string_view XmlPrefixUri = u"http://www.w3.org/XML/1998/namespace";
constexpr std::u16string_view StylesheetUri = u"http://www.w3.org/1999/XSL/Transform";

/// Holds a name as it is written, and its namespace. Many nodes share one.
class NodeName
{
public:
    NodeName(std::u16string qualified, std::u16string uri);

    std::u16string_view Qualified() const { return m_qualified; }
    std::u16string_view Prefix() const { return Qualified().substr(0, m_baseStart ? m_baseStart - 1 : 0); }
    std::u16string_view Base() const { return Qualified().substr(m_baseStart); }
    std::u16string_view Uri() const { return m_uri; }

    /// Returns whether the node was created by its written name alone. The declarations around it then tell what its
    /// prefix stands for.
    bool IsUnresolved() const { return m_baseStart != 0 && m_uri.empty(); }

private:
    std::u16string m_qualified;
    std::u16string m_uri;
    std::size_t m_baseStart;
};

using NamePtr = std::shared_ptr<const NodeName>;

/// Pairs a prefix with the namespace that it stands for.
struct Declaration
{
    std::u16string_view prefix;
    std::u16string_view uri;
};

/// Holds the prefixes of a document's queries.
struct SelectionPrefixes
{
    std::u16string text;
    std::vector<std::pair<std::u16string, std::u16string>> uris;
};

/// Holds a document, or a node outside any document, because it was created or removed. A tree lives as long as there
/// are handles to its nodes, or other trees that belong to its document.
class alignas(16) Tree
{
public:
    /// `document` is empty for the tree of a document itself.
    Tree(NodeData* root, Tree* document);
    Tree(const Tree&) = delete;
    Tree& operator=(const Tree&) = delete;

    void AddReference() noexcept { m_references.fetch_add(1, std::memory_order_relaxed); }
    void Release() noexcept;

    NodeData* Root() const { return m_root; }
    void SetRoot(NodeData* root) { m_root = root; }
    /// Returns the tree of the document that this one belongs to. A document's tree returns itself.
    Tree& DocumentTree() { return m_document ? *m_document : *this; }

    SelectionPrefixes selectionPrefixes;

private:
    ~Tree();

    std::atomic<std::uint32_t> m_references = 0;
    NodeData* m_root;
    Tree* m_document;
};

/// Holds the tree of a node and the number of handles to the node in one atomic value, as a thread may release a handle
/// while another thread moves the node. While there are handles, the node counts as one reference to its tree.
class TreeLink
{
public:
    explicit TreeLink(Tree& tree) noexcept : m_bits(ToBits(tree)) {}

    Tree& Get() const noexcept { return ToTree(m_bits.load(std::memory_order_relaxed)); }
    void AddHandle() noexcept;
    void ReleaseHandle() noexcept;
    void MoveTo(Tree& tree) noexcept;

private:
    // A user address has 48 bits, and the alignment of `Tree` leaves the last four of them empty.
    static constexpr int CountBits = 20;
    static constexpr std::uint64_t CountMask = (std::uint64_t{1} << CountBits) - 1;
    static_assert(sizeof(void*) == sizeof(std::uint64_t) && alignof(Tree) >= 16);

    static std::uint64_t ToBits(Tree& tree) { return reinterpret_cast<std::uint64_t>(&tree) << (CountBits - 4); }
    static Tree& ToTree(std::uint64_t bits) { return *reinterpret_cast<Tree*>((bits & ~CountMask) >> (CountBits - 4)); }

    std::atomic<std::uint64_t> m_bits;
};

/// Links the children or the attributes of a node.
struct NodeChain
{
    NodeData* first = nullptr;
    NodeData* last = nullptr;

    /// Appends when `next` is empty.
    void Insert(NodeData& node, NodeData* next) noexcept;
    void Remove(NodeData& node) noexcept;
};

struct NodeData
{
    NodeData(Tree& tree, NodeType nodeType, NamePtr nodeName) : link(tree), type(nodeType), name(std::move(nodeName)) {}

    TreeLink link;
    NodeType type;
    NamePtr name;
    NodeData* parent = nullptr;
    NodeData* previous = nullptr;
    NodeData* next = nullptr;
    NodeChain children;
    NodeChain attributes;
    std::u16string value;

    /// Returns the chain that holds nodes of this type.
    NodeChain& ChainOf(NodeType nodeType) { return nodeType == NodeType::Attribute ? attributes : children; }
};

/// Returns false for elements and documents, which only have nodes below them.
constexpr bool HasValue(NodeType type)
{
    return type != NodeType::Element && type != NodeType::Document;
}
constexpr bool IsText(NodeType type)
{
    return type == NodeType::Text || type == NodeType::CData;
}

/// Converts nodes to handles and back.
struct NodeAccess
{
    static Node ToNode(NodeData* data) { return Node(data); }
    static Document ToDocument(NodeData* data) { return Document(data); }
    /// Throws a `ComError` with E_POINTER when the handle is empty.
    static NodeData& Get(const Node& node);
};

/// Returns the name of nodes that have none of their own, such as "#text".
const NamePtr& NameOf(NodeType type);

/// Returns the next node in document order, without attributes. Returns null after the last node below `top`.
NodeData* NextBelow(const NodeData& top, const NodeData& node);

/// Returns true for `top` itself and all nodes below it.
bool IsWithin(const NodeData& node, const NodeData& top);

NodeData* FindAttribute(const NodeData& element, std::u16string_view name);

/// Returns what "xmlns" or "xmlns:p" declares, or nothing for any other attribute.
std::optional<Declaration> ToDeclaration(const NodeData& attribute);

/// Returns the namespace that the prefix stands for at the element. It is empty when nothing declares the prefix.
std::u16string_view FindNamespace(const NodeData* element, std::u16string_view prefix);
std::u16string_view NamespaceOf(const NodeData& node);

/// Returns the node's name together with the namespace that its prefix stands for here. Use it to move a node to
/// another place.
NamePtr ResolvedName(const NodeData& node);

/// Adds a new attribute or child after the others.
NodeData& AppendNew(NodeData& parent, NodeType type, NamePtr name);

/// Creates a node in a tree of its own, which belongs to the document of the given tree.
NodeData* CreateAlone(Tree& tree, NodeType type, NamePtr name);

/// Creates an empty document. It lives until the last handle to it is released.
NodeData* CreateDocument();

/// Moves the node from its parent to a tree of its own. The caller must hold a handle to it.
void Detach(NodeData& node);

/// Inserts a node without a parent among the attributes or children of its new parent, at the end when `next` is null.
/// The caller must hold handles to both.
void Attach(NodeData& parent, NodeData& node, NodeData* next);

} // namespace Xml
