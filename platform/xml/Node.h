#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Xml {

class Document;
struct NodeData;

enum class NodeType : std::uint8_t
{
    Element = 1,
    Attribute = 2,
    Text = 3,
    CData = 4,
    ProcessingInstruction = 7,
    Comment = 8,
    Document = 9,
};

/// Refers to a node. The handle keeps the node and its document alive, even when the node was removed.
///
/// A default-constructed handle is empty. Its functions throw a `ComError` with E_POINTER, except for the tests and
/// comparisons. Text views that a handle returns are valid until the node is changed or destroyed.
///
/// Several threads may read a document while no thread changes it.
class Node
{
public:
    Node() noexcept = default;
    Node(const Node& other) noexcept;
    Node(Node&& other) noexcept;
    Node& operator=(Node other) noexcept;
    ~Node();

    explicit operator bool() const noexcept { return m_data != nullptr; }
    friend bool operator==(const Node& left, const Node& right) noexcept { return left.m_data == right.m_data; }

    NodeType Type() const;
    bool IsElement() const { return *this && Type() == NodeType::Element; }

    /// Returns the name as it is written, with its prefix. Nodes without a name have "#text", "#comment", "#document".
    std::u16string_view Name() const;
    std::u16string_view BaseName() const;
    std::u16string_view Prefix() const;
    std::u16string_view NamespaceUri() const;

    /// Returns the value of an attribute, a text or a comment. Throws a `ComError` with DISP_E_TYPEMISMATCH for an
    /// element, which has none.
    std::u16string_view Value() const;
    /// XML can't hold every character. The value is cut at a NUL, and other forbidden characters become U+FFFD.
    void SetValue(std::u16string_view value);

    /// Returns all text below the node as one text, without white space around it.
    std::u16string InnerText() const;
    /// Replaces all children by a single text.
    void SetInnerText(std::u16string_view text);

    Node Parent() const;
    Node FirstChild() const;
    Node LastChild() const;
    Node NextSibling() const;
    /// Returns the current children. Later changes of the tree don't change the list.
    std::vector<Node> Children() const;
    /// Returns the document that the node belongs to, even when it was removed. A document returns itself.
    Document OwnerDocument() const;

    // Only elements have attributes. They keep their written order, and include the namespace declarations.
    std::size_t AttributeCount() const;
    Node AttributeAt(std::size_t index) const;
    /// Finds an attribute by its written name. Returns an empty handle when there is none.
    Node FindAttribute(std::u16string_view name) const;
    /// Returns the value of an attribute by its written name, or an empty text when there is none.
    std::u16string_view GetAttribute(std::u16string_view name) const;
    /// A replaced attribute keeps its place. A new one is added at the end. Throws when the node isn't an element.
    void SetAttribute(std::u16string_view name, std::u16string_view value);
    void SetAttribute(std::u16string_view name, std::int64_t value);
    /// Adds an attribute that was created separately, or replaces the one with the same name.
    void SetAttributeNode(const Node& attribute);
    bool RemoveAttribute(std::u16string_view name);

    // These first remove the inserted node from its old parent, even if that is in another document.
    Node AppendChild(const Node& child);
    /// Appends when `next` is empty.
    Node InsertBefore(const Node& child, const Node& next);
    /// Returns an empty handle when `child` is no child of this node.
    Node RemoveChild(const Node& child);
    Node ReplaceChild(const Node& replacement, const Node& child);
    /// Returns a copy without a parent in the same document. A copy of a document is a new document.
    Node Clone(bool deep) const;

    /// Returns the first match in document order, or an empty handle. Query.h describes the query language.
    Node SelectSingleNode(std::u16string_view query) const;
    /// Returns all current matches in document order.
    std::vector<Node> SelectNodes(std::u16string_view query) const;

    /// Returns the node as a text that can be loaded on its own, so an element declares all namespaces that it uses. In
    /// a document, carriage return and line feed follow each node at the top level.
    std::u16string ToXml() const;

protected:
    explicit Node(NodeData* data) noexcept;
    friend struct NodeAccess;

    NodeData* m_data = nullptr;
};

} // namespace Xml
