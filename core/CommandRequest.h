#pragma once

#include "platform/text/Text.h"

#include <concepts>
#include <functional>
#include <type_traits>
#include <utility>

/// Holds work that an instance does on its worker thread, usually because it needs the device.
///
/// The work may still run while the instance is being destroyed. So it may refer to the worker, but to nothing else
/// that the instance owns.
struct CommandRequest
{
    /// Requests of one kind can be cancelled together.
    enum class Kind
    {
        Other,
        ReadParameter,
        WriteParameter,
        Transfer,
        ValveTest,
        DeviceMethod,
    };

    /// The work may return whether it was done. Work that returns nothing is done unless it throws.
    template <std::invocable Work>
    explicit CommandRequest(Work work) : CommandRequest(Kind::Other, {}, std::move(work))
    {
    }
    template <std::invocable Work>
    CommandRequest(Kind requestKind, Text requestOwner, Work work)
        : kind(requestKind), owner(std::move(requestOwner)), serve(ReturnOutcome(std::move(work)))
    {
    }
    ~CommandRequest()
    {
        if (onEnd)
            onEnd(isDone);
    }
    CommandRequest(const CommandRequest&) = delete;
    CommandRequest& operator=(const CommandRequest&) = delete;

    const Kind kind = Kind::Other;
    /// Tells who asked for the parameter, or holds the invoke id of the transfer.
    const Text owner;
    const std::function<bool()> serve;
    /// Holds the result of `serve`. It stays false when the request has failed or was never served.
    bool isDone = false;

    /// Called exactly once, with `isDone`, when the request has been served, refused or removed, or has failed. It must
    /// not throw.
    std::function<void(bool isDone)> onEnd;
    /// Set it to false when whoever asked learns of a refusal in another way. `onEnd` isn't called for one then.
    bool reportsRefusal = true;

private:
    template <typename Work>
    static std::function<bool()> ReturnOutcome(Work work)
    {
        if constexpr (std::is_void_v<std::invoke_result_t<Work&>>)
            return [work = std::move(work)] {
                work();
                return true;
            };
        else
            return work;
    }
};
