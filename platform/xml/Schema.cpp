/*
 * Turns the document of a data-reduced schema into tables of attribute types and element types.
 * The constructor works in passes: it reads the shared attribute types, enters an empty element
 * type for each declared name, and then fills each entry with its own `ElementTypeReader`. The
 * reader collects the attributes first and then builds the content model from the inside out.
 * References to the schema's own namespace are resolved at once, so the passes must keep their
 * order, while references to other namespaces are left open. Errors are thrown as a `ComError`, so
 * a failed read leaves no `Schema` behind.
 */
#include "platform/xml/Schema.h"

#include "platform/com/ComError.h"
#include "platform/text/Characters.h"
#include "platform/text/Format.h"
#include "platform/xml/NodeData.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

namespace Xml {

namespace {

template <typename... Arguments>
[[noreturn]] void Fail(std::u16string_view format, const Arguments&... arguments)
{
    throw ComError(E_FAIL, Format(format, arguments...));
}

// Tells how the parts of a group combine: one after another, one of them, or any of them in any
// order and number.
enum class Order
{
    Sequence,
    One,
    Many
};
enum class Content
{
    Empty,
    Text,
    Elements,
    Mixed
};

template <typename Value>
struct Word
{
    std::u16string_view text;
    Value value;
};

/// Returns the value of an attribute that allows only these words.
template <typename Value, std::size_t Count>
std::optional<Value> ReadWord(const Node& declaration, std::u16string_view name, const Word<Value> (&words)[Count])
{
    // A missing attribute gives no value, so the caller can apply its own default. A present one
    // must match a word exactly, including its case.
    const Node attribute = declaration.FindAttribute(name);
    if (!attribute)
        return std::nullopt;
    const auto word = std::ranges::find(words, attribute.Value(), &Word<Value>::text);
    if (word == std::end(words))
        Fail(u"'%s' is no value for the attribute '%s' of '%s'.", attribute.Value(), name, declaration.Name());
    return word->value;
}

std::u16string ReadMandatory(const Node& declaration, std::u16string_view name)
{
    // An empty value is treated like a missing one.
    const std::u16string_view value = declaration.GetAttribute(name);
    if (value.empty())
        Fail(u"'%s' lacks the attribute '%s'.", declaration.Name(), name);
    return std::u16string(value);
}

std::optional<std::u16string> ReadOptional(const Node& declaration, std::u16string_view name)
{
    const Node attribute = declaration.FindAttribute(name);
    // Keeps a missing attribute apart from an empty one, because an empty text is a valid default
    // value.
    return attribute ? std::optional(std::u16string(attribute.Value())) : std::nullopt;
}

// No value means that the declaration doesn't say. `ReadAttributeType` then assumes false, while
// `ReadAttributeUse` keeps the gap so that the type's setting applies.
std::optional<bool> ReadRequired(const Node& declaration)
{
    return ReadWord<bool>(declaration, u"required", {{u"yes", true}, {u"no", false}});
}

/// Attributes that describe data types have a prefix. It distinguishes "dt:type" from "type", which refers to a
/// declaration.
std::u16string_view ReadDataTypeAttribute(const Node& declaration, std::u16string_view baseName)
{
    for (std::size_t i = 0; i < declaration.AttributeCount(); ++i) {
        const Node attribute = declaration.AttributeAt(i);
        // Any prefix is accepted, and the first attribute that fits wins.
        if (!attribute.Prefix().empty() && attribute.BaseName() == baseName)
            return attribute.Value();
    }
    return {};
}

std::vector<std::u16string> SplitWords(std::u16string_view text)
{
    std::vector<std::u16string> words;
    for (;;) {
        text = TrimLeft(text);
        if (text.empty())
            return words;
        // For `ab cd` the first length is 2. The last word may have no white space behind it, and
        // then its length is the size of the rest.
        const std::size_t length = std::min(text.find_first_of(WhiteSpace), text.size());
        words.emplace_back(text.substr(0, length));
        text.remove_prefix(length);
    }
}

/// Returns the declarations below another one. Ignores elements of other namespaces, which are meant for other
/// programs.
std::vector<Node> ReadDeclarations(const Node& parent, std::initializer_list<std::u16string_view> known)
{
    std::vector<Node> declarations;
    for (const Node& child : parent.Children()) {
        if (!child.IsElement() || child.NamespaceUri() != parent.NamespaceUri())
            continue;
        // Unknown elements of the schema's own namespace are errors, so a misspelled declaration
        // isn't silently skipped.
        if (std::ranges::find(known, child.BaseName()) == known.end())
            Fail(u"A '%s' must not stand in a '%s'.", child.Name(), parent.Name());
        declarations.push_back(child);
    }
    return declarations;
}

/// Finds the data type on the declaration itself or on a "datatype" below it.
std::optional<ValueType> ReadValueType(const Node& declaration)
{
    // The type and its list of values come from the same node. A type on the declaration itself
    // wins over a `datatype` below it.
    if (const auto name = ReadDataTypeAttribute(declaration, u"type"); !name.empty())
        return ValueType(name, SplitWords(ReadDataTypeAttribute(declaration, u"values")));
    // The first `datatype` decides, even when it yields no type.
    for (const Node& child : declaration.Children())
        if (child.IsElement() && child.BaseName() == u"datatype")
            return ReadValueType(child);
    return std::nullopt;
}

template <typename Types, typename Type>
void Declare(Types& types, const Node& declaration, Type type)
{
    const std::u16string name = ReadMandatory(declaration, u"name");
    // `emplace` leaves an existing entry as it is and reports that, so a second declaration can't
    // replace the first.
    if (!types.emplace(name, std::move(type)).second)
        Fail(u"'%s' is declared twice.", name);
}

void ReadAttributeType(const Node& declaration, AttributeTypes& types)
{
    // Uses of the attribute share this object, so a type declared inside an element type survives
    // its reader.
    Declare(types, declaration,
            std::make_shared<const AttributeType>(AttributeType{
                .value = ReadValueType(declaration),
                .isRequired = ReadRequired(declaration).value_or(false),
                .defaultValue = ReadOptional(declaration, u"default"),
            }));
}

/// Reads one "ElementType".
class ElementTypeReader
{
public:
    // The schema is still being built when this runs. Its attribute types must be complete, and
    // its element types must at least be entered by name.
    ElementTypeReader(std::u16string_view namespaceUri, const Schema& schema)
        : m_namespace(namespaceUri), m_schema(schema)
    {
    }

