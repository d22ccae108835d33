#pragma once

#include "interfaces/fdt/FdtChannelCollection.h"
#include "platform/com/ComObject.h"

#include <mutex>
#include <utility>
#include <vector>

/// Holds the channels that a device offers, by their ids. Any thread may use it.
class CChannelDictionary : public ComObject<IFdtChannelCollection>
{
public:
    /// Sets the channel's id, and replaces another channel that has it.
    virtual void Add(const Text& channelId, ComPtr<IUnknown> channel);
    virtual void RemoveAll();

    HRESULT GetCount(std::int32_t* count) override;
    HRESULT GetItemAt(std::int32_t position, ComPtr<IUnknown>* channel) override;
    HRESULT FindItem(const Text& channelId, ComPtr<IUnknown>* channel) override;

private:
    using Channel = std::pair<Text, ComPtr<IUnknown>>;

    std::mutex m_lock;
    std::vector<Channel> m_channels;
};
