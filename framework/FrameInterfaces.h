#pragma once

#include "interfaces/FdtInterfaceAccess.h"
#include "platform/text/Text.h"

#include <atomic>
#include <cstdint>
#include <mutex>

/// Keeps what the frame has handed over, and hands it out for the calling thread.
class CFrameInterfaces : public IFdtInterfaceAccess
{
public:
    ~CFrameInterfaces() override;

    // On the frame's thread. A new interface takes the place of the old one; null only forgets it.
    void SetFdtContainer(IFdtContainer* container);
    void SetFdtCommunication(IFdtCommunication* communication);

    ComPtr<IFdtCommunication> GetFdtCommunication() override;
    ComPtr<IFdtContainer> GetFdtContainer() override;
    ComPtr<IDtmEvents> GetDtmEvents() override;
    ComPtr<IDtmEvents2> GetDtmEvents2() override;
    ComPtr<IDtmScanResultEvents> GetDtmScanResultEvents() override;
    ComPtr<IDtmAuditTrailEvents> GetDtmAuditTrailEvents() override;

    /// Any other interface of the frame's container; empty when it lacks it.
    template <typename Interface>
    ComPtr<Interface> Get()
    {
        return GetFdtContainer().Query<Interface>();
    }

    /// The folder with the frame's schemas; empty until it has given one.
    Text GetSchemaPath() const;

private:
    std::atomic<std::uint32_t> m_containerCookie = 0;
    std::atomic<std::uint32_t> m_communicationCookie = 0;
    mutable std::mutex m_lock;
    Text m_schemaPath;
};
