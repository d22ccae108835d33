#include "device_model/CommandAssembler.h"

#include "device_model/CommandDataLayout.h"
#include "device_model/ICommunicationOptimizer.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"

#include <algorithm>
#include <bit>

namespace {

constexpr std::size_t usualRequestLength = 64;

using Changes = std::span<const CWriteOrder::Change>;

void PackValue(const CTransactionItem& item, const CPrimitiveParameter& parameter, Changes changes,
               std::span<std::uint8_t> field)
{
    const auto change = std::ranges::find(changes, parameter.GetId(), &CWriteOrder::Change::parameterId);
    const ValueBytes value = change == changes.end() ? parameter.GetRawValue() : change->value;
    if (item.mask != 0) {
        std::uint64_t bits = ReadInteger(value) << std::countr_zero(item.mask) & item.mask;
        for (std::size_t i = field.size(); i-- > 0; bits >>= 8)
            field[i] |= static_cast<std::uint8_t>(bits);
    } else if (parameter.IsReversedOnWire()) {
        std::ranges::reverse_copy(value, field.begin());
    } else {
        std::ranges::copy(value, field.begin());
    }
}

std::vector<std::uint8_t> PackItems(const IVirtualMemory& memory, TransactionItems items, Changes changes)
{
    std::vector<std::uint8_t> request;
    request.reserve(usualRequestLength);
    CCommandDataLayout layout;
    // A request must not mix values from before and after an answer.
    const CAutoLock lock(memory.GetLock());
    for (const CTransactionItem& item : items) {
        if (item.constant) {
            layout.Place(item, 1);
            request.push_back(*item.constant);
            continue;
        }
        const CPrimitiveParameter& parameter = GetItemParameter(memory, item);
        const auto field = layout.Place(item, parameter.GetSize());
        request.resize(field.GetEnd());
        PackValue(item, parameter, changes, std::span(request).subspan(field.offset));
    }
    return request;
}

ValueBytes UnpackValue(const CTransactionItem& item, const CPrimitiveParameter& parameter,
                       std::span<const std::uint8_t> field)
{
    ValueBytes bytes(field);
    if (item.mask == 0 && !parameter.IsReversedOnWire())
        return bytes;

    std::ranges::reverse(bytes);
    if (item.mask == 0)
        return bytes;

    ValueBytes value(parameter.GetSize());
    WriteInteger((ReadInteger(bytes) & item.mask) >> std::countr_zero(item.mask), value);
    return value;
}

void TraceConstant(const SourceLocation& location, std::u16string_view message, std::uint8_t value)
{
    if (GetLogger().IsWritten(LogLevel::Trace))
        GetLogger().Log(LogLevel::Trace, u"", location, message,
                        CConversions::int_to_string(static_cast<std::int8_t>(value)));
}

void TraceParameter(const SourceLocation& location, const CPrimitiveParameter& parameter)
{
    if (GetLogger().IsWritten(LogLevel::Trace))
        GetLogger().Log(LogLevel::Trace, u"", location, u"Parameter name" + std::u16string(parameter.GetName()),
                        parameter.GetEngineeringValue());
}

void TraceRequest(const IVirtualMemory& memory, TransactionItems items)
{
    if (!GetLogger().IsWritten(LogLevel::Trace))
        return;
    const SourceLocation here(u"CCommandAssembler::AssembleRequest");
    for (const CTransactionItem& item : items) {
        if (item.constant)
            TraceConstant(here, u"A constant is added", *item.constant);
        else
            TraceParameter(here, GetItemParameter(memory, item));
    }
}

} // namespace

CCommandAssembler::CCommandAssembler(ICommonServices& services, IParameters& parameters)
    : m_parameters(parameters), m_store(services)
{
}

std::vector<std::uint8_t> CCommandAssembler::AssembleRequest(const CCommandIdentifier& identifier) const
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    const TransactionItems items = m_store.GetTransaction(identifier).request;
    std::vector<std::uint8_t> request = PackItems(memory, items, m_changes);
    TraceRequest(memory, items);
    return request;
}

std::size_t CCommandAssembler::GetResponseLength(const CCommandIdentifier& identifier) const
{
    const IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    CCommandDataLayout layout;
    for (const CTransactionItem& item : m_store.GetTransaction(identifier).response)
        layout.Place(item, GetItemSize(memory, item));
    return layout.GetLength();
}

void CCommandAssembler::DisassembleResponse(const CCommandIdentifier& identifier,
                                            std::span<const std::uint8_t> response,
                                            ICommunicationOptimizer* optimizer) const
{
    const TransactionItems items = m_store.GetTransaction(identifier).response;
    if (items.empty())
        return;

    const SourceLocation here(u"CCommandAssembler::DisassembleResponse");
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    CCommandDataLayout layout;
    for (const CTransactionItem& item : items) {
        const auto field = layout.Place(item, GetItemSize(memory, item));
        if (field.GetEnd() > response.size())
            throw CBaseException(here, ErrorCode::InvalidCommunicationData, u"Not enough bytes received from device!");
        const auto received = response.subspan(field.offset, field.length);
        if (item.constant)
            TraceConstant(here, u"A constant was in the response", received.front());

        const CPrimitiveParameter* parameter = FindItemParameter(memory, item, IndexSource::Device);
        if (!parameter)
            continue;
        memory.SetParameterRawValue(parameter->GetId(), UnpackValue(item, *parameter, received));
        if (optimizer)
            optimizer->UnmarkAsRead(parameter->GetId());
        TraceParameter(here, *parameter);
    }
}

void CCommandAssembler::InvalidateResponseParameters(const CCommandIdentifier& identifier) const
{
    IVirtualMemory& memory = m_parameters.GetActiveVirtualMemory();
    for (const CTransactionItem& item : m_store.GetTransaction(identifier).response) {
        if (CPrimitiveParameter* parameter = FindItemParameter(memory, item)) {
            parameter->InvalidateValue();
            memory.Notify(UpdateCode::ValueRefreshed, parameter->GetId());
        }
    }
}
