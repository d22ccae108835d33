#pragma once

#include "platform/text/Text.h"
#include "platform/threads/Apartment.h"

#include <functional>
#include <memory>

/// Receives the messages of a `CMessageDecoupler`.
class IDecoupledMessages
{
public:
    virtual ~IDecoupledMessages() = default;

    virtual void HandleMessage(const Text& message) = 0;
    /// This is the last message. The receiver may delete itself in this call.
    virtual void AsynchronousReleaseDTM() = 0;
};

/// Takes messages from any thread. The thread that created the decoupler receives them the next time that it waits.
class CMessageDecoupler
{
public:
    /// The receiver must live until its last message, or until its thread leaves its apartment.
    explicit CMessageDecoupler(IDecoupledMessages& receiver);

    // These return whether the message will be delivered. Nothing arrives after the last message.
    bool PostMessage(const Text& message);
    bool PostClose();

private:
    bool Post(std::function<void()> message);

    std::shared_ptr<Threading::Apartment> m_thread;
    /// Only the receiver's thread uses the pointer. It is null after the last message. Messages share it, as they may
    /// outlive the decoupler.
    std::shared_ptr<IDecoupledMessages*> m_receiver;
};
