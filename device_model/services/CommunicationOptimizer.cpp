#include "device_model/services/CommunicationOptimizer.h"

#include "device_model/CommandSelector.h"
#include "device_model/CommandStore.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ParameterBase.h"
#include "device_model/ParameterPath.h"

#include <algorithm>

namespace {

/// Returns null when the item's path can't be followed. The element's number comes from the identifier, because the
/// index parameter may currently have the value of another exchange.
const CParameterBase* FindDeliveredParameter(const IVirtualMemory& memory, const CTransactionItem& item,
                                             const ParameterPreset& index)
try {
    const std::span<const IndexStep> path = item.path;
    std::vector<IndexStep> steps(path.begin(), path.end());
    std::ranges::replace(steps, ValueOf(index.parameterId), IndexStep(index.value));
    return ResolveParameterPath(memory, item.parameterId, steps);
} catch (...) {
    return nullptr;
}

} // namespace

void CCommunicationOptimizer::MarkAsRead(std::int32_t parameterId)
{
    if (!m_parameters.GetVirtualMemory(DataSetId::Online).FindPrimitiveParameter(parameterId))
        return;
    const std::lock_guard lock(m_lock);
    m_delivered.insert(parameterId);
}

void CCommunicationOptimizer::UnmarkAsRead(std::int32_t parameterId)
{
    const std::lock_guard lock(m_lock);
    m_delivered.erase(parameterId);
}

bool CCommunicationOptimizer::IsReadRequired(std::int32_t parameterId)
{
    const auto deliveries = FindDeliveries(parameterId);
    const std::lock_guard lock(m_lock);
    bool isRequired = false;
    for (const auto& [id, isSelected] : deliveries) {
        isRequired |= !m_delivered.contains(isSelected ? parameterId : id);
        m_delivered.insert(id);
    }
    return isRequired;
}

std::vector<std::int32_t> CCommunicationOptimizer::GetCommandParameters(std::int32_t parameterId) const
{
    std::vector<std::int32_t> ids;
    for (const Delivery& delivery : FindDeliveries(parameterId))
        ids.push_back(delivery.parameterId);
    return ids;
}

void CCommunicationOptimizer::UnmarkCommandParameters(std::int32_t parameterId)
{
    const auto ids = GetCommandParameters(parameterId);
    const std::lock_guard lock(m_lock);
    for (const std::int32_t id : ids)
        m_delivered.erase(id);
}

void CCommunicationOptimizer::Reset()
{
    const std::lock_guard lock(m_lock);
    m_delivered.clear();
}

std::vector<CCommunicationOptimizer::Delivery> CCommunicationOptimizer::FindDeliveries(std::int32_t parameterId) const
{
    if (!m_selector.HasReadCommand(parameterId))
        return {};
    const CCommandIdentifier& identifier =
        m_selector.GetCommandIdentifierForParameter(parameterId, TransferDirection::Read);
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(DataSetId::Online);
    std::vector<Delivery> deliveries;
    for (const CTransactionItem& item : m_commands.GetTransaction(identifier).response) {
        const CParameterBase* parameter =
            item.constant ? nullptr : FindDeliveredParameter(memory, item, identifier.index);
        if (parameter && parameter->GetKind() == ParameterKind::Primitive)
            deliveries.push_back({parameter->GetId(), item.IsIndexed()});
    }
    return deliveries;
}

std::vector<std::int32_t> SelectRequiredReads(ICommunicationOptimizer& optimizer,
                                              std::span<const std::int32_t> parameterIds)
{
    std::vector<std::int32_t> selected;
    for (const std::int32_t id : parameterIds) {
        if (!optimizer.IsReadRequired(id))
            continue;
        optimizer.MarkAsRead(id);
        selected.push_back(id);
    }
    return selected;
}
