#pragma once

#include "interfaces/DtmState.h"
#include "platform/text/Text.h"

class IStateObserver
{
public:
    virtual ~IStateObserver() = default;
    /// This is called after the state has changed, on the thread that changed it. The note says why a connection ended.
    virtual void OnStateChanged(DtmState from, DtmState to, const Text& note) = 0;
};
