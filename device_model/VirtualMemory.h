#pragma once

#include "device_model/IVirtualMemory.h"

#include <atomic>
#include <map>
#include <optional>
#include <string>

class ICommonServices;

class CVirtualMemory : public IVirtualMemory
{
public:
    CVirtualMemory(ICommonServices& services, std::u16string name, DataSetKind kind);
    ~CVirtualMemory() override;

    void BeginEdit() override;
    bool CancelEdit() override;
    bool ApplyEdit() override;
    bool HasEditChanges() const override;
    void BeginTransfer() override;
    void EndTransfer(bool isComplete) override;
    bool IsModified() const override { return m_isModified; }
    void ResetModified() override { m_isModified = false; }

    void RegisterParameter(std::unique_ptr<CParameterBase> parameter) override;
    bool HasParameter(std::int32_t id) const override { return FindParameter(id) != nullptr; }
    CParameterBase* FindParameter(std::int32_t id) const override;
    CParameterBase* GetParameter(std::int32_t id) const override;
    CPrimitiveParameter* FindPrimitiveParameter(std::int32_t id) const override;
    CPrimitiveParameter& GetPrimitiveParameter(std::int32_t id) const override;
    CPrimitiveParameter& GetNumericParameter(std::int32_t id) const override;

    std::size_t ReserveBytes(std::size_t size) override;
    void ReadBytes(ImageView view, std::size_t offset, std::span<std::uint8_t> target) const override;
    bool WriteBytes(ImageView view, std::size_t offset, std::span<const std::uint8_t> bytes) override;
    CBinaryBuffer GetImage(ImageView view) const override;
    CBinaryBuffer GetSavedImage() const override;
    void SetImage(ImageView view, CBinaryBuffer image) override;
    void MarkAsEntered(std::size_t offset, std::size_t size, EntryEnd end) override;
    void MarkAsOrdered(std::size_t offset, std::size_t size, int order) override;
    int GetOrder(std::size_t offset) const override;
    int GetCancelCount() const override { return m_cancelCount; }
    bool IsEdited(std::size_t offset, std::size_t size) const override;
    void CommitEdit(std::size_t offset, std::size_t size) override;
    void DropEdit(std::size_t offset, std::size_t size) override;
    bool IsKnown(std::size_t offset) const override;
    void ForgetValue(std::size_t offset, std::size_t size) override;
    void ForgetDeviceValues() override;
    Threading::CCriticalSection* GetLock() const override;

    void SetParameterRawValue(std::int32_t id, std::span<const std::uint8_t> bytes) override;
    void NotifyValueChanged(std::int32_t id) override;
    void RunUpdaters() override;
    void UpdateWithContext(IMenuBuilder& menus) override;
    void Notify(UpdateCode code, std::int32_t id) override;
    void NotifyByText(UpdateCode code, const Text& id) override;
    void SetUIManager(IControlNotifier* manager) override { m_uiManager = manager; }
    void AddControlKey(Text controlKey) override { m_controlKeys.push_back(std::move(controlKey)); }
    const std::vector<Text>& GetControlKeys() const override { return m_controlKeys; }
    void SetNotificationFilter(const INotificationFilter* filter) override { m_filter = filter; }

    std::vector<std::int32_t> GetRegisteredParameterIds() const override;
    std::size_t GetRegistrationCount() const override { return m_registered.size(); }
    std::vector<std::int32_t> GetReadableParameterIds() const override;
    std::vector<std::int32_t> GetParameterIdsWithUpdaters() const override;
    std::vector<std::int32_t> GetEditedParameterIds() const override;
    std::vector<std::int32_t> GetDifferingParameterIds(const IVirtualMemory& other) const override;

    std::u16string_view GetName() const override { return m_name; }
    DataSetKind GetDataSetKind() const override { return m_kind; }
    DataSetId GetDataSetId() const override { return m_id; }
    void SetOwner(IParameters& owner, DataSetId id) override;

private:
    template <typename Condition>
    std::vector<std::int32_t> CollectPrimitiveIds(Condition condition) const;
    const CBinaryBuffer& GetBuffer(ImageView view) const;
    bool StoreBytes(std::size_t offset, std::span<const std::uint8_t> bytes);
    void EndEntries(std::size_t offset, std::size_t size);
    bool HasEntry(std::size_t offset, std::size_t size) const;
    void ClearTimeStamps();

    ICommonServices& m_services;
    const std::u16string m_name;
    const DataSetKind m_kind;
    DataSetId m_id = DataSetId::None;
    IParameters* m_owner = nullptr;

    /// This holds every parameter that was ever registered, in order. Callers may still use one that was replaced.
    std::vector<std::unique_ptr<CParameterBase>> m_registered;
    std::map<std::int32_t, CParameterBase*> m_parameters;

    CBinaryBuffer m_image;
    std::optional<CBinaryBuffer> m_editCopy;
    struct Entry
    {
        std::size_t size;
        EntryEnd end;
        /// Names the order that writes it, or is 0.
        int order = 0;
    };
    /// These are the values that the user has entered in the open edit, whether or not their bytes differ, by offsets.
    std::map<std::size_t, Entry> m_entries;
    struct FormerValues
    {
        CBinaryBuffer stored;
        CBinaryBuffer working;
    };
    /// This has a value only while a transfer runs.
    std::optional<FormerValues> m_formerValues;
    /// No image is shorter than this.
    std::size_t m_layoutSize = 0;
    std::atomic<bool> m_isModified = false;
    std::atomic<int> m_cancelCount = 0;

    /// Says for each byte whether the device has told or taken it.
    std::vector<bool> m_isKnown;

    std::atomic<IControlNotifier*> m_uiManager = nullptr;
    std::vector<Text> m_controlKeys;
    std::atomic<const INotificationFilter*> m_filter = nullptr;
};
