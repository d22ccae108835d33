#pragma once

#include "platform/text/Text.h"

/// Describes a request to the channel, and its answer.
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
    /// The request stays open after an answer, because more will follow.
    bool isKept = false;
    /// This stays false when the request fails.
    bool isAnswered = false;
    Text response = {};
};
