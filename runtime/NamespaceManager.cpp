#include "runtime/NamespaceManager.h"

#include "platform/text/Format.h"
#include "platform/xml/Document.h"

void CNamespaceManager::AddNamespace(std::u16string_view prefix, std::u16string_view uri)
{
    m_declarations += Format(u"xmlns:%s='%s' ", prefix, uri);
}

void CNamespaceManager::ApplyTo(Xml::Document& document) const
{
    if (document && !m_declarations.empty())
        document.SetSelectionNamespaces(m_declarations);
}

CFdtCommonNamespaceManager::CFdtCommonNamespaceManager()
{
    AddNamespace(u"fdt", DataTypesNamespace);
    AddNamespace(u"dtmInfo", u"x-schema:DTMInformationSchema.xml");
    AddNamespace(u"appId", u"x-schema:FDTApplicationIdSchema.xml");
    AddNamespace(u"func", u"x-schema:DTMFunctionsSchema.xml");
    AddNamespace(u"ops", u"x-schema:FDTOperationPhaseSchema.xml");
}
