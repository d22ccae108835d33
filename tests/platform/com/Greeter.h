#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// What the test and `ClassLibrary.cpp` say to each other.
class IGreeter : public IUnknown
{
public:
    static constexpr Guid Iid = u"22222222-0000-4000-8000-000000000001"_guid;

    virtual HRESULT Greet(Text* greeting) = 0;
};

constexpr Guid LoadedGreeter = u"22222222-0000-4000-8000-0000000000C1"_guid;
