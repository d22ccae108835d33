#pragma once

#include "platform/com/ComPtr.h"

#include <functional>
#include <memory>

/// An object of one thread, held so that every thread can use it.
///
/// Its methods run on its own thread, whatever thread calls them, and so does its destructor. When that thread has left
/// its apartment, the object is gone and calls return RPC_E_DISCONNECTED.
class SharedObject
{
public:
    SharedObject() = default;
    /// Takes a pointer that the calling thread uses, be it to an object of its own or a proxy. The thread must have
    /// joined (`ApartmentScope`).
    SharedObject(IUnknown* object, const Guid& iid);
    template <typename Interface>
    explicit SharedObject(Interface* object) : SharedObject(object, Interface::Iid)
    {
    }

    /// The pointer for the calling thread: the object itself on its own thread, elsewhere a proxy.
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

    /// Runs the function on the object's thread, and brings its result and its error information here.
    HRESULT Call(const std::function<HRESULT(IUnknown&)>& function) const;

private:
    struct Connection;

    bool IsKnownAs(const Guid& iid) const;

    std::shared_ptr<const Connection> m_connection;
};
