#pragma once

#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"

#include <memory>
#include <thread>

/// A thread that does nothing but serve calls until it is ended, as a frame's thread does.
class ServingThread
{
public:
    ServingThread() { WaitForHandlePumping(m_isReady); }
    ~ServingThread() { End(); }

    void End()
    {
        m_end.Set();
        if (m_thread.joinable())
            m_thread.join();
    }

    std::thread::id Id() const { return m_id; }

    /// Runs the function there, and answers whether the thread still did.
    template <typename Function>
    bool Run(Function function)
    {
        return m_apartment->Call(std::ref(function));
    }

private:
    Threading::CEvent m_isReady{Threading::CEvent::Mode::ManualReset};
    Threading::CEvent m_end{Threading::CEvent::Mode::ManualReset};
    std::shared_ptr<Threading::Apartment> m_apartment;
    std::thread::id m_id;
    std::jthread m_thread{[this] {
        const Threading::ApartmentScope joined;
        m_apartment = Threading::Apartment::Current();
        m_id = std::this_thread::get_id();
        m_isReady.Set();
        WaitForHandlePumping(m_end);
    }};
};
