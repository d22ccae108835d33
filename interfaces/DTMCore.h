#pragma once

#include "platform/com/Unknown.h"

/// Marks the core's object. It has no operations of its own.
class IDTMCore : public IUnknown
{
public:
    static constexpr Guid Iid = u"4B34E587-CFAB-4B87-A26C-742B6449C89F"_guid;
};
