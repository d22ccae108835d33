#include "platform/threads/Wait.h"

#include "platform/threads/Apartment.h"

#include <functional>

using Threading::Apartment;
using Threading::Waitable;

namespace {

/// Wakes the thread whenever one of the objects changes.
class Registration
{
public:
    Registration(std::initializer_list<Waitable*> objects, Apartment& thread) : m_objects(objects), m_thread(thread)
    {
        for (Waitable* object : m_objects)
            object->AddWaiter(m_thread);
    }
    ~Registration()
    {
        for (Waitable* object : m_objects)
            object->RemoveWaiter(m_thread);
    }
    Registration(const Registration&) = delete;
    Registration& operator=(const Registration&) = delete;

private:
    std::initializer_list<Waitable*> m_objects;
    Apartment& m_thread;
};

} // namespace

std::optional<std::size_t> WaitWithMessagePump(std::initializer_list<Waitable*> objects,
                                               std::chrono::milliseconds timeout)
{
    Apartment& thread = *Apartment::Current();
    const Registration registration(objects, thread);

    std::size_t position = 0;
    const auto takeFirst = [&] {
        position = 0;
        for (Waitable* object : objects) {
            if (object->TryTake())
                return true;
            ++position;
        }
        return false;
    };
    if (!thread.WaitUntil(std::ref(takeFirst), timeout))
        return std::nullopt;
    return position;
}

bool WaitForAllPumping(std::initializer_list<Waitable*> objects, std::chrono::milliseconds timeout)
{
    Apartment& thread = *Apartment::Current();
    const Registration registration(objects, thread);
    return thread.WaitUntil([&] { return Waitable::TryTakeAll(objects); }, timeout);
}

bool WaitForHandlePumping(Waitable& object, std::chrono::milliseconds timeout)
{
    return WaitWithMessagePump({&object}, timeout).has_value();
}

void PumpMessagesSkippingInput()
{
    Apartment::Current()->Pump();
}
