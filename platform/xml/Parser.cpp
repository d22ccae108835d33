#include "platform/xml/Parser.h"

#include "platform/files/Paths.h"
#include "platform/files/ReadFile.h"
#include "platform/text/Characters.h"
#include "platform/text/Utf8.h"
#include "platform/xml/NodeData.h"
#include "platform/xml/SchemaCache.h"

#include <algorithm>
#include <array>
#include <exception>
#include <libxml/SAX2.h>
#include <libxml/parser.h>
#include <libxml/parserInternals.h>
#include <limits>
#include <mutex>
#include <optional>

namespace Xml {

namespace {

using Characters = const xmlChar*;

std::string_view ToView(Characters text)
{
    return text ? std::string_view(reinterpret_cast<const char*>(text)) : std::string_view();
}

std::string_view ToView(Characters begin, Characters end)
{
    return {reinterpret_cast<const char*>(begin), static_cast<std::size_t>(end - begin)};
}

/// Keeps the names that the text has used. libxml2 stores each part of a name only once, so its address serves as the
/// key. A name that was replaced by another is simply created again.
class NameCache
{
public:
    const NamePtr& Get(Characters base, Characters prefix, Characters uri)
    {
        const auto hash = reinterpret_cast<std::uintptr_t>(base) ^ (reinterpret_cast<std::uintptr_t>(prefix) << 3);
        Entry& entry = m_entries[(hash ^ (hash >> 9)) % m_entries.size()];
        if (!entry.name || entry.base != base || entry.prefix != prefix || entry.uri != uri) {
            entry = {base, prefix, uri, Make(base, prefix, uri)};
            m_size += entry.name->Qualified().size() + entry.name->Uri().size();
        }
        return entry.name;
    }

    /// Returns the size of all names, with their namespaces. Nodes keep those that were replaced.
    std::size_t GetSize() const { return m_size; }

private:
    struct Entry
    {
        Characters base = nullptr;
        Characters prefix = nullptr;
        Characters uri = nullptr;
        NamePtr name;
    };

    static NamePtr Make(Characters base, Characters prefix, Characters uri)
    {
        std::string qualified(ToView(prefix));
        if (prefix)
            qualified += ':';
        qualified += ToView(base);
        return std::make_shared<const NodeName>(FromUtf8(qualified), FromUtf8(ToView(uri)));
    }

    std::array<Entry, 512> m_entries;
    std::size_t m_size = 0;
};

/// Describes an attribute as libxml2 passes it with an element.
struct ParsedAttribute
{
    Characters base;
    Characters prefix;
    Characters uri;
    Characters valueBegin;
    Characters valueEnd;
};

struct ParsedDeclaration
{
    Characters prefix;
    Characters uri;
};

/// Returns for each attribute of the current start tag whether it declares a namespace, as libxml2 passes declarations
/// separately. A tag can't contain another "<", so the last one is its beginning.
std::vector<bool> FindDeclarations(const xmlParserInput& input)
{
    const std::string_view read = ToView(input.base, input.cur);
    std::string_view tag = read.substr(std::min(read.rfind('<'), read.size()));

    std::vector<bool> isDeclaration;
    constexpr std::string_view spaces = " \t\r\n";
    for (std::size_t space; (space = tag.find_first_of(spaces)) != tag.npos;) {
        tag.remove_prefix(std::min(tag.find_first_not_of(spaces, space), tag.size()));
        const std::size_t opening = tag.find_first_of("\"'");
        if (opening == tag.npos)
            break;
        const std::string_view name = tag.substr(0, tag.find_first_of("= \t\r\n"));
        isDeclaration.push_back(name == "xmlns" || name.starts_with("xmlns:"));
        const std::size_t closing = tag.find(tag[opening], opening + 1);
        tag.remove_prefix(std::min(closing, tag.size()));
    }
    return isDeclaration;
}

/// Even an empty node takes memory. It counts as this many bytes.
constexpr std::size_t smallestNode = std::string_view("<a/>").size();

/// Builds the tree from what libxml2 reads.
class Parser
{
public:
    Parser(std::string_view bytes, const ByteOptions& options);
    Parser(const Parser&) = delete;
    Parser& operator=(const Parser&) = delete;
    ~Parser();

    ParseResult Run();

private:
    template <auto Method>
    struct Callback;

    static Parser& Of(void* context);
    static void OnError(void* context, xmlErrorPtr error);

