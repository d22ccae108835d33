#include "device_model/VirtualMemory.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INotificationFilter.h"
#include "device_model/IParameters.h"
#include "device_model/PrimitiveParameter.h"
#include "interfaces/ControlNotifier.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/threads/Clock.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <utility>

namespace {

CPrimitiveParameter* AsPrimitive(CParameterBase* parameter)
{
    const bool isPrimitive = parameter && parameter->GetKind() == ParameterKind::Primitive;
    return isPrimitive ? static_cast<CPrimitiveParameter*>(parameter) : nullptr;
}

std::u16string FormatId(std::u16string_view key, std::int32_t id)
{
    return Format(GetLanguageText(key), id);
}

} // namespace

CVirtualMemory::CVirtualMemory(ICommonServices& services, std::u16string name, DataSetKind kind)
    : m_services(services), m_name(std::move(name)), m_kind(kind)
{
}

CVirtualMemory::~CVirtualMemory() = default;

void CVirtualMemory::BeginEdit()
{
    const CAutoLock lock(GetLock());
    m_editCopy = m_image;
    DropEdit(0, m_image.GetSize()); // This also shows what is being written.
}

bool CVirtualMemory::CancelEdit()
{
    {
        const CAutoLock lock(GetLock());
        if (!m_editCopy)
            return false;
        if (m_formerValues)
            m_formerValues->working = m_formerValues->stored;
        std::erase_if(m_orders, [](const auto& order) { return !order.second.hasBegun; });
        for (auto& [number, order] : m_orders)
            order.isCancelledTooLate = true;
        BeginEdit();
    }
    for (const auto& [id, parameter] : m_parameters) {
        if (CPrimitiveParameter* primitive = AsPrimitive(parameter))
            primitive->ForgetRefusedText();
    }
    RunUpdaters();
    return true;
}

bool CVirtualMemory::ApplyEdit()
{
    const CAutoLock lock(GetLock());
    const std::vector<std::int32_t> ids = GetEditedParameterIds();
    // Only what the user has entered becomes known.
    for (const std::int32_t id : ids)
        GetPrimitiveParameter(id).GetValueWrapper().CommitEdit();
    m_isModified = m_isModified || !ids.empty();
    return !ids.empty();
}

bool CVirtualMemory::HasEditChanges() const
{
    const CAutoLock lock(GetLock());
    return !GetEditedParameterIds().empty();
}

void CVirtualMemory::BeginTransfer()
{
    const CAutoLock lock(GetLock());
    m_formerValues = {m_image, GetBuffer(ImageView::Working), GetSavedImage(), m_isKnown};
}

void CVirtualMemory::EndTransfer(bool isComplete)
{
    const CAutoLock lock(GetLock());
    FormerValues former = *std::exchange(m_formerValues, std::nullopt);
    if (isComplete) {
        m_isModified = m_isModified || GetSavedImage() != former.saved;
    } else {
        // What the user has entered since is newer than his former edits.
        for (const std::int32_t id : GetEditedParameterIds()) {
            const CValueWrapper& value = GetPrimitiveParameter(id).GetValueWrapper();
            former.working.WriteBytes(value.GetOffset(), value.GetBytes(ImageView::Working));
        }
        SetImage(ImageView::Stored, former.stored);
        SetImage(ImageView::Working, former.working);
        m_isKnown = former.isKnown;
    }
}

void CVirtualMemory::RegisterParameter(std::unique_ptr<CParameterBase> parameter)
{
    const std::int32_t id = parameter->GetId();
    if (HasParameter(id)) {
        const std::u16string details = FormatId(TextKey{u"PARAMETER_ID_DUPLICATE"}, id);
        if (id == -1)
            m_services.GetDeviceModelLogger().Log(
                LogLevel::Warning, u"Parameter with unknwon address used. Is this is a local varisble in a method?",
                details);
        else
            m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Access violation!", details);
    }
    m_parameters[id] = parameter.get();
    m_registered.push_back(std::move(parameter));
}

CParameterBase* CVirtualMemory::FindParameter(std::int32_t id) const
{
    const auto found = m_parameters.find(id);
    return found == m_parameters.end() ? nullptr : found->second;
}

CParameterBase* CVirtualMemory::GetParameter(std::int32_t id) const
{
    CParameterBase* parameter = FindParameter(id);
    if (!parameter)
        m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Access violation!",
                                              FormatId(TextKey{u"PARAMETER_ID_NOT_FOUND"}, id));
    return parameter;
}

