#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Names the control that is the user interface of a function.
class IDtmActiveXInformation : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1480-387B-11D4-86E1-00E0987270B9"_guid;

    /// Returns the id of the control's class without braces.
    virtual HRESULT GetActiveXGuid(const Text& functionCall, Text* classId) = 0;
    virtual HRESULT GetActiveXProgId(const Text& functionCall, Text* progId) = 0;
};
