#pragma once

#include "platform/text/Text.h"
#include "platform/threads/Apartment.h"

#include <functional>
#include <memory>

/// Receives what a `CMessageDecoupler` brings.
class IDecoupledMessages
{
public:
    virtual ~IDecoupledMessages() = default;

    virtual void HandleMessage(const Text& message) = 0;
    /// The last message. The receiver may delete itself in it.
    virtual void AsynchronousReleaseDTM() = 0;
};

/// Delivers messages from any thread to the one that created it, the next time that thread waits.
class CMessageDecoupler
{
public:
    /// The receiver must live until its last message, or until the thread leaves its apartment.
    explicit CMessageDecoupler(IDecoupledMessages& receiver);

    // Both return whether the message will be delivered. After the last message nothing arrives any more.
    bool PostMessage(const Text& message);
    bool PostClose();

private:
    bool Post(std::function<void()> message);

    std::shared_ptr<Threading::Apartment> m_thread;
    /// Touched by that thread alone; null after the last message. Messages under way may outlive the decoupler.
    std::shared_ptr<IDecoupledMessages*> m_receiver;
};
