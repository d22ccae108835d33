/*
 * Finds attribute values in braces throughout the node's document and swaps them for language
 * texts, so `{Key}` is looked up as `Key` and `{}` as an empty key.
 */
#include "runtime/Translator.h"

#include "platform/xml/Node.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

void CTranslator::TranslateAttributeValues(const Xml::Node& node)
{
    if (!node)
        throw CBaseException(ErrorCode::InvalidArgument);

    for (Xml::Node attribute : node.SelectNodes(u"//@*")) {
        const std::u16string_view value = attribute.Value();
        if (value.size() >= 2 && value.starts_with(u'{') && value.ends_with(u'}'))
            attribute.SetValue(GetLanguageText(value.substr(1, value.size() - 2)));
    }
}
