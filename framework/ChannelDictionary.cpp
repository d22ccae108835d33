#include "framework/ChannelDictionary.h"

#include "interfaces/ChannelConfiguration.h"

#include <algorithm>

void CChannelDictionary::Add(const Text& channelId, ComPtr<IUnknown> channel)
{
    if (const auto configuration = channel.Query<IChannelConfiguration>())
        configuration->SetChannelId(channelId);

    const std::lock_guard lock(m_lock);
    const auto known = std::ranges::find(m_channels, channelId, &Channel::first);
    if (known == m_channels.end())
        m_channels.emplace_back(channelId, std::move(channel));
    else
        std::swap(known->second, channel);
}

void CChannelDictionary::RemoveAll()
{
    std::vector<Channel> removed;
    const std::lock_guard lock(m_lock);
    m_channels.swap(removed);
}

HRESULT CChannelDictionary::GetCount(std::int32_t* count)
{
    if (!count)
        return E_POINTER;
    const std::lock_guard lock(m_lock);
    *count = static_cast<std::int32_t>(m_channels.size());
    return S_OK;
}

HRESULT CChannelDictionary::GetItemAt(std::int32_t position, ComPtr<IUnknown>* channel)
{
    if (!channel)
        return E_POINTER;
    const std::lock_guard lock(m_lock);
    if (position < 1 || static_cast<std::size_t>(position) > m_channels.size())
        return E_INVALIDARG;
    *channel = m_channels[position - 1].second;
    return S_OK;
}

HRESULT CChannelDictionary::FindItem(const Text& channelId, ComPtr<IUnknown>* channel)
{
    if (!channel)
        return E_POINTER;
    const std::lock_guard lock(m_lock);
    const auto known = std::ranges::find(m_channels, channelId, &Channel::first);
    if (known == m_channels.end())
        return E_INVALIDARG;
    *channel = known->second;
    return S_OK;
}
