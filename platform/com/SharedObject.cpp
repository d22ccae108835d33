#include "platform/com/SharedObject.h"

#include "platform/com/ErrorInfo.h"
#include "platform/com/Proxy.h"
#include "platform/threads/Apartment.h"

#include <optional>

using Threading::Apartment;

struct SharedObject::Connection
{
    std::shared_ptr<Apartment> owner;
    Apartment::HeldObject object;
    Guid iid;

    Connection(std::shared_ptr<Apartment> thread, IUnknown* ownObject, const Guid& interfaceId)
        : owner(std::move(thread)), object(owner->Hold(ownObject)), iid(interfaceId)
    {
    }
    ~Connection() { owner->Drop(std::move(object)); }
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;
};

SharedObject::SharedObject(IUnknown* object, const Guid& iid)
{
    if (!object)
        return;

    if (const auto proxy = ComPtr<IUnknown>(object).Query<IProxy>())
        *this = proxy->GetTarget();
    else
        m_connection = std::make_shared<const Connection>(Apartment::Current(), object, iid);
}

bool SharedObject::IsOfThisThread() const
{
    return m_connection->owner->IsCurrent();
}

bool SharedObject::IsKnownAs(const Guid& iid) const
{
    return iid == m_connection->iid || iid == IUnknown::Iid;
}

HRESULT SharedObject::Query(const Guid& iid, void** object) const
{
    *object = nullptr;
    if (IsOfThisThread())
        return Call([&](IUnknown& known) { return known.QueryInterface(iid, object); });
    if (IsKnownAs(iid))
        return CreateProxy(*this, m_connection->iid, object);

    SharedObject other;
    const HRESULT result = Call([&](IUnknown& known) {
        void* found = nullptr;
        const HRESULT answer = known.QueryInterface(iid, &found);
        other = SharedObject(ComPtr<IUnknown>::Attach(static_cast<IUnknown*>(found)).Get(), iid);
        return answer;
    });
    return Failed(result) ? result : CreateProxy(other, iid, object);
}

HRESULT SharedObject::Call(const std::function<HRESULT(IUnknown&)>& function) const
{
    HRESULT result = RPC_E_DISCONNECTED;
    std::optional<ErrorInfo> info;
    const auto run = [&] {
        // This keeps the object alive if its thread leaves the apartment during the call.
        const ComPtr<IUnknown> object = *m_connection->object;
        if (!object)
            return;
        result = function(*object.Get());
        if (Failed(result))
            info = TakeErrorInfo();
    };
    m_connection->owner->Call(std::ref(run));

    if (info)
        SetErrorInfo(*std::move(info));
    return result;
}
