#pragma once

#include "platform/xml/Node.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Xml {

class SchemaCache;

class Document : public Node
{
public:
    /// An empty handle; `Create` makes a document.
    Document() noexcept = default;
    static Document Create();

    Node DocumentElement() const;

    /// An element by its written name; a prefix is resolved by the declarations in scope where it is inserted.
    Node CreateElement(std::u16string_view name) const;
    Node CreateElement(std::u16string_view name, std::u16string_view namespaceUri) const;
    Node CreateAttribute(std::u16string_view name) const;
    Node CreateText(std::u16string_view text) const;

    /// The prefixes that queries use, as declarations: "xmlns:fdt='x-schema:FDTDataTypesSchema.xml' ".
    void SetSelectionNamespaces(std::u16string_view declarations);
    std::u16string_view SelectionNamespaces() const;

    /// Every namespace that the document uses, once.
    std::vector<std::u16string> NamespaceUris() const;

private:
    using Node::Node;
    friend struct NodeAccess;
};

/// Why a text could not be parsed, and where. Line and position in it count from 1.
struct ParseError
{
    std::int32_t code = 0;
    std::int32_t line = 0;
    std::int32_t linePosition = 0;
    /// In bytes of the file, or of the text as UTF-8.
    std::int32_t filePosition = 0;
    std::u16string reason = {};
    std::u16string sourceText = {};
    std::u16string url = {};
};

struct ParseOptions
{
    /// Validates against the schemas that it holds; a namespace without a schema passes.
    const SchemaCache* schemas = nullptr;
    /// Entities of a file may stand in other files of its folder, in UTF-8. No network is ever asked.
    bool resolveLocalEntities = false;
};

/// The document, or an empty one and the error.
struct ParseResult
{
    Document document;
    ParseError error;
};

/// Text that holds nothing but white space is dropped. What the text says of its own encoding is ignored.
/// Entities that the text itself defines are replaced by what they stand for.
ParseResult Parse(std::u16string_view xml, const ParseOptions& options = {});
/// The same for a file in the encoding that it names.
ParseResult ParseFile(const std::filesystem::path& path, const ParseOptions& options = {});

/// Runs an XSLT 1.0 stylesheet. It reads and writes nothing but the documents. Throws a `ComError` when it fails.
/// The result has no XML declaration, and is indented when the stylesheet says so.
Document Transform(const Node& source, const Document& stylesheet);
/// The texts that a stylesheet takes by their names.
using Parameters = std::map<std::u16string, std::u16string>;
/// The same with the result as the stylesheet's output settings want it, in UTF-8.
std::string TransformToText(const Node& source, const Document& stylesheet, const Parameters& parameters = {});

} // namespace Xml
