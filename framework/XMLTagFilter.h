#pragma once

#include "platform/text/Text.h"

#include <string>
#include <string_view>

/// Takes out of a document what a frame of version 1.2 doesn't know.
///
/// What goes wrong is logged under the instance's tag; a document that can't be read comes back as it was.
class CXMLTagFilter
{
public:
    explicit CXMLTagFilter(Text tag);

    std::u16string FilterParameterDocument(std::u16string_view xml) const;
    std::u16string FilterInformationDocument(std::u16string_view xml) const;
    std::u16string FilterFunctionsDocument(std::u16string_view xml) const;

private:
    Text m_tag;
};
