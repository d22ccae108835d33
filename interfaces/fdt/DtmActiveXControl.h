#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

class IDtm;

/// The frame creates such a user interface for a function of an instance.
class IDtmActiveXControl : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1486-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT Init(const Text& invokeId, const Text& functionCall, IDtm* dtm, VariantBool* result) = 0;
    virtual HRESULT PrepareToRelease(VariantBool* result) = 0;
};