    // Moves the result out at the end, so a reader serves for one declaration only.
    ElementType Read(const Node& declaration)
    {
        const Content content = ReadWord<Content>(declaration, u"content",
                                                  {{u"empty", Content::Empty},
                                                   {u"textOnly", Content::Text},
                                                   {u"eltOnly", Content::Elements},
                                                   {u"mixed", Content::Mixed}})
                                    .value_or(Content::Mixed);
        // An element type that states neither `content` nor `model` is mixed and open.
        m_type.isOpen = ReadWord<bool>(declaration, u"model", {{u"open", true}, {u"closed", false}}).value_or(true);
        m_type.mayHoldElements = content != Content::Empty;
        m_type.mayHoldText = content == Content::Text || content == Content::Mixed;
        m_type.text = ReadValueType(declaration);

        const auto declarations = ReadDeclarations(
            declaration, {u"AttributeType", u"attribute", u"element", u"group", u"datatype", u"description"});
        // Attribute types are read before their uses, whatever their order in the document,
        // because `ReadAttributeUse` looks them up at once.
        for (const Node& child : declarations)
            if (child.BaseName() == u"AttributeType")
                ReadAttributeType(child, m_ownTypes);
        for (const Node& child : declarations)
            if (child.BaseName() == u"attribute")
                ReadAttributeUse(child);
        // The declaration itself serves as the outermost group, so its own `order` applies. Mixed
        // content defaults to any order, other content to a sequence.
        m_type.children.SetWhole(ReadGroup(declaration, content == Content::Mixed ? Order::Many : Order::Sequence));
        return std::move(m_type);
    }

private:
    /// A reference without prefix refers to the schema itself.
    QualifiedName ReadReference(const Node& reference) const
    {
        const std::u16string written = ReadMandatory(reference, u"type");
        const std::size_t colon = written.find(u':');
        if (colon == std::u16string::npos)
            return {m_namespace, written};
        // In `x:item` the colon is at 1, so `x` is looked up from the reference node and `item`
        // becomes the name.
        const auto uri = FindNamespace(&NodeAccess::Get(reference), std::u16string_view(written).substr(0, colon));
        if (uri.empty())
            Fail(u"The prefix of '%s' is not declared.", written);
        return {std::u16string(uri), written.substr(colon + 1)};
    }

    void ReadAttributeUse(const Node& reference)
    {
        AttributeUse use{.name = ReadReference(reference),
                         .prefix = {},
                         .type = nullptr,
                         .isRequired = ReadRequired(reference),
                         .defaultValue = ReadOptional(reference, u"default")};
        // Only a type of this schema can be resolved now. Another schema may be added later, so
        // the validator looks up its attribute types when it checks a document.
        if (use.name.namespaceUri == m_namespace) {
            use.type = FindType(use.name.name);
            if (!use.type)
                Fail(u"The attribute type '%s' is not declared.", use.name.name);
        } else {
            // A foreign namespace can only come from a prefix, so there is a colon. The prefix is
            // kept for adding the attribute to documents that lack it.
            const auto written = reference.GetAttribute(u"type");
            use.prefix = written.substr(0, written.find(u':'));
        }
        m_type.attributes.push_back(std::move(use));
    }

