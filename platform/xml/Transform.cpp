#include "platform/com/ComError.h"
#include "platform/text/Utf8.h"
#include "platform/xml/NodeData.h"
#include "platform/xml/Parser.h"

#include <array>
#include <cstdarg>
#include <cstdio>
#include <libxml/parser.h>
#include <libxml/xmlsave.h>
#include <libxslt/extensions.h>
#include <libxslt/security.h>
#include <libxslt/transform.h>
#include <libxslt/variables.h>
#include <libxslt/xsltutils.h>
#include <memory>
#include <mutex>
#include <new>
#include <utility>

namespace Xml {

namespace {

template <auto Free>
struct Deleter
{
    template <typename Object>
    void operator()(Object* object) const
    {
        Free(object);
    }
};
using DocumentPtr = std::unique_ptr<xmlDoc, Deleter<xmlFreeDoc>>;
using StylesheetPtr = std::unique_ptr<xsltStylesheet, Deleter<xsltFreeStylesheet>>;
using ContextPtr = std::unique_ptr<xsltTransformContext, Deleter<xsltFreeTransformContext>>;
using PreferencesPtr = std::unique_ptr<xsltSecurityPrefs, Deleter<xsltFreeSecurityPrefs>>;
using BufferPtr = std::unique_ptr<xmlBuffer, Deleter<xmlBufferFree>>;

/// Collects the error messages of the libraries on this thread during its life.
class Complaints
{
public:
    Complaints()
        : m_outer(std::exchange(s_current, this))
        , m_outerStructured(xmlStructuredError)
        , m_outerStructuredContext(xmlStructuredErrorContext)
        , m_outerGeneric(xmlGenericError)
        , m_outerGenericContext(xmlGenericErrorContext)
    {
        static std::once_flag once;
        std::call_once(once, [] {
            xsltInitGlobals();
            xsltSetGenericErrorFunc(nullptr, &AddFormatted);
        });
        xmlSetStructuredErrorFunc(this, &AddError);
        xmlSetGenericErrorFunc(nullptr, &AddFormatted);
    }
    Complaints(const Complaints&) = delete;
    Complaints& operator=(const Complaints&) = delete;
    ~Complaints()
    {
        xmlSetGenericErrorFunc(m_outerGenericContext, m_outerGeneric);
        xmlSetStructuredErrorFunc(m_outerStructuredContext, m_outerStructured);
        s_current = m_outer;
    }

    [[noreturn]] void Throw(std::u16string_view what) const
    {
        throw ComError(E_FAIL, std::u16string(what) + u" " + FromUtf8(m_text));
    }

private:
    static void AddError(void* complaints, xmlErrorPtr error)
    {
        if (error->message)
            static_cast<Complaints*>(complaints)->m_text += error->message;
    }
    static void AddFormatted(void*, const char* format, ...)
    {
        std::array<char, 1000> text;
        va_list arguments;
        va_start(arguments, format);
        std::vsnprintf(text.data(), text.size(), format, arguments);
        va_end(arguments);
        if (s_current)
            s_current->m_text += text.data();
    }

    static thread_local Complaints* s_current;

