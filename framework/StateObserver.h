#pragma once

#include "interfaces/DtmState.h"
#include "platform/text/Text.h"

class IStateObserver
{
public:
    virtual ~IStateObserver() = default;
    /// Runs on the thread that moved the state, after the move. The note says why a connection ended.
    virtual void OnStateChanged(DtmState from, DtmState to, const Text& note) = 0;
};
