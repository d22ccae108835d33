#pragma once

#include "platform/com/ComPtr.h"

#include <functional>
#include <memory>

/// Holds an object of one thread so that every thread can use it.
///
/// The object's methods and its destructor always run on its own thread. When that thread has left its apartment, the
/// object is gone, and calls return RPC_E_DISCONNECTED.
class SharedObject
{
public:
    SharedObject() = default;
    /// Pass a pointer that the calling thread may use: to an object of its own, or to a proxy. The thread must have
    /// joined (`ApartmentScope`).
    SharedObject(IUnknown* object, const Guid& iid);
    template <typename Interface>
    explicit SharedObject(Interface* object) : SharedObject(object, Interface::Iid)
    {
    }

    /// Returns a pointer that the calling thread may use: the object itself on its own thread, a proxy elsewhere.
    template <typename Interface>
    ComPtr<Interface> Get() const
    {
        if (!m_connection)
            return nullptr;
        void* object = nullptr;
        ThrowIfFailed(Query(Interface::Iid, &object));
        return ComPtr<Interface>::Attach(static_cast<Interface*>(object));
    }
    HRESULT Query(const Guid& iid, void** object) const;

    bool IsOfThisThread() const;

    /// Runs the function on the object's thread, and returns its result. Its error information is left for the calling
    /// thread.
    HRESULT Call(const std::function<HRESULT(IUnknown&)>& function) const;

private:
    struct Connection;

    bool IsKnownAs(const Guid& iid) const;

    std::shared_ptr<const Connection> m_connection;
};
