#pragma once

#include <string>
#include <string_view>

namespace Xml {
class Document;
}

/// Most documents of the frame use it, with the prefix "fdt".
inline constexpr std::u16string_view DataTypesNamespace = u"x-schema:FDTDataTypesSchema.xml";

/// Declares the prefixes that queries on a document use.
class INamespaceManager
{
public:
    virtual ~INamespaceManager() = default;
    virtual void ApplyTo(Xml::Document& document) const = 0;
};

/// Serves documents whose queries need no prefixes.
class CNullNamespaceManager : public INamespaceManager
{
public:
    void ApplyTo(Xml::Document&) const override {}
};

class CNamespaceManager : public INamespaceManager
{
public:
    void AddNamespace(std::u16string_view prefix, std::u16string_view uri);
    void ApplyTo(Xml::Document& document) const override;

private:
    std::u16string m_declarations;
};

/// Knows the prefixes of the documents that the frame hands in: fdt, dtmInfo, appId, func and ops.
class CFdtCommonNamespaceManager : public CNamespaceManager
{
public:
    CFdtCommonNamespaceManager();
};
