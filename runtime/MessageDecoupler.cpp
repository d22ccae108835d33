#include "runtime/MessageDecoupler.h"

#include "runtime/BaseException.h"

CMessageDecoupler::CMessageDecoupler(IDecoupledMessages& receiver)
    : m_thread(Threading::Apartment::Current()), m_receiver(std::make_shared<IDecoupledMessages*>(&receiver))
{
}

bool CMessageDecoupler::PostMessage(const Text& message)
{
    return Post([receiver = m_receiver, message] {
        if (*receiver)
            (*receiver)->HandleMessage(message);
    });
}

bool CMessageDecoupler::PostClose()
{
    return Post([receiver = m_receiver] {
        if (IDecoupledMessages* const last = std::exchange(*receiver, nullptr))
            last->AsynchronousReleaseDTM();
    });
}

bool CMessageDecoupler::Post(std::function<void()> message)
{
    return m_thread->Post([message = std::move(message)] {
        try {
            message();
        } catch (...) {
            LogCurrentException({});
        }
    });
}
