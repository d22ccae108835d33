#pragma once

#include "device_model/IVirtualMemory.h"
#include "device_model/ValueBytes.h"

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
    void MarkAsEntered(std::size_t offset, EntryEnd end) override;
    bool IsEdited(std::size_t offset, std::size_t size) const override;
    void CommitEdit(std::size_t offset, std::size_t size) override;
    void DropEdit(std::size_t offset, std::size_t size) override;
    void AddToOrder(int order, std::size_t offset, std::size_t size) override;
    int GetOrder(std::size_t offset) const override;
    void BeginOrder(int order) override;
    bool IsCancelledTooLate(int order) const override;
    void EndOrder(int order) override;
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
    /// These are the values that the user has entered and not applied, although their bytes may be the same. The key is
    /// the offset.
    std::map<std::size_t, EntryEnd> m_entries;
    struct Order
    {
        /// The key is the offset.
        std::map<std::size_t, ValueBytes> values;
        bool hasBegun = false;
        bool isCancelledTooLate = false;
    };
    /// These are being written, or wait for it. The key is the number.
    std::map<int, Order> m_orders;
    struct FormerValues
    {
        CBinaryBuffer stored;
        CBinaryBuffer working;
        CBinaryBuffer saved;
        std::vector<bool> isKnown;
    };
    /// This has a value only while a transfer runs.
    std::optional<FormerValues> m_formerValues;
    /// No image is shorter than this.
    std::size_t m_layoutSize = 0;
    std::atomic<bool> m_isModified = false;

    /// Says for each byte whether its value is known.
    std::vector<bool> m_isKnown;

    std::atomic<IControlNotifier*> m_uiManager = nullptr;
    std::vector<Text> m_controlKeys;
    std::atomic<const INotificationFilter*> m_filter = nullptr;
};
