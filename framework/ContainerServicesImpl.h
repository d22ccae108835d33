#pragma once

#include "interfaces/ContainerServices.h"
#include "interfaces/FdtCondition.h"
#include "runtime/Logger.h"

#include <atomic>

class CChannelDictionary;
class CFrameInterfaces;
class IDTMStatus;
class IFdtTopology;

class CContainerServicesImpl : public IContainerServices
{
public:
    CContainerServicesImpl(CFrameInterfaces& frame, const IDTMStatus& status,
                           const ComPtr<CChannelDictionary>& channels);

    bool OpenActiveXRequest(const Text& functionCall) override;
    bool CloseActiveXRequest(const Text& invokeId) override;
    bool LockDataSet() override;
    bool UnlockDataSet() override;
    ComPtr<IUnknown> GetDTMForSystemTag(const Text& systemTag) override;
    bool ReleaseDTMForSystemTag(const Text& systemTag) override;
    bool IsProtocolRequired(const Text& systemTag, std::u16string_view protocolId) override;
    std::vector<Text> GetLinkedDTMs(const Text& systemTag, const Text& channelPath) override;
    Text UserDialog(const Text& message) override;
    ComPtr<IFdtContainer> GetFdtContainer() override;
    std::vector<Text> GetChildren(const Text& channelId) override;
    void DeleteChild(const Text& channelId, const Text& childTag) override;
    Text CreateChild(const Text& channelId, const Text& childDescription) override;

    /// Returns how many instances were handed out and not given back.
    int GetBorrowedDTMCount() const { return m_borrowedDTMs; }

private:
    using LockMethod = HRESULT (IFdtContainer::*)(const Text& systemTag, VariantBool* accepted);
    bool ChangeLock(const SourceLocation& location, FrameCall call, LockMethod method, std::u16string_view success,
                    std::u16string_view failure) const;
    ComPtr<IFdtTopology> RequireTopology(const SourceLocation& location = SourceLocation()) const;
    Text FindChannelPath(const Text& channelId) const;

    void LogEntry(LogLevel level, const SourceLocation& location, std::u16string_view message,
                  std::u16string_view details = {}) const;

    CFrameInterfaces& m_frame;
    const IDTMStatus& m_status;
    const ComPtr<CChannelDictionary>& m_channels;
    std::atomic<int> m_borrowedDTMs = 0;
};
