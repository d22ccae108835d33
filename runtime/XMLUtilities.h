#pragma once

#include "platform/xml/Node.h"

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

/// Tells what happens when a value is missing: an optional one is an empty text, a mandatory one throws.
enum class Presence
{
    Optional,
    Mandatory
};

enum class ChildPlace
{
    First,
    Last
};

/// Truth values are written as 1 or 0.
struct XmlAttribute
{
    std::u16string_view name;
    std::variant<std::u16string_view, std::int64_t> value;
};

/// Reads and changes documents by query. Unless stated otherwise, an empty node throws InvalidArgument.
class CXMLUtilities
{
public:
    /// Returns the value of the attribute or text that the query selects. Throws InvalidXPath when a mandatory one is
    /// missing.
    static std::u16string GetNodeValue(const Xml::Node& node, std::u16string_view query,
                                       Presence presence = Presence::Optional);
    /// Does nothing when the node is empty or nothing is selected.
    static void SetNodeValue(const Xml::Node& node, std::u16string_view query, std::u16string_view value);

    // An empty query selects the node itself.

    /// The attribute is found by its written name or by its name without prefix. Throws InvalidXPath when a mandatory
    /// element is missing, and MissingXmlAttribute when a mandatory attribute is.
    static std::u16string GetAttributeValue(const Xml::Node& node, std::u16string_view query, std::u16string_view name,
                                            Presence presence = Presence::Optional);
    /// Does nothing when the query selects nothing.
    static void SetAttributeValue(const Xml::Node& node, std::u16string_view query, std::u16string_view name,
                                  std::u16string_view value);

    /// Does nothing when the attribute doesn't exist.
    static void RemoveXMLAttribute(Xml::Node element, std::u16string_view name);
    static void RemoveXMLElement(const Xml::Node& node);
    static void ReplaceXMLElement(const Xml::Node& node, const Xml::Node& replacement);

    /// Appends a new element. Throws a `ComError` with E_POINTER when the parent is empty.
    static Xml::Node AddElement(const Xml::Node& parent, std::u16string_view name,
                                std::initializer_list<XmlAttribute> attributes = {});
    // Throws a `ComError` with E_POINTER when the parent is empty. To insert a copy, pass `child.Clone(true)`.
    static void InsertChild(Xml::Node parent, const Xml::Node& child, ChildPlace place = ChildPlace::Last);
    static void InsertChildAt(const Xml::Node& node, std::u16string_view query, const Xml::Node& child,
                              ChildPlace place = ChildPlace::Last);
    /// Inserts the child after the leading comments and the leading children with these names. Pass the names that the
    /// schema puts in front.
    static void InsertChildInOrder(Xml::Node parent, const Xml::Node& child,
                                   std::span<const std::u16string_view> precedingNames);
    static void InsertChildInOrder(Xml::Node parent, const Xml::Node& child,
                                   std::initializer_list<std::u16string_view> precedingNames)
    {
        InsertChildInOrder(std::move(parent), child, std::span(precedingNames.begin(), precedingNames.size()));
    }

    /// Returns a deep copy without parent, whose root is in another namespace. An empty namespace keeps the node's own.
    static Xml::Node CloneNode(const Xml::Node& node, std::u16string_view namespaceUri = {});
    /// Returns a deep copy without parent, whose root has another name.
    static Xml::Node CloneNodeAs(const Xml::Node& node, std::u16string_view name);
};
