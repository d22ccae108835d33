#pragma once

#include <atomic>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class IVirtualMemory;

/// A value that was read counts as the device's for this long.
inline constexpr std::chrono::seconds DefaultMaxValueAge{10};

enum class ParameterKind : std::int32_t
{
    Primitive = 1,
    Collection = 4,
    IndexArray = 5,
    Image = 6,
};

/// Represents an entry of a data set. All data sets share its constant definition, so the object holds only its state
/// in this one.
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

    /// These return text keys, or nothing when there is no text.
    virtual std::u16string GetLabelKey() const { return {}; }
    virtual std::u16string GetHelpKey() const { return {}; }

    /// Returns an XML element, which is always empty: no parameter has an additional description.
    std::u16string_view GetAdditionalDescription() const { return u"<AdditionalDescription/>"; }

    /// Returns how many bytes the value takes.
    virtual std::size_t GetSize() const { return 0; }

    /// When it is on, the controls learn of a new range, a new picture, and of being shown or hidden.
    void SetChangeNotification(bool isOn) { m_notifiesChanges = isOn; }

    /// Returns whether the parameter takes part in transfers with the device.
    bool GetPrimaryFlag() const { return m_isPrimary; }
    void SetPrimaryFlag(bool isPrimary) { m_isPrimary = isPrimary; }

    /// Returns when the value last came from the device, or the epoch when it never did.
    std::chrono::sys_seconds GetTimeStamp() const { return m_timeStamp; }
    void SetTimeStamp(std::chrono::sys_seconds time) { m_timeStamp = time; }
    /// Returns false when the value is so old that the device may have another one.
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
