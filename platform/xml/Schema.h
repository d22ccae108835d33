#pragma once

#include "platform/xml/ContentModel.h"
#include "platform/xml/Document.h"
#include "platform/xml/ValueType.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Xml {

struct AttributeType
{
    /// Absent when any text is allowed.
    std::optional<ValueType> value;
    bool isRequired = false;
    std::optional<std::u16string> defaultValue;
};

/// The key is the name.
using AttributeTypes = std::map<std::u16string, std::shared_ptr<const AttributeType>, std::less<>>;

/// Describes an attribute that an element may have.
struct AttributeUse
{
    QualifiedName name;
    /// The schema uses this prefix. It is empty when the attribute belongs to the schema's own namespace.
    std::u16string prefix;
    /// This is null when another schema declares the attribute.
    std::shared_ptr<const AttributeType> type;
    /// These override the settings of the type.
    std::optional<bool> isRequired;
    std::optional<std::u16string> defaultValue;
};

struct ElementType
{
    /// Open elements may also hold attributes and elements that the schema doesn't name.
    bool isOpen = true;
    bool mayHoldElements = true;
    bool mayHoldText = true;
    /// Absent when any text is allowed.
    std::optional<ValueType> text;
    std::vector<AttributeUse> attributes;
    ContentModel children;
};

/// Holds the element and attribute types of one namespace, as a data-reduced schema declares them.
class Schema
{
public:
    /// Throws a `ComError` that describes what is wrong.
    Schema(std::u16string_view namespaceUri, const Document& document);

    /// Returns null when the schema doesn't declare the element.
    const ElementType* FindElementType(std::u16string_view name) const;
    std::shared_ptr<const AttributeType> FindAttributeType(std::u16string_view name) const;

private:
    AttributeTypes m_attributeTypes;
    std::map<std::u16string, ElementType, std::less<>> m_elementTypes;
};

} // namespace Xml
