#pragma once

#include "platform/xml/Document.h"
#include "platform/xml/SchemaCache.h"
#include "runtime/NamespaceManager.h"

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

class SourceLocation;

enum class Validation : bool
{
    Off,
    On
};

/// Loads every XML document of the core and checks it against the schemas that the frame has installed.
///
/// Any thread may use it. A document belongs to the caller that receives it.
class CXMLLoader
{
public:
    virtual ~CXMLLoader() = default;

    /// Throws InvalidXml with the parser's report as details when a document is malformed or violates its schema.
    virtual Xml::Document LoadFromString(std::u16string_view xml, Validation validation,
                                         const INamespaceManager& namespaces) = 0;
    virtual Xml::Document LoadFromFile(std::u16string_view path, Validation validation,
                                       const INamespaceManager& namespaces) = 0;

    // These load documents whose queries need no prefixes.
    Xml::Document LoadFromString(std::u16string_view xml, Validation validation = Validation::Off)
    {
        return LoadFromString(xml, validation, CNullNamespaceManager());
    }
    Xml::Document LoadFromFile(std::u16string_view path, Validation validation)
    {
        return LoadFromFile(path, validation, CNullNamespaceManager());
    }

    /// Returns whether the text can be loaded. If not, a warning in the log names the document.
    virtual bool IsValid(std::u16string_view name, std::u16string_view xml, Validation validation) = 0;
    /// Throws InvalidXml when the text can't be loaded. The details name the document.
    virtual void Validate(std::u16string_view name, std::u16string_view xml, Validation validation) = 0;

    /// Throws InvalidXml unless the document uses the namespace.
    virtual void CheckNamespace(const Xml::Document& document, std::u16string_view uri) const = 0;

    /// Returns the report on the last document that could not be loaded.
    virtual std::u16string GetLastError() const = 0;
    /// Clears the last error and the schemas.
    virtual void Reset() = 0;

    // These return whether any schema is new. Documents refer to a schema by "x-schema:" and its file name. A schema
    // that can't be added is logged. Without any schema, validation only logs a warning.
    virtual bool AddSchemas(std::u16string_view folder, const std::vector<std::u16string>& fileNames) = 0;
    virtual bool AddSchemasFromFolder(std::u16string_view folder, bool recursive) = 0;
    /// Replaces all schemas. Further ones are added to this cache. Null removes them.
    virtual void SetSchemaCache(std::shared_ptr<Xml::SchemaCache> schemas) = 0;

    /// Lets files that are loaded without validation refer to other files in their own folder.
    virtual void SetResolveExternals(bool resolve) = 0;
};

class CXMLLoaderImpl : public CXMLLoader
{
public:
    using CXMLLoader::LoadFromFile;
    using CXMLLoader::LoadFromString;
    Xml::Document LoadFromString(std::u16string_view xml, Validation validation,
                                 const INamespaceManager& namespaces) override;
    Xml::Document LoadFromFile(std::u16string_view path, Validation validation,
                               const INamespaceManager& namespaces) override;
    bool IsValid(std::u16string_view name, std::u16string_view xml, Validation validation) override;
    void Validate(std::u16string_view name, std::u16string_view xml, Validation validation) override;
    void CheckNamespace(const Xml::Document& document, std::u16string_view uri) const override;
    std::u16string GetLastError() const override;
    void Reset() override;
    bool AddSchemas(std::u16string_view folder, const std::vector<std::u16string>& fileNames) override;
    bool AddSchemasFromFolder(std::u16string_view folder, bool recursive) override;
    void SetSchemaCache(std::shared_ptr<Xml::SchemaCache> schemas) override;
    void SetResolveExternals(bool resolve) override;

    /// Returns null until there are schemas.
    std::shared_ptr<const Xml::SchemaCache> GetSchemaCache() const;

private:
    Xml::ParseOptions OptionsFor(Validation validation, const Xml::SchemaCache* schemas) const;
    Xml::Document Accept(Xml::ParseResult result, const INamespaceManager& namespaces, const SourceLocation& location);
    std::shared_ptr<Xml::SchemaCache> PrepareSchemaCache();

    mutable std::mutex m_lock;
    std::u16string m_lastError;
    std::shared_ptr<Xml::SchemaCache> m_schemas;
    bool m_resolveExternals = false;
};
