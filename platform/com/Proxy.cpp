#include "platform/com/Proxy.h"

#include <map>
#include <mutex>

namespace {

class UnknownProxy : public Proxy<IUnknown>
{
public:
    using Proxy::Proxy;
};

class ProxyFactories
{
public:
    /// This is never destroyed, as threads may still call each other while the process ends.
    static ProxyFactories& Instance()
    {
        static ProxyFactories& factories = *new ProxyFactories;
        return factories;
    }

    void Add(const Guid& iid, ProxyFactory factory)
    {
        const std::lock_guard lock(m_lock);
        m_factories.emplace(iid, factory);
    }

    ProxyFactory Find(const Guid& iid)
    {
        const std::lock_guard lock(m_lock);
        const auto found = m_factories.find(iid);
        return found == m_factories.end() ? nullptr : found->second;
    }

private:
    std::mutex m_lock;
    std::map<Guid, ProxyFactory> m_factories = {
        {IUnknown::Iid, [](const SharedObject& target) -> ComPtr<IUnknown> { return MakeCom<UnknownProxy>(target); }},
    };
};

} // namespace

void RegisterProxy(const Guid& iid, ProxyFactory factory)
{
    ProxyFactories::Instance().Add(iid, factory);
}

bool HasProxy(const Guid& iid)
{
    return ProxyFactories::Instance().Find(iid) != nullptr;
}

HRESULT CreateProxy(const SharedObject& target, const Guid& iid, void** proxy)
{
    const ProxyFactory factory = ProxyFactories::Instance().Find(iid);
    if (!factory)
        return E_NOINTERFACE;
    *proxy = factory(target).Detach();
    return S_OK;
}