CPrimitiveParameter* CVirtualMemory::FindPrimitiveParameter(std::int32_t id) const
{
    return AsPrimitive(FindParameter(id));
}

CPrimitiveParameter& CVirtualMemory::GetPrimitiveParameter(std::int32_t id) const
{
    CParameterBase* parameter = GetParameter(id);
    if (!parameter)
        throw std::runtime_error("Parameter is unknown");
    CPrimitiveParameter* primitive = AsPrimitive(parameter);
    if (!primitive) {
        m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Type violation!",
                                              FormatId(TextKey{u"PARAMETER_ID_NOT_FOUND"}, id));
        throw std::runtime_error("Parameter is not of type primitive");
    }
    return *primitive;
}

CPrimitiveParameter& CVirtualMemory::GetNumericParameter(std::int32_t id) const
{
    CPrimitiveParameter* parameter = FindPrimitiveParameter(id);
    if (!parameter || !parameter->GetValueWrapper().IsNumeric())
        throw std::runtime_error("Parameter is not a number");
    return *parameter;
}

std::size_t CVirtualMemory::ReserveBytes(std::size_t size)
{
    const CAutoLock lock(GetLock());
    const std::size_t offset = m_layoutSize;
    m_layoutSize += size;
    m_image.EnsureSize(m_layoutSize);
    m_isKnown.resize(m_layoutSize);
    if (m_editCopy)
        m_editCopy->EnsureSize(m_layoutSize);
    return offset;
}

void CVirtualMemory::ReadBytes(ImageView view, std::size_t offset, std::span<std::uint8_t> target) const
{
    const CAutoLock lock(GetLock());
    GetBuffer(view).Read(offset, target);
}

bool CVirtualMemory::WriteBytes(ImageView view, std::size_t offset, std::span<const std::uint8_t> bytes)
{
    const CAutoLock lock(GetLock());
    if (m_editCopy && view == ImageView::Working)
        return m_editCopy->WriteBytes(offset, bytes);
    if (!m_editCopy || view == ImageView::Stored)
        return StoreBytes(offset, bytes);
    // An order may change the value again, so this answer says nothing about what is in the field.
    if (GetOrder(offset) != 0)
        return StoreBytes(offset, bytes);
    if (!IsEdited(offset, bytes.size()))
        m_editCopy->WriteBytes(offset, bytes);
    const auto entry = m_entries.find(offset);
    if (entry != m_entries.end() && entry->second == EntryEnd::ByEqualAnswer &&
        std::ranges::equal(m_editCopy->GetBytes().subspan(offset, bytes.size()), bytes))
        m_entries.erase(entry);
    return StoreBytes(offset, bytes);
}

CBinaryBuffer CVirtualMemory::GetImage(ImageView view) const
{
    const CAutoLock lock(GetLock());
    return GetBuffer(view);
}

CBinaryBuffer CVirtualMemory::GetSavedImage() const
{
    const CAutoLock lock(GetLock());
    if (m_formerValues)
        return m_formerValues->saved;
    CBinaryBuffer image = m_image;
    if (m_kind == DataSetKind::Online)
        return image;
    for (const auto& [id, parameter] : m_parameters) {
        if (CPrimitiveParameter* const primitive = AsPrimitive(parameter))
            image.WriteBytes(primitive->GetValueWrapper().GetOffset(), primitive->GetSavedValue());
    }
    return image;
}

void CVirtualMemory::SetImage(ImageView view, CBinaryBuffer image)
{
    const CAutoLock lock(GetLock());
    image.EnsureSize(m_layoutSize);
    if (m_editCopy && view != ImageView::Stored)
        m_editCopy = image;
    if (view != ImageView::Stored)
        m_entries.clear();
    if (m_editCopy && view == ImageView::Working)
        return;
    m_isKnown.assign(image.GetSize(), false);
    m_image = std::move(image);
    ClearTimeStamps(); // These values don't come from the device.
}

void CVirtualMemory::MarkAsEntered(std::size_t offset, EntryEnd end)
{
    const CAutoLock lock(GetLock());
    if (m_editCopy && m_kind == DataSetKind::Online)
        m_entries.insert_or_assign(offset, end);
}

