#pragma once

#include "platform/text/Text.h"

#include <functional>
#include <utility>

/// Something that an instance does on its worker thread, as it talks to the device.
///
/// It may still run while its instance is being destroyed, so it holds nothing of it but the worker.
struct CommandRequest
{
    /// What others may want to cancel.
    enum class Kind
    {
        Other,
        ReadParameter,
        WriteParameter,
        Transfer,
    };

    explicit CommandRequest(std::function<void()> work) : serve(std::move(work)) {}
    CommandRequest(Kind requestKind, Text requestOwner, std::function<void()> work)
        : kind(requestKind), owner(std::move(requestOwner)), serve(std::move(work))
    {
    }
    ~CommandRequest()
    {
        if (onEnd)
            onEnd();
    }
    CommandRequest(const CommandRequest&) = delete;
    CommandRequest& operator=(const CommandRequest&) = delete;

    const Kind kind = Kind::Other;
    /// Who asked for the parameter, or the invoke id of the transfer.
    const Text owner;
    const std::function<void()> serve;

    /// Called exactly once, when the request has been served, refused or removed, or has failed. It must not throw.
    std::function<void()> onEnd;
};
