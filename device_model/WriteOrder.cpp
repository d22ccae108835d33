#include "device_model/WriteOrder.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"

#include <algorithm>
#include <atomic>
#include <utility>

static int MakeNumber()
{
    static std::atomic<int> last = 0;
    return ++last;
}

/// Lists what the user has entered. A value and the choice that belongs to it are written together. So when he changes
/// one of them while an earlier order still has both, the new order writes the other one, too.
static std::set<std::int32_t> ListEntries(const IVirtualMemory& memory)
{
    const std::vector<std::int32_t> edited = memory.GetEditedParameterIds();
    std::set<std::int32_t> ids(edited.begin(), edited.end());
    for (const std::int32_t id : memory.GetRegisteredParameterIds()) {
        const CPrimitiveParameter* const value = memory.FindPrimitiveParameter(id);
        const std::int32_t choiceId = value ? value->GetAttributes().choiceParameter : 0;
        if (choiceId == 0 || ids.contains(id) == ids.contains(choiceId))
            continue;
        const std::int32_t other = ids.contains(id) ? choiceId : id;
        if (memory.GetPrimitiveParameter(other).GetValueWrapper().GetOrder() != 0)
            ids.insert(other);
    }
    return ids;
}

CWriteOrder::CWriteOrder(IVirtualMemory& memory) : m_memory(memory), m_number(MakeNumber())
{
    const CAutoLock lock(memory.GetLock());
    for (const std::int32_t id : ListEntries(memory))
        Add(memory.GetPrimitiveParameter(id));
}

CWriteOrder::CWriteOrder(IVirtualMemory& memory, std::int32_t parameterId) : m_memory(memory), m_number(MakeNumber())
{
    const CAutoLock lock(memory.GetLock());
    Add(memory.GetPrimitiveParameter(parameterId));
    memory.BeginOrder(m_number);
}

void CWriteOrder::Add(CPrimitiveParameter& parameter)
{
    CValueWrapper& value = parameter.GetValueWrapper();
    const bool isEntered = value.GetOrder() != 0 || !value.IsEditUnchanged();
    if (parameter.IsVisible())
        m_changes.push_back({.parameterId = parameter.GetId(),
                             .value = value.GetBytes(ImageView::Working),
                             .unit = isEntered ? std::optional(parameter.GetEnteredUnit()) : std::nullopt});
    value.AddToOrder(m_number);
    m_parameters.push_back(&parameter);
}

CWriteOrder::Change* CWriteOrder::Find(std::int32_t parameterId)
{
    const auto found = std::ranges::find(m_changes, parameterId, &Change::parameterId);
    return found == m_changes.end() ? nullptr : &*found;
}

void CWriteOrder::Remove(std::int32_t parameterId)
{
    std::erase_if(m_changes, [&](const Change& change) { return change.parameterId == parameterId; });
}

void CWriteOrder::Begin()
{
    const CAutoLock lock(m_memory.GetLock());
    m_memory.BeginOrder(m_number);
    std::erase_if(m_changes, [this](const Change& change) {
        return m_memory.GetPrimitiveParameter(change.parameterId).GetValueWrapper().GetOrder() != m_number;
    });
}

bool CWriteOrder::IsCancelledTooLate() const
{
    return m_memory.IsCancelledTooLate(m_number);
}

void CWriteOrder::End()
{
    m_memory.EndOrder(m_number);
    for (CPrimitiveParameter* const parameter : std::exchange(m_parameters, {})) {
        parameter->RunUpdaters();
        m_memory.Notify(UpdateCode::ValueRefreshed, parameter->GetId());
    }
}

void CWriteOrder::MarkAsRead(std::span<const std::int32_t> parameterIds)
{
    m_readParameters.insert(parameterIds.begin(), parameterIds.end());
}
