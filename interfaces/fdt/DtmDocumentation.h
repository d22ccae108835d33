#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Returns the document that is printed for a function of an instance.
class IDtmDocumentation : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D147C-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetDocumentation(const Text& functionCall, Text* documentation) = 0;
};
