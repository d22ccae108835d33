#pragma once

#include "interfaces/ContainerServices.h"

class CChannelDictionary;
class CFrameInterfaces;
class IDTMStatus;

class CContainerServicesImpl : public IContainerServices
{
public:
    CContainerServicesImpl(CFrameInterfaces& frame, const IDTMStatus& status, CChannelDictionary& channels);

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

private:
    Text FindChannelPath(const Text& channelId) const;

    CFrameInterfaces& m_frame;
    const IDTMStatus& m_status;
    CChannelDictionary& m_channels;
};