bool CVirtualMemory::IsEdited(std::size_t offset, std::size_t size) const
{
    const CAutoLock lock(GetLock());
    if (!m_editCopy)
        return false;
    const int order = GetOrder(offset);
    const auto unedited =
        order == 0 ? m_image.GetBytes().subspan(offset, size) : std::span(m_orders.at(order).values.at(offset));
    return m_entries.contains(offset) || !std::ranges::equal(m_editCopy->GetBytes().subspan(offset, size), unedited);
}

void CVirtualMemory::CommitEdit(std::size_t offset, std::size_t size)
{
    const CAutoLock lock(GetLock());
    if (!m_editCopy)
        return;
    StoreBytes(offset, m_editCopy->GetBytes().subspan(offset, size));
    DropEdit(offset, size);
}

void CVirtualMemory::DropEdit(std::size_t offset, std::size_t size)
{
    const CAutoLock lock(GetLock());
    if (!m_editCopy)
        return;
    m_entries.erase(m_entries.lower_bound(offset), m_entries.lower_bound(offset + size));
    m_editCopy->WriteBytes(offset, m_image.GetBytes().subspan(offset, size));
    for (const auto& [number, order] : m_orders) {
        for (auto value = order.values.lower_bound(offset); value != order.values.lower_bound(offset + size); ++value)
            m_editCopy->WriteBytes(value->first, value->second);
    }
}

void CVirtualMemory::AddToOrder(int order, std::size_t offset, std::size_t size)
{
    const CAutoLock lock(GetLock());
    if (!m_editCopy || m_kind != DataSetKind::Online)
        return;
    m_orders[order].values.insert_or_assign(offset, ValueBytes(m_editCopy->GetBytes().subspan(offset, size)));
    m_entries.erase(offset);
}

int CVirtualMemory::GetOrder(std::size_t offset) const
{
    const CAutoLock lock(GetLock());
    const auto last = std::find_if(m_orders.rbegin(), m_orders.rend(),
                                   [&](const auto& order) { return order.second.values.contains(offset); });
    return last == m_orders.rend() ? 0 : last->first;
}

void CVirtualMemory::BeginOrder(int order)
{
    const CAutoLock lock(GetLock());
    if (const auto found = m_orders.find(order); found != m_orders.end())
        found->second.hasBegun = true;
}

bool CVirtualMemory::IsCancelledTooLate(int order) const
{
    const CAutoLock lock(GetLock());
    const auto found = m_orders.find(order);
    return found != m_orders.end() && found->second.isCancelledTooLate;
}

void CVirtualMemory::EndOrder(int order)
{
    const CAutoLock lock(GetLock());
    const auto ended = m_orders.extract(order);
    if (ended.empty() || !m_editCopy)
        return;
    for (const auto& [offset, value] : ended.mapped().values) {
        // The user may be entering something else on another thread, and not have marked it yet.
        const auto shown = m_editCopy->GetBytes().subspan(offset, value.size());
        if (!m_entries.contains(offset) && std::ranges::equal(shown, value))
            DropEdit(offset, value.size());
    }
}

bool CVirtualMemory::StoreBytes(std::size_t offset, std::span<const std::uint8_t> bytes)
{
    std::fill_n(m_isKnown.begin() + offset, bytes.size(), true);
    return m_image.WriteBytes(offset, bytes);
}

bool CVirtualMemory::IsKnown(std::size_t offset) const
{
    const CAutoLock lock(GetLock());
    return m_isKnown[offset];
}

void CVirtualMemory::ForgetValue(std::size_t offset, std::size_t size)
{
    const CAutoLock lock(GetLock());
    std::fill_n(m_isKnown.begin() + offset, size, false);
}

void CVirtualMemory::ForgetDeviceValues()
{
    const CAutoLock lock(GetLock());
    m_isKnown.assign(m_image.GetSize(), false);
    ClearTimeStamps();
}

void CVirtualMemory::ClearTimeStamps()
{
    for (const auto& [id, parameter] : m_parameters)
        parameter->SetTimeStamp({});
}

Threading::CCriticalSection* CVirtualMemory::GetLock() const
{
    return m_owner ? m_owner->GetLock() : nullptr;
}

