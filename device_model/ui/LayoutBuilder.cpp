#include "device_model/ui/LayoutBuilder.h"

#include "interfaces/DTMNotification.h"
#include "interfaces/ui/DocumentNames.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/Translator.h"
#include "runtime/XMLLoader.h"

using namespace Ui;

namespace {

constexpr std::u16string_view emptyLayout = u"<UILayoutDescription />";

/// Returns the first layout for this ProgID. If there is none, returns the first one without a ProgID.
Xml::Node FindLayout(const Xml::Document& layouts, std::u16string_view progId)
{
    Xml::Node layoutForAll;
    for (const Xml::Node& layout : layouts.SelectNodes(u"//UILayoutDescription")) {
        const Xml::Node owner = layout.FindAttribute(Attribute::ProgId);
        if (owner && owner.Value() == progId)
            return layout;
        if (!owner && !layoutForAll)
            layoutForAll = layout;
    }
    return layoutForAll;
}

} // namespace

CLayoutBuilder::CLayoutBuilder(IDTMNotification& notification, std::u16string_view path)
{
    try {
        m_document = GetXMLLoader().LoadFromFile(path, Validation::On);
    } catch (...) {
        LogCurrentException(u"");
        notification.SignalError(GetLanguageText(TextKey{u"ID_ERROR_NOPUILAYOUTFILE"}));
    }
}

std::u16string CLayoutBuilder::GetLayoutDescription(UserRoles, std::u16string_view progId, DataSetId)
{
    const Xml::Node found = m_document ? FindLayout(m_document, progId) : Xml::Node();
    if (!found)
        return std::u16string(emptyLayout);

    // The user may have changed the language, so the texts are translated for each request.
    const Xml::Document layout = GetXMLLoader().LoadFromString(found.ToXml());
    CTranslator::TranslateAttributeValues(layout);
    return layout.ToXml();
}

std::u16string CLayoutBuilder::GetViewLayoutDescription(UserRoles, std::u16string_view, DataSetId, std::int32_t)
{
    return std::u16string(emptyLayout);
}

std::u16string CLayoutBuilder::GetNavigationLayoutDescription(std::u16string_view, DataSetId)
{
    return std::u16string(emptyLayout);
}
