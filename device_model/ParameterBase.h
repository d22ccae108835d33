#pragma once

#include <atomic>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class IVirtualMemory;

/// For how long a value that was read counts as the device's.
inline constexpr std::chrono::seconds DefaultMaxValueAge{10};

enum class ParameterKind : std::int32_t
{
    Primitive = 1,
    Collection = 4,
    IndexArray = 5,
    Image = 6,
};

/// An entry of a data set. Its definition is constant and shared by all data sets; the object holds only its state in
/// this one.
class CParameterBase
{
public:
    virtual ~CParameterBase() = default;
    CParameterBase(const CParameterBase&) = delete;
    CParameterBase& operator=(const CParameterBase&) = delete;

    ParameterKind GetKind() const { return m_kind; }
    std::int32_t GetId() const { return m_id; }
    std::u16string_view GetName() const { return m_name; }
    IVirtualMemory& GetMemory() const { return m_memory; }

    /// Text keys; empty when there is none.
    virtual std::u16string GetLabelKey() const { return {}; }
    virtual std::u16string GetHelpKey() const { return {}; }

    /// An XML element; no parameter has more to say.
    std::u16string_view GetAdditionalDescription() const { return u"<AdditionalDescription/>"; }

    /// How many bytes its value takes.
    virtual std::size_t GetSize() const { return 0; }

    /// Whether user interfaces are told when its range, its picture or whether it is visible changes.
    void SetChangeNotification(bool isOn) { m_notifiesChanges = isOn; }

    /// Whether it takes part in transfers with the device.
    bool GetPrimaryFlag() const { return m_isPrimary; }
    void SetPrimaryFlag(bool isPrimary) { m_isPrimary = isPrimary; }

    /// When its value was last known to be the device's; the epoch when it never was.
    std::chrono::sys_seconds GetTimeStamp() const { return m_timeStamp; }
    void SetTimeStamp(std::chrono::sys_seconds time) { m_timeStamp = time; }
    /// False when the device may have another value by now.
    bool IsCurrent(std::chrono::seconds maxAge = DefaultMaxValueAge) const;

protected:
    /// The name must outlive the parameter.
    CParameterBase(ParameterKind kind, IVirtualMemory& memory, std::int32_t id, std::u16string_view name);

    void NotifyDescriptionChanged() const;

private:
    IVirtualMemory& m_memory;
    const std::u16string_view m_name;
    const ParameterKind m_kind;
    const std::int32_t m_id;
    std::atomic<std::chrono::sys_seconds> m_timeStamp{};
    std::atomic<bool> m_isPrimary = true;
    std::atomic<bool> m_notifiesChanges = false;
};
