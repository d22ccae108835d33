#if !__has_include("platform/xml/SchemaCache.cpp")

// Lets programs link until validation is there. It holds no schemas, and so every document passes.

#include "platform/xml/SchemaCache.h"

#include "platform/com/ComError.h"

namespace Xml {

struct SchemaCache::Contents
{
};

[[gnu::weak]] SchemaCache::SchemaCache() = default;
[[gnu::weak]] SchemaCache::~SchemaCache() = default;

[[gnu::weak]] void SchemaCache::Add(std::u16string_view, const std::filesystem::path&)
{
    throw ComError(E_NOTIMPL);
}

[[gnu::weak]] void SchemaCache::Add(std::u16string_view, const Document&)
{
    throw ComError(E_NOTIMPL);
}

[[gnu::weak]] bool SchemaCache::Contains(std::u16string_view) const
{
    return false;
}

[[gnu::weak]] std::vector<std::u16string> SchemaCache::NamespaceUris() const
{
    return {};
}

[[gnu::weak]] ParseError SchemaCache::Validate(const Document&) const
{
    return {};
}

} // namespace Xml

#endif
