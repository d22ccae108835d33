/*
 * Holds one schema for each namespace and checks documents against them. Adding a schema copies
 * the current map, changes the copy and puts it in place under a lock, while a check works on the
 * map that it took at its start. The check walks the element tree from the root and looks at
 * attributes, children and text in turn. It also changes the document, because missing attributes
 * that have a default value are added on the way. The first mismatch is thrown as a `Violation`,
 * which `Validate` turns into a `ParseError`.
 */
#include "platform/xml/SchemaCache.h"

#include "platform/com/ComError.h"
#include "platform/text/Format.h"
#include "platform/xml/NodeData.h"
#include "platform/xml/Schema.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <utility>

namespace Xml {

namespace {

using Schemas = std::map<std::u16string, std::shared_ptr<const Schema>, std::less<>>;

/// Tells why a document violates its schema.
struct Violation
{
    std::u16string reason;
};

template <typename... Arguments>
[[noreturn]] void Refuse(std::u16string_view format, const Arguments&... arguments)
{
    throw Violation{Format(format, arguments...)};
}

/// Returns whether the attribute belongs to XML itself and needs no declaration.
bool IsBuiltIn(const Node& attribute)
{
    // Covers `xmlns`, `xmlns:a` and `xml:lang`. The first has no prefix, so it is recognized by
    // its whole name.
    return attribute.Name() == u"xmlns" || attribute.Prefix() == u"xmlns" || attribute.Prefix() == u"xml";
}

/// An attribute without prefix belongs to its element's namespace.
QualifiedNameView NameOf(const Node& attribute, const Node& element)
{
    // For `id` on the element `a:item` this gives the namespace of `a`, for `b:id` that of `b`.
    const Node& owner = attribute.Prefix().empty() ? element : attribute;
    return {owner.NamespaceUri(), attribute.BaseName()};
}

/// Returns the name with which a missing attribute is added. Declares its namespace at the element if necessary.
std::u16string WrittenName(Node& element, const AttributeUse& use)
{
    // The reverse of `NameOf`: without a prefix, the attribute counts as part of the element's
    // namespace.
    if (use.name.namespaceUri == element.NamespaceUri())
        return use.name.name;

    std::u16string prefix = use.prefix;
    const auto findNamespace = [&] { return FindNamespace(&NodeAccess::Get(element), prefix); };
    // Ends when the prefix stands for the right namespace. An unused prefix is declared here, so
    // the next lookup finds it. A prefix that stands for another namespace is changed, from `x` to
    // `x_`, and tried again.
    for (auto uri = findNamespace(); uri != use.name.namespaceUri; uri = findNamespace()) {
        if (uri.empty())
            element.SetAttribute(u"xmlns:" + prefix, use.name.namespaceUri);
        else
            prefix += u'_';
    }
    return prefix + u":" + use.name.name;
}

class Validator
{
public:
    explicit Validator(const Schemas& schemas) : m_schemas(schemas) {}

    void CheckElement(Node element) const
    {
        const std::vector<Node> children = element.Children();
        // Elements in a namespace without a schema are accepted as they are, but the walk still
        // goes on below them.
        if (const Schema* schema = FindSchema(element.NamespaceUri())) {
            const ElementType* type = schema->FindElementType(element.BaseName());
            if (!type)
                Refuse(u"The schema '%s' doesn't declare the element '%s'.", element.NamespaceUri(), element.Name());
            CheckAttributes(element, *type);
            CheckChildren(element, children, *type);
            CheckText(element, children, *type);
        }
        // An extra child that an open element admits is checked here too. When its namespace has a
        // schema, that schema must declare it.
        for (const Node& child : children)
            if (child.IsElement())
                CheckElement(child);
    }

private:
    const Schema* FindSchema(std::u16string_view namespaceUri) const
    {
        const auto schema = m_schemas.find(namespaceUri);
        return schema == m_schemas.end() ? nullptr : schema->second.get();
    }

    /// Returns null when the attribute's namespace has no schema.
    std::shared_ptr<const AttributeType> FindType(const AttributeUse& use) const
    {
        // Types of the schema's own namespace were resolved when it was read. Others are looked up
        // only now, so schemas may be added in any order.
        if (use.type)
            return use.type;
        const Schema* schema = FindSchema(use.name.namespaceUri);
        if (!schema)
            return nullptr;
        auto type = schema->FindAttributeType(use.name.name);
        if (!type)
            Refuse(u"The schema '%s' doesn't declare the attribute '%s'.", use.name.namespaceUri, use.name.name);
        return type;
    }

    void CheckAttributes(Node& element, const ElementType& type) const
    {
        // Starts with all declared attributes and loses each one that the element has.
        std::vector<const AttributeUse*> missing;
        for (const AttributeUse& use : type.attributes)
            missing.push_back(&use);

        for (std::size_t i = 0; i < element.AttributeCount(); ++i) {
            const Node attribute = element.AttributeAt(i);
            if (IsBuiltIn(attribute))
                continue;
            const auto use = std::ranges::find_if(
                type.attributes,
                [name = NameOf(attribute, element)](const AttributeUse& candidate) { return candidate.name == name; });
            // An open type lets an attribute that it doesn't name pass unchecked.
            if (use != type.attributes.end()) {
                CheckValue(attribute, *use, element);
                std::erase(missing, &*use);
            } else if (!type.isOpen) {
                Refuse(u"The element '%s' must not have the attribute '%s'.", element.Name(), attribute.Name());
            }
        }

        // Must wait until the loop above is done, because it adds attributes to the element that
        // the loop goes through by index.
        for (const AttributeUse* use : missing)
            CompleteAttribute(element, *use);
    }