    Complaints* m_outer;
    xmlStructuredErrorFunc m_outerStructured;
    void* m_outerStructuredContext;
    xmlGenericErrorFunc m_outerGeneric;
    void* m_outerGenericContext;
    std::string m_text;
};

thread_local Complaints* Complaints::s_current = nullptr;

DocumentPtr ToLibraryDocument(const Node& node, const Complaints& complaints)
{
    const std::string bytes = ToUtf8(node.ToXml());
    DocumentPtr document(
        xmlReadMemory(bytes.data(), static_cast<int>(bytes.size()), nullptr, "UTF-8", XML_PARSE_NONET));
    if (!document)
        complaints.Throw(u"The document cannot be transformed.");
    return document;
}

/// Throws when the stylesheet refers to others. The library would read them from files.
void RefuseOtherFiles(const Document& stylesheet)
{
    const NodeData& root = NodeAccess::Get(stylesheet.DocumentElement());
    for (const NodeData* child = root.children.first; child; child = child->next) {
        const bool isReference = child->name->Base() == u"import" || child->name->Base() == u"include";
        if (isReference && NamespaceOf(*child) == StylesheetUri)
            throw ComError(E_ACCESSDENIED, u"A stylesheet must not refer to other files.");
    }
}

StylesheetPtr Compile(const Document& stylesheet, const Complaints& complaints)
{
    RefuseOtherFiles(stylesheet);
    DocumentPtr document = ToLibraryDocument(stylesheet, complaints);
    StylesheetPtr compiled(xsltParseStylesheetDoc(document.get()));
    if (!compiled)
        complaints.Throw(u"The stylesheet is not valid.");
    document.release();
    return compiled;
}

PreferencesPtr ForbidEverything()
{
    PreferencesPtr preferences(xsltNewSecurityPrefs());
    if (!preferences)
        throw std::bad_alloc();
    for (const auto option : {XSLT_SECPREF_READ_FILE, XSLT_SECPREF_WRITE_FILE, XSLT_SECPREF_CREATE_DIRECTORY,
                              XSLT_SECPREF_READ_NETWORK, XSLT_SECPREF_WRITE_NETWORK})
        xsltSetSecurityPrefs(preferences.get(), option, &xsltSecurityForbid);
    return preferences;
}

/// Passes the parameters as plain texts, which are never evaluated as expressions.
void SetParameters(xsltTransformContext& context, const Parameters& parameters)
{
    for (const auto& [name, value] : parameters) {
        const auto toLibrary = [](const std::string& text) { return reinterpret_cast<const xmlChar*>(text.c_str()); };
        if (xsltQuoteOneUserParam(&context, toLibrary(ToUtf8(name)), toLibrary(ToUtf8(value))) != 0)
            throw std::bad_alloc();
    }
}

DocumentPtr Apply(xsltStylesheet& stylesheet, const Node& source, const Parameters& parameters,
                  const Complaints& complaints)
{
    const DocumentPtr document = ToLibraryDocument(source, complaints);
    const PreferencesPtr preferences = ForbidEverything();
    const ContextPtr context(xsltNewTransformContext(&stylesheet, document.get()));
    if (!context || xsltSetCtxtSecurityPrefs(preferences.get(), context.get()) != 0)
        throw std::bad_alloc();
    SetParameters(*context, parameters);
    DocumentPtr result(xsltApplyStylesheetUser(&stylesheet, document.get(), nullptr, nullptr, nullptr, context.get()));
    if (!result || context->state != XSLT_STATE_OK)
        complaints.Throw(u"The transformation failed.");
    return result;
}

} // namespace

Document Transform(const Node& source, const Document& stylesheet)
{
    const Complaints complaints;
    const StylesheetPtr compiled = Compile(stylesheet, complaints);
    const DocumentPtr result = Apply(*compiled, source, {}, complaints);

    const BufferPtr buffer(xmlBufferCreate());
    const int indentation = compiled->indent == 1 ? XML_SAVE_FORMAT : 0;
    xmlSaveCtxt* const save = xmlSaveToBuffer(buffer.get(), "UTF-8", XML_SAVE_AS_XML | XML_SAVE_NO_DECL | indentation);
    if (!save)
        throw std::bad_alloc();
    xmlSaveDoc(save, result.get());
    xmlSaveClose(save);

    const std::string_view bytes(reinterpret_cast<const char*>(xmlBufferContent(buffer.get())),
                                 static_cast<std::size_t>(xmlBufferLength(buffer.get())));
    ParseResult parsed = ParseBytes(bytes, {.ignoreEncoding = true, .keepWhiteSpace = true});
    if (!parsed.document)
        throw ComError(E_FAIL, u"The result of the transformation is no XML document. " + parsed.error.reason);
    return std::move(parsed.document);
}

std::string TransformToText(const Node& source, const Document& stylesheet, const Parameters& parameters)
{
    const Complaints complaints;
    const StylesheetPtr compiled = Compile(stylesheet, complaints);
    const DocumentPtr result = Apply(*compiled, source, parameters, complaints);

    xmlFree(compiled->encoding);
    compiled->encoding = xmlStrdup(reinterpret_cast<const xmlChar*>("UTF-8"));
    xmlChar* bytes = nullptr;
    int length = 0;
    if (xsltSaveResultToString(&bytes, &length, result.get(), compiled.get()) != 0)
        throw std::bad_alloc();
    const std::unique_ptr<xmlChar, decltype([](xmlChar* text) { xmlFree(text); })> owner(bytes);
    return std::string(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(length));
}

} // namespace Xml
