/*
 * Parses XML from strings and files and checks it against a shared schema cache on request. Both
 * ways of loading fetch the current cache, derive the parser options and pass the result to
 * Accept, which applies the namespaces or throws with a report. IsValid and Validate run a load
 * through FindFault and differ in how they pass on the fault. One mutex guards the last error, the
 * cache pointer and the resolve flag, and isn't held during parsing.
 */
#include "runtime/XMLLoader.h"

#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/Logger.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <filesystem>
#include <optional>
#include <utility>

namespace {

std::u16string FormatParseError(const Xml::ParseError& error)
{
    auto report = Format(u"Error #: %d\n Line #: %d\n LinePos #: %d\n Position in File #: %d", error.code, error.line,
                         error.linePosition, error.filePosition);
    const auto append = [&](std::u16string_view label, std::u16string_view text) {
        if (!text.empty())
            report.append(label).append(text);
    };
    append(u"\n Reason in File #: ", error.reason);
    append(u"\n Source Text #: ", error.sourceText);
    append(u"\n Document URL #: ", error.url);
    return report;
}

// Loads the text only to see whether that throws, and discards the document. Any exception counts
// as a fault, and its details then start with the given name.
std::optional<CBaseException> FindFault(CXMLLoader& loader, std::u16string_view name, std::u16string_view xml,
                                        Validation validation)
{
    try {
        loader.LoadFromString(xml, validation);
        return std::nullopt;
    } catch (...) {
        auto error = CaptureCurrentException(SourceLocation(u"CXMLLoaderImpl::Validate"));
        error.SetDetails(Format(u"XML validation at -->%s<-- failed!\n%s", name, error.GetDetails()));
        return error;
    }
}

/// Returns whether the schema is new.
bool AddSchema(Xml::SchemaCache& schemas, std::u16string_view path)
{
    // A file FDTUserMessageSchema.xml gets the key "x-schema:FDTUserMessageSchema.xml", whatever
    // its folder. Of several files with the same name, the first one added stays.
    const auto uri = std::u16string(u"x-schema:").append(CStringUtilities::GetAfterLast(path, u"\\/"));
    if (schemas.Contains(uri))
        return false;
    // A schema that fails is logged here, so that the remaining ones are still added.
    try {
        schemas.Add(uri, NativePath(path));
        return true;
    } catch (...) {
        const auto error = CaptureCurrentException(SourceLocation(u"CXMLLoaderImpl::AddSchema"));
        GetLogger().Log(LogLevel::Error, {}, error.GetTrace(), error.GetErrorText(), error.GetDetails());
        GetLogger().Trace(path);
        return false;
    }
}

bool AddEach(Xml::SchemaCache& schemas, const std::vector<std::u16string>& paths)
{
    // Counting visits every path. A search for any new schema would stop at the first one and
    // leave the rest out.
    return std::ranges::count_if(paths, [&](const auto& path) { return AddSchema(schemas, path); }) > 0;
}

/// Returns the files sorted by name. When two files have the same name, the same one is then used on every machine.
std::vector<std::u16string> CollectXmlFiles(const std::filesystem::path& folder, bool recursive)
{
    std::vector<std::u16string> files;
    std::error_code unreadable;
    std::filesystem::recursive_directory_iterator entry(
        folder, std::filesystem::directory_options::skip_permission_denied, unreadable);
    // An error ends the loop without an exception and keeps the files found so far. An unreadable
    // start folder gives an empty list.
    for (; !unreadable && entry != std::filesystem::recursive_directory_iterator(); entry.increment(unreadable)) {
        const auto name = PathText(entry->path().filename());
        const bool hidden = name.starts_with(u'.');
        std::error_code gone;
        if (entry->is_directory(gone)) {
            // Keeps the iterator out of folders whose name starts with a dot and, without
            // `recursive`, out of all subfolders.
            if (hidden || !recursive)
                entry.disable_recursion_pending();
        } else if (!hidden && CStringUtilities::ToLower(name).ends_with(u".xml")) {
            files.push_back(PathText(entry->path()));
        }
    }
    // Directory iteration has no defined order, but AddSchema keeps the first file of each name.
    std::ranges::sort(files);
    return files;
}

} // namespace

Xml::Document CXMLLoaderImpl::LoadFromString(std::u16string_view xml, Validation validation,
                                             const INamespaceManager& namespaces)
{
    // The options hold only a raw pointer. This shared pointer keeps the cache alive during
    // parsing, even if another thread calls Reset or SetSchemaCache.
    const auto schemas = GetSchemaCache();
    return Accept(Xml::Parse(xml, OptionsFor(validation, schemas.get())), namespaces, SourceLocation());
}

