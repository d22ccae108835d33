#pragma once

#include "platform/text/Text.h"

/// A request to the channel, and what became of it.
struct RequestItem
{
    enum class Kind
    {
        Connect,
        Disconnect,
        Transaction,
    };

    Kind kind = Kind::Transaction;
    Text invokeId;
    /// Stays open after an answer, because more will follow.
    bool isKept = false;
    /// Stays false for a request that failed.
    bool isAnswered = false;
    Text response = {};
};