    void CheckValue(const Node& attribute, const AttributeUse& use, const Node& element) const
    {
        const auto type = FindType(use);
        // Any value passes when the type is unknown or names no data type.
        if (type && type->value && !type->value->Accepts(attribute.Value()))
            Refuse(u"The attribute '%s' of the element '%s' must not have the value '%s'.", attribute.Name(),
                   element.Name(), attribute.Value());
    }

    void CompleteAttribute(Node& element, const AttributeUse& use) const
    {
        const auto type = FindType(use);
        // The default of the use wins over that of the type. The test for null comes first because
        // the type is unknown when its namespace has no schema.
        const auto& defaultValue = use.defaultValue || !type ? use.defaultValue : type->defaultValue;
        // A default also satisfies a required attribute. Without one, the use again decides before
        // the type: an explicit `no` overrides a type that says `yes`.
        if (defaultValue)
            element.SetAttribute(WrittenName(element, use), *defaultValue);
        else if (use.isRequired.value_or(type && type->isRequired))
            Refuse(u"The element '%s' lacks the attribute '%s'.", element.Name(), use.name.name);
    }

    void CheckChildren(const Node& element, const std::vector<Node>& children, const ElementType& type) const
    {
        ContentModel::Walk walk(type.children);
        for (const Node& child : children) {
            if (!child.IsElement())
                continue;
            const QualifiedNameView name{child.NamespaceUri(), child.BaseName()};
            // An extra child doesn't move the walk. If the model is a, then b, an open element may
            // hold a, x, b. But b before a is refused, because the model mentions both.
            const bool isExtra = type.isOpen && type.mayHoldElements && !type.children.Mentions(name);
            if (!isExtra && !walk.Take(name))
                Refuse(u"The element '%s' must not hold '%s' here. Expected: %s.", element.Name(), child.Name(),
                       walk.Expected());
        }
        // Each child may fit while a mandatory one is still outstanding at the end.
        if (!walk.IsComplete())
            Refuse(u"The element '%s' is not complete. Expected: %s.", element.Name(), walk.Expected());
    }

    void CheckText(const Node& element, const std::vector<Node>& children, const ElementType& type) const
    {
        if (!type.mayHoldText && std::ranges::any_of(children, IsText, &Node::Type))
            Refuse(u"The element '%s' must not hold text.", element.Name());
        // The data type judges the whole inner text at once, so a value that is split over several
        // text nodes counts as one.
        if (type.text && !type.text->Accepts(element.InnerText()))
            Refuse(u"The element '%s' must not hold the text '%s'.", element.Name(), element.InnerText());
    }

    const Schemas& m_schemas;
};

} // namespace

/// Holds the current schemas. They are replaced and never changed, so documents are checked without a lock.
struct SchemaCache::Contents
{
    // The lock covers only the copying of the pointer. The caller's copy keeps its map alive when
    // `Add` puts another in place.
    std::shared_ptr<const Schemas> Get() const
    {
        const std::lock_guard guard(lock);
        return schemas;
    }

    mutable std::mutex lock;
    // Starts as an empty map, so the first `Add` and early checks need no test for null.
    std::shared_ptr<const Schemas> schemas = std::make_shared<Schemas>();
};

SchemaCache::SchemaCache() : m_contents(std::make_unique<Contents>()) {}

// Defined here because `Contents` must be a complete type where the pointer deletes it.
SchemaCache::~SchemaCache() = default;

void SchemaCache::Add(std::u16string_view namespaceUri, const std::filesystem::path& path)
{
    const ParseResult schema = ParseFile(path);
    if (!schema.document)
        throw ComError(E_FAIL, Format(u"%s (line %d)", schema.error.reason, schema.error.line));
    Add(namespaceUri, schema.document);
}

void SchemaCache::Add(std::u16string_view namespaceUri, const Document& schema)
{
    // Built before the lock is taken, so reading a schema delays no other thread, and a failure
    // leaves the cache unchanged.
    auto added = std::make_shared<const Schema>(namespaceUri, schema);
    const std::lock_guard guard(m_contents->lock);
    // Copying and replacing happen under the same lock. Otherwise one of two simultaneous
    // additions could be lost. The copied map shares the existing `Schema` objects.
    auto schemas = std::make_shared<Schemas>(*m_contents->schemas);
    // A second schema for the same namespace replaces the first.
    schemas->insert_or_assign(std::u16string(namespaceUri), std::move(added));
    m_contents->schemas = std::move(schemas);
}

bool SchemaCache::Contains(std::u16string_view namespaceUri) const
{
    return m_contents->Get()->contains(namespaceUri);
}

ParseError SchemaCache::Validate(const Document& document) const
{
    // Keeps the map alive for the whole check, since the validator holds only a reference to it.
    const auto schemas = m_contents->Get();
    try {
        Validator(*schemas).CheckElement(document.DocumentElement());
        return {};
    } catch (const Violation& violation) {
        // Default values that were added before the mismatch stay in the document.
        ParseError error;
        error.code = E_FAIL;
        error.reason = violation.reason;
        return error;
    }
}

} // namespace Xml
