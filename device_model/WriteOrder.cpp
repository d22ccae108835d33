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

CWriteOrder::CWriteOrder(IVirtualMemory& memory) : m_memory(memory), m_number(MakeNumber())
{
    const CAutoLock lock(memory.GetLock());
    for (const std::int32_t id : memory.GetEditedParameterIds())
        Add(memory.GetPrimitiveParameter(id));
}

CWriteOrder::CWriteOrder(IVirtualMemory& memory, std::span<const std::int32_t> parameterIds)
    : m_memory(memory), m_number(MakeNumber())
{
    const CAutoLock lock(memory.GetLock());
    for (const std::int32_t id : parameterIds)
        Add(memory.GetPrimitiveParameter(id));
}

void CWriteOrder::Add(CPrimitiveParameter& parameter)
{
    CValueWrapper& value = parameter.GetValueWrapper();
    if (parameter.IsVisible())
        m_changes.push_back(
            {.parameterId = parameter.GetId(),
             .value = value.GetBytes(ImageView::Working),
             .unit = value.IsEditUnchanged() ? std::nullopt : std::optional(parameter.GetEnteredUnit())});
    value.MarkAsOrdered(m_number);
    m_ordered.push_back(&parameter);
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

void CWriteOrder::RemoveObsolete()
{
    std::erase_if(m_changes, [this](const Change& change) {
        const auto order = m_memory.GetPrimitiveParameter(change.parameterId).GetValueWrapper().FindOrder();
        return !order || *order > m_number;
    });
}

void CWriteOrder::End()
{
    for (CPrimitiveParameter* const parameter : std::exchange(m_ordered, {})) {
        {
            const CAutoLock lock(m_memory.GetLock());
            if (parameter->GetValueWrapper().FindOrder() != m_number)
                continue;
            parameter->GetValueWrapper().DropEdit();
        }
        parameter->RunUpdaters();
        m_memory.Notify(UpdateCode::ValueRefreshed, parameter->GetId());
    }
}

void CWriteOrder::MarkAsRead(std::span<const std::int32_t> parameterIds)
{
    m_readParameters.insert(parameterIds.begin(), parameterIds.end());
}
