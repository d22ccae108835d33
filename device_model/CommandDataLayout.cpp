#include "device_model/CommandDataLayout.h"

#include "device_model/PrimitiveParameter.h"
#include "runtime/SourceLocation.h"

CCommandDataLayout::Field CCommandDataLayout::Place(const CTransactionItem& item, std::size_t size)
{
    const std::size_t length = item.mask == 0 ? size : item.GetGroupLength();
    const bool sharesBytes = item.mask != 0 && m_usedBits != 0 && (item.mask & m_usedBits) == 0;
    if (!sharesBytes || length > m_field.length) {
        m_field = {m_field.GetEnd(), length};
        m_usedBits = 0;
    }
    m_usedBits |= item.mask;
    return m_field;
}

CPrimitiveParameter& GetItemParameter(const IVirtualMemory& memory, const CTransactionItem& item)
{
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(
        ResolveParameterPath(memory, item.parameterId, item.path, IndexSource::Stored));
    if (!parameter)
        ThrowNoSuchMember();
    return *parameter;
}

CPrimitiveParameter* FindItemParameter(const IVirtualMemory& memory, const CTransactionItem& item, IndexSource source)
{
    if (item.constant)
        return nullptr;
    return dynamic_cast<CPrimitiveParameter*>(FindParameterByPath(memory, item.parameterId, item.path, source));
}

std::size_t GetItemSize(const IVirtualMemory& memory, const CTransactionItem& item)
{
    if (item.constant)
        return 1;
    const CParameterBase* parameter = FindSampleParameter(memory, item.parameterId, item.path);
    if (!parameter || parameter->GetKind() != ParameterKind::Primitive)
        ThrowNoSuchMember();
    return parameter->GetSize();
}
