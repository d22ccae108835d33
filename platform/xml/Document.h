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
    /// Creates an empty handle. Use `Create` for a new document.
    Document() noexcept = default;
    static Document Create();

    Node DocumentElement() const;

    /// Creates an element by its written name. The place where it is inserted decides which namespace its prefix stands
    /// for.
    Node CreateElement(std::u16string_view name) const;
    Node CreateElement(std::u16string_view name, std::u16string_view namespaceUri) const;
    Node CreateAttribute(std::u16string_view name) const;
    Node CreateText(std::u16string_view text) const;

    /// Declares the prefixes that queries use: "xmlns:fdt='x-schema:FDTDataTypesSchema.xml' ".
    void SetSelectionNamespaces(std::u16string_view declarations);
    std::u16string_view SelectionNamespaces() const;

    /// Returns every namespace that the document uses, once.
    std::vector<std::u16string> NamespaceUris() const;

private:
    using Node::Node;
    friend struct NodeAccess;
};

/// Tells why and where parsing has failed. Lines, and positions in a line, count from 1.
struct ParseError
{
    std::int32_t code = 0;
    std::int32_t line = 0;
    std::int32_t linePosition = 0;
    /// This counts the bytes of the file, or of the text as UTF-8.
    std::int32_t filePosition = 0;
    std::u16string reason = {};
    std::u16string sourceText = {};
    std::u16string url = {};
};

struct ParseOptions
{
    /// The document is validated against these schemas. A namespace without a schema is not checked.
    const SchemaCache* schemas = nullptr;
    /// Allows the entities of a file to be in other files of its folder, in UTF-8. The network is never used.
    bool resolveLocalEntities = false;
};

/// Holds the document, or an empty one and the error.
struct ParseResult
{
    Document document;
    ParseError error;
};

/// Parses a text. Drops nodes that hold only white space, and ignores an encoding that the text names. Replaces the
/// entities that the text itself defines.
ParseResult Parse(std::u16string_view xml, const ParseOptions& options = {});
/// Does the same for a file in the encoding that it names.
ParseResult ParseFile(const std::filesystem::path& path, const ParseOptions& options = {});

/// Runs an XSLT 1.0 stylesheet. The stylesheet can't read or write files. Throws a `ComError` when it fails. The result
/// has no XML declaration, and is indented when the stylesheet says so.
Document Transform(const Node& source, const Document& stylesheet);
/// A stylesheet gets these texts by their names.
using Parameters = std::map<std::u16string, std::u16string>;
/// Does the same, but returns UTF-8 text that follows the stylesheet's output settings.
std::string TransformToText(const Node& source, const Document& stylesheet, const Parameters& parameters = {});

} // namespace Xml
