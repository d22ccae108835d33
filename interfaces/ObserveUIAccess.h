#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Tells which parameters the user observes.
class IObserveUIAccess : public IUnknown
{
public:
    static constexpr Guid Iid = u"E8647FB8-7ACD-4BAB-AB1D-3D625A3C2BE0"_guid;

    virtual HRESULT GetObserveData(Text* data) = 0;
};
