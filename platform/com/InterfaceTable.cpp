#include "platform/com/InterfaceTable.h"

#include "platform/com/Proxy.h"

InterfaceTable& InterfaceTable::Instance()
{
    // This is never destroyed, as threads may still use it while the process ends.
    static InterfaceTable& table = *new InterfaceTable;
    return table;
}

InterfaceCookie InterfaceTable::Register(IUnknown* object, const Guid& iid)
{
    if (!object)
        throw ComError(E_INVALIDARG);
    if (!HasProxy(iid))
        throw ComError(E_NOINTERFACE);

    const SharedObject shared(object, iid);
    const std::lock_guard lock(m_lock);
    do {
        ++m_lastCookie;
    } while (m_lastCookie == 0 || m_objects.contains(m_lastCookie));
    m_objects.emplace(m_lastCookie, shared);
    return m_lastCookie;
}

void* InterfaceTable::Get(InterfaceCookie cookie, const Guid& iid)
{
    SharedObject shared;
    {
        const std::lock_guard lock(m_lock);
        const auto found = m_objects.find(cookie);
        if (found == m_objects.end())
            return nullptr;
        shared = found->second;
    }
    void* object = nullptr;
    return Succeeded(shared.Query(iid, &object)) ? object : nullptr;
}

bool InterfaceTable::Revoke(InterfaceCookie cookie)
{
    // This is destroyed after the lock is released, because it may run the object's destructor.
    std::map<InterfaceCookie, SharedObject>::node_type revoked;
    const std::lock_guard lock(m_lock);
    revoked = m_objects.extract(cookie);
    return !revoked.empty();
}
