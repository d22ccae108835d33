#pragma once

#include "platform/text/Text.h"

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class CBusInformation;
class IContainerServices;

/// Describes an instance below one of this instance's channels, as it was when it was last asked.
class CLinkedDTM
{
public:
    CLinkedDTM(IContainerServices& container, Text systemTag, std::unique_ptr<CBusInformation> busInformation);
    CLinkedDTM(CLinkedDTM&&) noexcept;
    CLinkedDTM& operator=(CLinkedDTM&&) noexcept;
    ~CLinkedDTM();

    const std::u16string& GetTag() const { return m_tag; }
    /// Returns the name of its device type.
    const std::u16string& GetName() const { return m_name; }
    std::u16string GetBusInformation() const;
    /// Throws and changes nothing when the instance doesn't accept the bus information.
    void SetBusInformation(std::u16string_view xml);

private:
    void Load();

    IContainerServices* m_container;
    Text m_systemTag;
    std::unique_ptr<CBusInformation> m_busInformation;
    std::u16string m_tag;
    std::u16string m_name;
};

/// Holds the instances below a channel in the frame's order. Use it only on the frame's thread.
class CLinkedDTMList
{
public:
    explicit CLinkedDTMList(IContainerServices& container) : m_container(container) {}

    /// Asks the frame again. Instances that don't answer are logged and left out.
    void Refresh(const Text& systemTag, const Text& channelPath, std::u16string_view protocolId);
    void Clear() { m_entries.clear(); }

    std::size_t GetCount() const { return m_entries.size(); }
    CLinkedDTM& GetAt(std::size_t index);

private:
    IContainerServices& m_container;
    std::vector<CLinkedDTM> m_entries;
};
