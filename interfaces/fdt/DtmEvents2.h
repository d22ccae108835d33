#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives the state transitions of an instance. Frames have it from FDT 1.2.1 on.
class IDtmEvents2 : public IUnknown
{
public:
    static constexpr Guid Iid = u"494FFD2B-6E58-4E42-80DB-85EBDF6E2CF5"_guid;

    virtual HRESULT OnStateChanged(const Text& systemTag, const Text& transition) = 0;
};
