#pragma once

#include "platform/com/Variant.h"

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

class CStreamWrapper;

/// Holds named values that are stored with an instance. Any thread may use it.
class IRepository
{
public:
    virtual ~IRepository() = default;

    virtual void SetItem(std::u16string_view name, const Variant& value) = 0;
    /// Throws a `std::runtime_error` when there is no value of this name.
    virtual Variant GetItem(std::u16string_view name) const = 0;

    virtual void Save(CStreamWrapper& stream) const = 0;
    /// Items that aren't in the stream are kept. When reading fails, nothing changes.
    virtual void Load(CStreamWrapper& stream) = 0;

    virtual bool IsDirty() const = 0;
    virtual void ClearDirty() = 0;
};

class CRepository : public IRepository
{
public:
    void SetItem(std::u16string_view name, const Variant& value) override;
    Variant GetItem(std::u16string_view name) const override;
    void Save(CStreamWrapper& stream) const override;
    void Load(CStreamWrapper& stream) override;
    bool IsDirty() const override { return m_isDirty; }
    void ClearDirty() override { m_isDirty = false; }

private:
    using Items = std::map<std::u16string, Variant, std::less<>>;
    Items CopyItems() const;

    mutable std::mutex m_lock;
    Items m_items;
    /// A new repository has never been saved.
    std::atomic<bool> m_isDirty = true;
};
