#pragma once

#include "platform/text/Text.h"

#include <concepts>
#include <functional>
#include <type_traits>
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
    /// Who asked for the parameter, or the invoke id of the transfer.
    const Text owner;
    const std::function<bool()> serve;
    /// What `serve` has returned.
    bool isDone = false;

    /// Called exactly once, with `isDone`, when the request has been served, refused or removed, or has failed. It must
    /// not throw.
    std::function<void(bool isDone)> onEnd;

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