    void StartDocument(xmlParserCtxtPtr context);
    void StartElement(xmlParserCtxtPtr context, Characters base, Characters prefix, Characters uri,
                      int declarationCount, Characters* declarations, int attributeCount, int defaultedCount,
                      Characters* attributes);
    void EndElement(xmlParserCtxtPtr context, Characters base, Characters prefix, Characters uri);
    void AddText(xmlParserCtxtPtr context, Characters text, int length);
    void AddCData(xmlParserCtxtPtr context, Characters text, int length);
    void AddComment(xmlParserCtxtPtr context, Characters text);
    void AddInstruction(xmlParserCtxtPtr context, Characters target, Characters data);
    void RefuseReference(xmlParserCtxtPtr context, Characters name);
    void DeclareEntity(xmlParserCtxtPtr context, Characters name, int type, Characters publicId, Characters systemId,
                       xmlChar* content);

    void AddDeclaration(NodeData& element, const ParsedDeclaration& declaration);
    void AddAttribute(NodeData& element, const ParsedAttribute& attribute);
    void FlushText();
    bool KeepsWhiteSpace() const;
    void Account(std::size_t size);
    bool HasFailed() const { return m_error.code != 0 || m_exception; }
    void Fail(int code, std::u16string reason);

    const ByteOptions& m_options;
    xmlParserCtxtPtr m_context;
    NameCache m_names;
    Document m_document = Document::Create();
    NodeData* m_parent = &NodeAccess::Get(m_document);
    std::u16string m_text;
    std::size_t m_givenSize;
    std::size_t m_builtSize = 0;
    ParseError m_error;
    std::exception_ptr m_exception;
};

/// Lets libxml2 call a method. Exceptions must not reach libxml2, and nothing is built after a failure.
template <typename... Arguments, void (Parser::*Method)(xmlParserCtxtPtr, Arguments...)>
struct Parser::Callback<Method>
{
    static void Call(void* context, Arguments... arguments) noexcept
    {
        Parser& parser = Of(context);
        auto* const current = static_cast<xmlParserCtxtPtr>(context);
        try {
            if (!parser.HasFailed())
                (parser.*Method)(current, arguments...);
        } catch (...) {
            parser.m_exception = std::current_exception();
        }
        if (!parser.HasFailed())
            return;
        // While an entity is read, libxml2 uses another context than the document's.
        xmlStopParser(current);
        xmlStopParser(parser.m_context);
    }
};

Parser::Parser(std::string_view bytes, const ByteOptions& options)
    : m_options(options)
    , m_context(xmlCreateMemoryParserCtxt(bytes.data(), static_cast<int>(bytes.size())))
    , m_givenSize(bytes.size())
{
    if (!m_context)
        throw std::bad_alloc();
    xmlCtxtUseOptions(m_context,
                      XML_PARSE_NONET | XML_PARSE_NOENT | (options.ignoreEncoding ? XML_PARSE_IGNORE_ENC : 0));
    m_context->_private = this;

    xmlSAXHandler& handler = *m_context->sax;
    handler.serror = &OnError;
    handler.startDocument = &Callback<&Parser::StartDocument>::Call;
    handler.startElementNs = &Callback<&Parser::StartElement>::Call;
    handler.endElementNs = &Callback<&Parser::EndElement>::Call;
    handler.characters = &Callback<&Parser::AddText>::Call;
    handler.ignorableWhitespace = handler.characters;
    handler.cdataBlock = &Callback<&Parser::AddCData>::Call;
    handler.comment = &Callback<&Parser::AddComment>::Call;
    handler.processingInstruction = &Callback<&Parser::AddInstruction>::Call;
    handler.reference = &Callback<&Parser::RefuseReference>::Call;
    handler.entityDecl = &Callback<&Parser::DeclareEntity>::Call;
    handler.externalSubset = nullptr;
}

Parser::~Parser()
{
    xmlFreeDoc(m_context->myDoc);
    xmlFreeParserCtxt(m_context);
}

ParseResult Parser::Run()
{
    xmlParseDocument(m_context);
    if (m_exception)
        std::rethrow_exception(m_exception);
    const bool isWhole = m_context->wellFormed && m_context->input && m_context->input->cur == m_context->input->end;
    if (m_error.code == 0 && !isWhole)
        Fail(XML_ERR_DOCUMENT_END, u"Extra content at the end of the document");
    if (m_error.code != 0)
        return {{}, std::move(m_error)};
    return {std::move(m_document), {}};
}

Parser& Parser::Of(void* context)
{
    return *static_cast<Parser*>(static_cast<xmlParserCtxtPtr>(context)->_private);
}

void Parser::OnError(void* context, xmlErrorPtr error)
{
    Parser& parser = Of(context);
    if (error->level < XML_ERR_ERROR || parser.m_error.code != 0)
        return;
    try {
        std::u16string reason = FromUtf8(error->message ? error->message : "");
        reason.erase(reason.find_last_not_of(u" \r\n") + 1);
        parser.Fail(error->code, std::move(reason));
    } catch (...) {
        parser.m_exception = std::current_exception();
    }
}

void Parser::Fail(int code, std::u16string reason)
{
    m_error = {.code = code, .reason = std::move(reason), .url = FromUtf8(m_options.url)};
    const xmlParserInput* const input = m_context->inputNr > 0 ? m_context->inputTab[0] : nullptr;
    if (!input)
        return;
    const std::string_view read = ToView(input->base, input->cur);
    const std::string_view rest = ToView(input->cur, input->end);
    const std::string_view lineBefore = read.substr(read.rfind('\n') + 1);
    const std::string_view lineAfter = rest.substr(0, std::min(rest.find_first_of("\r\n"), rest.size()));
    m_error.line = input->line;
    m_error.linePosition = static_cast<std::int32_t>(FromUtf8(lineBefore).size()) + 1;
    m_error.filePosition = static_cast<std::int32_t>(input->consumed + read.size());
    m_error.sourceText = FromUtf8(std::string(lineBefore).append(lineAfter));
}

void Parser::StartDocument(xmlParserCtxtPtr context)
{
    constexpr int noDeclaration = -1;
    xmlSAX2StartDocument(context);
    if (context->standalone == noDeclaration)
        return;
    NodeData& declaration =
        AppendNew(*m_parent, NodeType::ProcessingInstruction, std::make_shared<const NodeName>(u"xml", u""));
    declaration.value = u"version=\"" + FromUtf8(ToView(context->version)) + u"\"";
    if (context->standalone == 1)
        declaration.value += u" standalone=\"yes\"";
}

void Parser::StartElement(xmlParserCtxtPtr context, Characters base, Characters prefix, Characters uri,
                          int declarationCount, Characters* declarations, int attributeCount, int,
                          Characters* attributes)
{
    Account(smallestNode);
    FlushText();
    NodeData& element = AppendNew(*m_parent, NodeType::Element, m_names.Get(base, prefix, uri));
    m_parent = &element;

    const auto* declaration = reinterpret_cast<const ParsedDeclaration*>(declarations);
    const auto* attribute = reinterpret_cast<const ParsedAttribute*>(attributes);
    const auto* const lastDeclaration = declaration + declarationCount;
    const auto* const lastAttribute = attribute + attributeCount;
    if (declarationCount > 0 && attributeCount > 0) {
        for (const bool isDeclaration : FindDeclarations(*context->input)) {
            if (isDeclaration && declaration != lastDeclaration)
                AddDeclaration(element, *declaration++);
            if (!isDeclaration && attribute != lastAttribute)
                AddAttribute(element, *attribute++);
        }
    }
    while (declaration != lastDeclaration)
        AddDeclaration(element, *declaration++);
    while (attribute != lastAttribute)
        AddAttribute(element, *attribute++);
}

void Parser::AddDeclaration(NodeData& element, const ParsedDeclaration& declaration)
{
    static const auto xmlns = reinterpret_cast<Characters>("xmlns");
    const NamePtr& name =
        declaration.prefix ? m_names.Get(declaration.prefix, xmlns, nullptr) : m_names.Get(xmlns, nullptr, nullptr);
    Account(smallestNode + ToView(declaration.uri).size());
    AppendNew(element, NodeType::Attribute, name).value = FromUtf8(ToView(declaration.uri));
}

void Parser::AddAttribute(NodeData& element, const ParsedAttribute& attribute)
{
    Account(smallestNode + static_cast<std::size_t>(attribute.valueEnd - attribute.valueBegin));
    const NamePtr& name = m_names.Get(attribute.base, attribute.prefix, attribute.uri);
    AppendNew(element, NodeType::Attribute, name).value = FromUtf8(ToView(attribute.valueBegin, attribute.valueEnd));
}

void Parser::EndElement(xmlParserCtxtPtr, Characters, Characters, Characters)
{
    FlushText();
    m_parent = m_parent->parent;
}

void Parser::AddText(xmlParserCtxtPtr, Characters text, int length)
{
    Account(static_cast<std::size_t>(length));
    m_text += FromUtf8(ToView(text, text + length));
}

void Parser::AddCData(xmlParserCtxtPtr, Characters text, int length)
{
    Account(smallestNode + static_cast<std::size_t>(length));
    FlushText();
    AppendNew(*m_parent, NodeType::CData, NameOf(NodeType::CData)).value = FromUtf8(ToView(text, text + length));
}

void Parser::AddComment(xmlParserCtxtPtr context, Characters text)
{
    if (context->inSubset != 0)
        return;
    Account(smallestNode + ToView(text).size());
    FlushText();
    AppendNew(*m_parent, NodeType::Comment, NameOf(NodeType::Comment)).value = FromUtf8(ToView(text));
}

void Parser::AddInstruction(xmlParserCtxtPtr context, Characters target, Characters data)
{
    if (context->inSubset != 0)
        return;
    Account(smallestNode + ToView(data).size());
    FlushText();
    AppendNew(*m_parent, NodeType::ProcessingInstruction, m_names.Get(target, nullptr, nullptr)).value =
        FromUtf8(ToView(data));
}

void Parser::RefuseReference(xmlParserCtxtPtr, Characters name)
{
    Fail(XML_ERR_UNDECLARED_ENTITY, u"Entity '" + FromUtf8(ToView(name)) + u"' is not defined in the text itself.");
}

/// Reads an entity from another file itself, so that libxml2 never opens one. An entity that must not be read stays
/// undeclared, and a reference to it fails.
void Parser::DeclareEntity(xmlParserCtxtPtr context, Characters name, int type, Characters publicId,
                           Characters systemId, xmlChar* content)
{
    if (type == XML_INTERNAL_GENERAL_ENTITY || type == XML_INTERNAL_PARAMETER_ENTITY)
        return xmlSAX2EntityDecl(context, name, type, publicId, systemId, content);

    const std::filesystem::path file(ToView(systemId));
    if (m_options.entityFolder.empty() || file != file.filename())
        return;
    std::optional<std::string> text = ReadFile(m_options.entityFolder / file);
    if (!text)
        return;
    if (text->starts_with("<?xml"))
        text->erase(0, std::min(text->find("?>"), text->size() - 2) + 2);
    const int internalType =
        type == XML_EXTERNAL_PARAMETER_ENTITY ? XML_INTERNAL_PARAMETER_ENTITY : XML_INTERNAL_GENERAL_ENTITY;
    xmlSAX2EntityDecl(context, name, internalType, nullptr, nullptr, reinterpret_cast<xmlChar*>(text->data()));
}

/// Fails when the document grows too much. A small text can fill all memory when it uses entities many times, or a long
/// namespace for many names.
void Parser::Account(std::size_t size)
{
    constexpr std::size_t alwaysAllowed = 10'000'000;
    constexpr std::size_t largestGrowth = 10;
    m_builtSize += size;
    const std::size_t wholeSize = m_builtSize + m_names.GetSize();
    if (wholeSize > alwaysAllowed && wholeSize / largestGrowth > m_givenSize)
        Fail(XML_ERR_ENTITY_LOOP, u"The document is much larger than its text");
}

void Parser::FlushText()
{
    const bool isBlank = std::all_of(m_text.begin(), m_text.end(), IsWhiteSpace);
    if (!isBlank || (!m_text.empty() && KeepsWhiteSpace()))
        AppendNew(*m_parent, NodeType::Text, NameOf(NodeType::Text)).value = m_text;
    m_text.clear();
}

bool Parser::KeepsWhiteSpace() const
{
    if (m_options.keepWhiteSpace || (m_parent->name->Base() == u"text" && m_parent->name->Uri() == StylesheetUri))
        return true;
    for (const NodeData* element = m_parent; element; element = element->parent) {
        if (const NodeData* const space = FindAttribute(*element, u"xml:space"))
            return space->value == u"preserve";
    }
    return false;
}

ParseResult Validate(ParseResult result, const SchemaCache* schemas)
{
    if (!result.document || !schemas)
        return result;
    ParseError error = schemas->Validate(result.document);
    return error.reason.empty() ? result : ParseResult{{}, std::move(error)};
}

} // namespace

ParseResult ParseBytes(std::string_view bytes, const ByteOptions& options)
{
    // libxml2 prepares itself at its first use, which must not happen on two threads at once.
    static std::once_flag prepared;
    std::call_once(prepared, &xmlInitParser);

    if (bytes.empty())
        return {{}, {.code = XML_ERR_DOCUMENT_EMPTY, .reason = u"Document is empty", .url = FromUtf8(options.url)}};
    if (bytes.size() > std::numeric_limits<int>::max())
        return {{}, {.code = XML_ERR_NO_MEMORY, .reason = u"Document is too large", .url = FromUtf8(options.url)}};
    return Parser(bytes, options).Run();
}

ParseResult Parse(std::u16string_view xml, const ParseOptions& options)
{
    constexpr char16_t byteOrderMark = 0xFEFF;
    if (xml.starts_with(byteOrderMark))
        xml.remove_prefix(1);
    return Validate(ParseBytes(ToUtf8(xml), {.ignoreEncoding = true}), options.schemas);
}

ParseResult ParseFile(const std::filesystem::path& path, const ParseOptions& options)
{
    const std::optional<std::string> bytes = ReadFile(path);
    if (!bytes)
        return {{}, {.code = XML_IO_LOAD_ERROR, .reason = u"The file cannot be read.", .url = PathText(path)}};
    const bool mayReadOthers = options.resolveLocalEntities;
    auto result =
        ParseBytes(*bytes, {.entityFolder = mayReadOthers ? std::filesystem::absolute(path).parent_path() : "",
                            .url = path.string()});
    return Validate(std::move(result), options.schemas);
}

} // namespace Xml
