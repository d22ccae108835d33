#pragma once

#include "interfaces/FdtInterfaceAccess.h"
#include "platform/com/InterfaceTable.h"
#include "platform/text/Text.h"

#include <atomic>
#include <mutex>

/// Keeps the interfaces that the frame has handed over, and returns them in a form that the calling thread may use.
class CFrameInterfaces : public IFdtInterfaceAccess
{
public:
    CFrameInterfaces();
    ~CFrameInterfaces() override;

    // Call these on the frame's thread. A new interface replaces the old one. Null only removes the old one.
    void SetFdtContainer(IFdtContainer* container);
    void SetFdtCommunication(IFdtCommunication* communication);

    ComPtr<IFdtCommunication> GetFdtCommunication() override;
    ComPtr<IFdtContainer> GetFdtContainer() override;
    ComPtr<IDtmEvents> GetDtmEvents() override { return Get<IDtmEvents>(); }
    ComPtr<IDtmEvents2> GetDtmEvents2() override { return Get<IDtmEvents2>(); }
    ComPtr<IDtmScanResultEvents> GetDtmScanResultEvents() override { return Get<IDtmScanResultEvents>(); }
    ComPtr<IDtmAuditTrailEvents> GetDtmAuditTrailEvents() override { return Get<IDtmAuditTrailEvents>(); }

    /// Returns any interface of the frame's container, or null when the container doesn't have it.
    template <typename Interface>
    ComPtr<Interface> Get()
    {
        return GetFdtContainer().Query<Interface>();
    }

    /// Returns the folder with the frame's schemas. It is empty until the frame has named one.
    Text GetSchemaPath() const;

private:
    std::atomic<InterfaceCookie> m_container = 0;
    std::atomic<InterfaceCookie> m_communication = 0;

    mutable std::mutex m_lock;
    Text m_schemaPath = u"";
};