    std::shared_ptr<const AttributeType> FindType(const std::u16string& name) const
    {
        // A type declared inside the element type hides a shared one of the same name.
        const auto own = m_ownTypes.find(name);
        return own == m_ownTypes.end() ? m_schema.FindAttributeType(name) : own->second;
    }

    ContentModel::Part ReadGroup(const Node& group, Order defaultOrder)
    {
        const Order order =
            ReadWord<Order>(group, u"order", {{u"seq", Order::Sequence}, {u"one", Order::One}, {u"many", Order::Many}})
                .value_or(defaultOrder);

        // Stays empty until the first part is found. Parts are joined from left to right: a
        // sequence of a, b and c becomes ((a, b), c).
        std::optional<ContentModel::Part> whole;
        for (const Node& child : group.Children()) {
            if (child.BaseName() != u"element" && child.BaseName() != u"group")
                continue;
            // Leads back into `ReadGroup` for nested groups. The limits on occurrence are applied
            // before the part is joined, so they affect that part alone.
            const auto part = ReadOccurrence(child);
            if (!whole)
                whole = part;
            else
                whole = order == Order::Sequence ? m_type.children.AddSequence(*whole, part)
                                                 : m_type.children.AddChoice(*whole, part);
        }
        // A group without elements gives a default part and is no error.
        if (!whole)
            return {};
        // With `many`, a and b were joined as a choice above. Repeating that optional choice
        // admits nothing at all, `b a` or `a a b`.
        if (order != Order::Many)
            return *whole;
        // The elements may come in any order and number.
        whole->isOptional = true;
        return m_type.children.AddRepetition(*whole);
    }

    ContentModel::Part ReadElement(const Node& reference)
    {
        auto name = ReadReference(reference);
        // Only asks whether the name exists. The entry may still be empty at this point, so
        // nothing in it may be relied on.
        if (name.namespaceUri == m_namespace && !m_schema.FindElementType(name.name))
            Fail(u"The element type '%s' is not declared.", name.name);
        return m_type.children.AddElement(std::move(name));
    }

    ContentModel::Part ReadOccurrence(const Node& child)
    {
        // A nested group defaults to a sequence, even within mixed content.
        auto part = child.BaseName() == u"group" ? ReadGroup(child, Order::Sequence) : ReadElement(child);
        // The two limits combine: `0` and `1` make the part optional, `1` and `*` mean one or
        // more, `0` and `*` mean any number. The flag is set first because the repetition is built
        // from the part.
        if (ReadWord<bool>(child, u"minOccurs", {{u"0", true}, {u"1", false}}).value_or(false))
            part.isOptional = true;
        if (ReadWord<bool>(child, u"maxOccurs", {{u"1", false}, {u"*", true}}).value_or(false))
            return m_type.children.AddRepetition(std::move(part));
        return part;
    }

    std::u16string m_namespace;
    const Schema& m_schema;
    /// These types are declared inside the element type and known only there.
    AttributeTypes m_ownTypes;
    ElementType m_type;
};

} // namespace

Schema::Schema(std::u16string_view namespaceUri, const Document& document)
{
    const Node root = document.DocumentElement();
    if (!root || root.BaseName() != u"Schema")
        Fail(u"The document is no schema.");

    const auto declarations = ReadDeclarations(root, {u"AttributeType", u"ElementType", u"description"});
    for (const Node& child : declarations)
        if (child.BaseName() == u"AttributeType")
            ReadAttributeType(child, m_attributeTypes);
    // Element types may refer to each other in any order, and to themselves.
    for (const Node& child : declarations)
        if (child.BaseName() == u"ElementType")
            Declare(m_elementTypes, child, ElementType());
    // The name is found for certain, because the pass before either entered it or failed.
    for (const Node& child : declarations)
        if (child.BaseName() == u"ElementType")
            m_elementTypes.find(child.GetAttribute(u"name"))->second =
                ElementTypeReader(namespaceUri, *this).Read(child);
}

const ElementType* Schema::FindElementType(std::u16string_view name) const
{
    // The pointer stays valid as long as the schema, whose maps don't change after construction.
    const auto type = m_elementTypes.find(name);
    return type == m_elementTypes.end() ? nullptr : &type->second;
}

std::shared_ptr<const AttributeType> Schema::FindAttributeType(std::u16string_view name) const
{
    // Finds shared types only. Those declared inside an element type can't be reached from here,
    // nor from other schemas.
    const auto type = m_attributeTypes.find(name);
    return type == m_attributeTypes.end() ? nullptr : type->second;
}

} // namespace Xml
