#pragma once

#include "platform/xml/Document.h"

#include <filesystem>
#include <memory>
#include <string_view>

namespace Xml {

/// Keeps the data-reduced schemas of an installation by their namespaces.
///
/// Any thread may use it.
class SchemaCache
{
public:
    SchemaCache();
    ~SchemaCache();

    /// Throws a `ComError` that describes what is wrong with the schema.
    void Add(std::u16string_view namespaceUri, const std::filesystem::path& path);
    void Add(std::u16string_view namespaceUri, const Document& schema);
    bool Contains(std::u16string_view namespaceUri) const;

    /// Checks the document and fills in the attributes that have a default. An empty reason means that it is valid.
    ParseError Validate(const Document& document) const;

private:
    struct Contents;
    std::unique_ptr<Contents> m_contents;
};

} // namespace Xml
