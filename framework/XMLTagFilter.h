#pragma once

#include "platform/text/Text.h"

#include <string>
#include <string_view>

/// Removes from a document what a frame of version 1.2 doesn't know.
///
/// Failures are logged under the instance's tag. A document that can't be read is returned as it was.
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
