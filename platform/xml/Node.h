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

/// A counted handle to a node. It keeps the node and its document alive, also after the node was removed.
///
/// A default-constructed handle is empty. Calling anything but the tests on it throws a `ComError` with E_POINTER.
/// Views that it returns hold until that node is changed or let go.
///
/// Several threads may read a document while nobody changes it.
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

    /// The name as it is written, with its prefix. Nodes without a name have "#text", "#comment", "#document".
    std::u16string_view Name() const;
    std::u16string_view BaseName() const;
    std::u16string_view Prefix() const;
    std::u16string_view NamespaceUri() const;

    /// The value of an attribute, a text or a comment. An element has none: DISP_E_TYPEMISMATCH is thrown.
    std::u16string_view Value() const;
    /// XML cannot hold every character: the value ends at a NUL, and other forbidden ones become U+FFFD.
    void SetValue(std::u16string_view value);

    /// All text below the node in one, without white space around it.
    std::u16string InnerText() const;
    /// Replaces all children by one text.
    void SetInnerText(std::u16string_view text);

    Node Parent() const;
    Node FirstChild() const;
    Node LastChild() const;
    Node NextSibling() const;
    /// As they are now; later changes of the tree don't change the list.
    std::vector<Node> Children() const;
    /// The document that the node belongs to, also when it was removed; a document is its own.
    Document OwnerDocument() const;

    // Attributes, in their written order; namespace declarations are among them. Only elements have any.
    std::size_t AttributeCount() const;
    Node AttributeAt(std::size_t index) const;
    /// By its written name; empty when there is none.
    Node FindAttribute(std::u16string_view name) const;
    /// The value by the attribute's written name; an empty text when there is none.
    std::u16string_view GetAttribute(std::u16string_view name) const;
    /// A replaced attribute keeps its place, a new one goes last. Throws for anything but an element.
    void SetAttribute(std::u16string_view name, std::u16string_view value);
    void SetAttribute(std::u16string_view name, std::int64_t value);
    /// Adds an attribute that was created alone, or takes the place of the one with its name.
    void SetAttributeNode(const Node& attribute);
    bool RemoveAttribute(std::u16string_view name);

    // An inserted node is removed from its old parent first, even if that is in another document.
    Node AppendChild(const Node& child);
    /// Appends when `next` is empty.
    Node InsertBefore(const Node& child, const Node& next);
    /// Returns an empty handle when it is no child of this node.
    Node RemoveChild(const Node& child);
    Node ReplaceChild(const Node& replacement, const Node& child);
    /// A copy without a parent, in the same document. The copy of a document is another document.
    Node Clone(bool deep) const;

    /// The first match in document order; see Query.h for the language. Empty when nothing matches.
    Node SelectSingleNode(std::u16string_view query) const;
    /// All matches in document order, as they are now.
    std::vector<Node> SelectNodes(std::u16string_view query) const;

    /// The node as a text that loads on its own: an element carries the namespaces that it uses. In a
    /// document, carriage return and line feed follow each node at the top.
    std::u16string ToXml() const;

protected:
    explicit Node(NodeData* data) noexcept;
    friend struct NodeAccess;

    NodeData* m_data = nullptr;
};

} // namespace Xml
