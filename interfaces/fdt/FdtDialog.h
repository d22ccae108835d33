#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Shows a message to the user in the frame's own dialog.
class IFdtDialog : public IUnknown
{
public:
    static constexpr Guid Iid = u"15C19931-6161-11D4-A0A9-005004011A04"_guid;

    virtual HRESULT UserDialog(const Text& systemTag, const Text& message, Text* answer) = 0;
};