void CVirtualMemory::SetParameterRawValue(std::int32_t id, std::span<const std::uint8_t> bytes)
{
    CPrimitiveParameter& parameter = GetPrimitiveParameter(id);
    const bool hasChanged = parameter.SetRawValue(bytes);
    parameter.SetTimeStamp(std::chrono::floor<std::chrono::seconds>(GetClock().CurrentTime()));

    Notify(UpdateCode::ValueRefreshed, id);
    if (!hasChanged)
        return;
    for (const std::int32_t dependent : parameter.GetAttributes().dependentParameters)
        Notify(UpdateCode::ValueRefreshed, dependent);
}

void CVirtualMemory::NotifyValueChanged(std::int32_t id)
{
    if (CPrimitiveParameter* parameter = FindPrimitiveParameter(id))
        parameter->OnValueEdited();
}

void CVirtualMemory::RunUpdaters()
{
    for (const auto& [id, parameter] : m_parameters) {
        if (CPrimitiveParameter* primitive = AsPrimitive(parameter))
            primitive->RunUpdaters();
    }
}

void CVirtualMemory::UpdateWithContext(IMenuBuilder& menus)
{
    for (const auto& [id, parameter] : m_parameters) {
        if (CPrimitiveParameter* primitive = AsPrimitive(parameter))
            primitive->UpdateWithContext(menus);
    }
}

void CVirtualMemory::Notify(UpdateCode code, std::int32_t id)
{
    IControlNotifier* manager = m_uiManager;
    if (!manager)
        return;

    const Text idText = PrintNumber(static_cast<std::uint32_t>(id));
    const INotificationFilter* filter = m_filter;
    for (const Text& controlKey : m_controlKeys) {
        if (!filter || filter->Accept(id, controlKey))
            manager->NotifyControl(controlKey, code, idText);
    }
}

void CVirtualMemory::NotifyByText(UpdateCode code, const Text& id)
{
    if (const auto number = ParseNumber<std::uint32_t>(id))
        return Notify(code, static_cast<std::int32_t>(number.value));
    if (IControlNotifier* manager = m_uiManager) {
        for (const Text& controlKey : m_controlKeys)
            manager->NotifyControl(controlKey, code, id);
    }
}

std::vector<std::int32_t> CVirtualMemory::GetRegisteredParameterIds() const
{
    std::vector<std::int32_t> ids;
    for (const auto& parameter : m_registered)
        ids.push_back(parameter->GetId());
    return ids;
}

std::vector<std::int32_t> CVirtualMemory::GetReadableParameterIds() const
{
    return CollectPrimitiveIds([](const CPrimitiveParameter& parameter) { return CanRead(parameter.GetHandling()); });
}

std::vector<std::int32_t> CVirtualMemory::GetParameterIdsWithUpdaters() const
{
    std::vector<std::int32_t> ids =
        CollectPrimitiveIds([](const CPrimitiveParameter& parameter) { return parameter.HasUpdaters(); });
    std::ranges::stable_sort(ids, std::greater(),
                             [this](std::int32_t id) { return FindPrimitiveParameter(id)->GetUpdateRank(); });
    return ids;
}

std::vector<std::int32_t> CVirtualMemory::GetEditedParameterIds() const
{
    return CollectPrimitiveIds(
        [](const CPrimitiveParameter& parameter) { return !parameter.GetValueWrapper().IsEditUnchanged(); });
}

std::vector<std::int32_t> CVirtualMemory::GetDifferingParameterIds(const IVirtualMemory& other) const
{
    return CollectPrimitiveIds([&](const CPrimitiveParameter& parameter) {
        const CPrimitiveParameter& counterpart = other.GetPrimitiveParameter(parameter.GetId());
        return !parameter.GetValueWrapper().Equals(counterpart.GetValueWrapper());
    });
}

template <typename Condition>
std::vector<std::int32_t> CVirtualMemory::CollectPrimitiveIds(Condition condition) const
{
    std::vector<std::int32_t> ids;
    for (const auto& [id, parameter] : m_parameters) {
        const CPrimitiveParameter* primitive = AsPrimitive(parameter);
        if (primitive && condition(*primitive))
            ids.push_back(id);
    }
    return ids;
}

void CVirtualMemory::SetOwner(IParameters& owner, DataSetId id)
{
    m_owner = &owner;
    m_id = id;
}

const CBinaryBuffer& CVirtualMemory::GetBuffer(ImageView view) const
{
    return m_editCopy && view == ImageView::Working ? *m_editCopy : m_image;
}
