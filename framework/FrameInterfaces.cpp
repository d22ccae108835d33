/*
 * Registers the frame's interfaces in a shared table and keeps just their cookies, which the
 * getters turn back into pointers for the calling thread.
 */
#include "framework/FrameInterfaces.h"

#include "interfaces/Proxies.h"

namespace {

void Replace(std::atomic<InterfaceCookie>& cookie, InterfaceCookie newCookie)
{
    // The exchange hands an old cookie to one caller only, so two threads can't revoke the same
    // one.
    InterfaceTable::Instance().Revoke(cookie.exchange(newCookie));
}

} // namespace

CFrameInterfaces::CFrameInterfaces()
{
    RegisterProxies();
}

CFrameInterfaces::~CFrameInterfaces()
{
    Replace(m_container, 0);
    Replace(m_communication, 0);
}

void CFrameInterfaces::SetFdtContainer(IFdtContainer* container)
{
    Replace(m_container, container ? InterfaceTable::Instance().Register(container) : 0);
    if (!container)
        return;

    Text schemaPath;
    // The frame is called before the lock is taken, so GetSchemaPath doesn't have to wait for it.
    // Removing the container leaves the last path in place.
    container->GetXMLSchemaPath(&schemaPath);
    const std::lock_guard lock(m_lock);
    m_schemaPath = schemaPath;
}

void CFrameInterfaces::SetFdtCommunication(IFdtCommunication* communication)
{
    Replace(m_communication, communication ? InterfaceTable::Instance().Register(communication) : 0);
}

ComPtr<IFdtCommunication> CFrameInterfaces::GetFdtCommunication()
{
    return InterfaceTable::Instance().Get<IFdtCommunication>(m_communication);
}

ComPtr<IFdtContainer> CFrameInterfaces::GetFdtContainer()
{
    return InterfaceTable::Instance().Get<IFdtContainer>(m_container);
}

Text CFrameInterfaces::GetSchemaPath() const
{
    const std::lock_guard lock(m_lock);
    return m_schemaPath;
}