Xml::Document CXMLLoaderImpl::LoadFromFile(std::u16string_view path, Validation validation,
                                           const INamespaceManager& namespaces)
{
    const auto schemas = GetSchemaCache();
    return Accept(Xml::ParseFile(NativePath(path), OptionsFor(validation, schemas.get())), namespaces,
                  SourceLocation());
}

/// Documents that need validation come from outside, so they must never include other files.
Xml::ParseOptions CXMLLoaderImpl::OptionsFor(Validation validation, const Xml::SchemaCache* schemas) const
{
    if (validation == Validation::Off) {
        const std::lock_guard lock(m_lock);
        return {.schemas = nullptr, .resolveLocalEntities = m_resolveExternals};
    }

    // Loading goes on without schemas, so the text then only has to parse.
    if (!schemas)
        GetLogger().Log(LogLevel::Warning, {}, SourceLocation(u"CXMLLoaderImpl::LoadFromString"),
                        u"XML validation not possible. Schema cache is not available yet!");
    return {.schemas = schemas, .resolveLocalEntities = false};
}

Xml::Document CXMLLoaderImpl::Accept(Xml::ParseResult result, const INamespaceManager& namespaces,
                                     const SourceLocation& location)
{
    if (result.document) {
        // Prepares the document for queries with prefixes before the caller receives it.
        namespaces.ApplyTo(result.document);
        return std::move(result.document);
    }

    const auto report = FormatParseError(result.error);
    {
        const std::lock_guard lock(m_lock);
        // The report stays after later successful loads, until another failure replaces it or
        // Reset, AddSchemas or AddSchemasFromFolder clears it.
        m_lastError = report;
    }
    throw CBaseException(location, ErrorCode::InvalidXml, report);
}

bool CXMLLoaderImpl::IsValid(std::u16string_view name, std::u16string_view xml, Validation validation)
{
    const auto fault = FindFault(*this, name, xml, validation);
    if (fault)
        GetLogger().Log(LogLevel::Warning, {}, SourceLocation(), fault->GetErrorText(), fault->GetDetails());
    return !fault;
}

void CXMLLoaderImpl::Validate(std::u16string_view name, std::u16string_view xml, Validation validation)
{
    // Whatever the load threw, the caller gets InvalidXml with the details that FindFault has
    // extended.
    if (const auto fault = FindFault(*this, name, xml, validation))
        throw CBaseException(ErrorCode::InvalidXml, fault->GetDetails());
}

void CXMLLoaderImpl::CheckNamespace(const Xml::Document& document, std::u16string_view uri) const
{
    const auto uris = document.NamespaceUris();
    if (std::ranges::find(uris, uri) == uris.end())
        throw CBaseException(ErrorCode::InvalidXml, uri);
}

std::u16string CXMLLoaderImpl::GetLastError() const
{
    const std::lock_guard lock(m_lock);
    return m_lastError;
}

// Loads that are under way keep their own reference to the old cache. The setting for externals
// stays as it is.
void CXMLLoaderImpl::Reset()
{
    const std::lock_guard lock(m_lock);
    m_lastError.clear();
    m_schemas.reset();
}

bool CXMLLoaderImpl::AddSchemas(std::u16string_view folder, const std::vector<std::u16string>& fileNames)
{
    std::vector<std::u16string> paths;
    for (const auto& name : fileNames)
        paths.push_back((std::filesystem::path(folder) / name).u16string());
    // The returned pointer lives until AddEach is done, so a Reset meanwhile can't destroy the
    // cache in use.
    return AddEach(*PrepareSchemaCache(), paths);
}

bool CXMLLoaderImpl::AddSchemasFromFolder(std::u16string_view folder, bool recursive)
{
    return AddEach(*PrepareSchemaCache(), CollectXmlFiles(NativePath(folder), recursive));
}

// Creates the cache on first use and otherwise returns the current one, so schemas from several
// calls add up.
std::shared_ptr<Xml::SchemaCache> CXMLLoaderImpl::PrepareSchemaCache()
{
    const std::lock_guard lock(m_lock);
    m_lastError.clear();
    if (!m_schemas)
        m_schemas = std::make_shared<Xml::SchemaCache>();
    return m_schemas;
}

void CXMLLoaderImpl::SetSchemaCache(std::shared_ptr<Xml::SchemaCache> schemas)
{
    const std::lock_guard lock(m_lock);
    m_schemas = std::move(schemas);
}

std::shared_ptr<const Xml::SchemaCache> CXMLLoaderImpl::GetSchemaCache() const
{
    const std::lock_guard lock(m_lock);
    return m_schemas;
}

void CXMLLoaderImpl::SetResolveExternals(bool resolve)
{
    // Affects later loads only, as OptionsFor reads the flag once for each load without
    // validation.
    const std::lock_guard lock(m_lock);
    m_resolveExternals = resolve;
}
