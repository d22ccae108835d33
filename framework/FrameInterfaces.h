#pragma once

#include "interfaces/FdtInterfaceAccess.h"
#include "platform/com/InterfaceTable.h"
#include "platform/text/Text.h"

#include <atomic>
#include <mutex>

/// Keeps what the frame has handed over, and hands it out for the calling thread.
class CFrameInterfaces : public IFdtInterfaceAccess
{
public:
    CFrameInterfaces();
    ~CFrameInterfaces() override;

    // On the frame's thread. A new interface takes the place of the old one; null only forgets it.
    void SetFdtContainer(IFdtContainer* container);
    void SetFdtCommunication(IFdtCommunication* communication);

    ComPtr<IFdtCommunication> GetFdtCommunication() override;
    ComPtr<IFdtContainer> GetFdtContainer() override;
    ComPtr<IDtmEvents> GetDtmEvents() override { return Get<IDtmEvents>(); }
    ComPtr<IDtmEvents2> GetDtmEvents2() override { return Get<IDtmEvents2>(); }
    ComPtr<IDtmScanResultEvents> GetDtmScanResultEvents() override { return Get<IDtmScanResultEvents>(); }
    ComPtr<IDtmAuditTrailEvents> GetDtmAuditTrailEvents() override { return Get<IDtmAuditTrailEvents>(); }

    /// Any interface of the frame's container; empty when it lacks it.
    template <typename Interface>
    ComPtr<Interface> Get()
    {
        return GetFdtContainer().Query<Interface>();
    }

    /// The folder with the frame's schemas; empty until it has given one.
    Text GetSchemaPath() const;

private:
    std::atomic<InterfaceCookie> m_container = 0;
    std::atomic<InterfaceCookie> m_communication = 0;

    mutable std::mutex m_lock;
    Text m_schemaPath = u"";
};
