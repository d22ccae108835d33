#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/ParameterDefinition.h"
#include "device_model/ParameterPath.h"
#include "device_model/ValueBytes.h"

#include <span>

/// A collection, whose members have numbers that mean the same in every collection; or an array, from which an index
/// selects. Both lead to parameters of their data set.
class CParameterGroup final : public CParameterBase
{
public:
    /// Throws when a number occurs twice.
    CParameterGroup(ParameterKind kind, IVirtualMemory& memory, const GroupDefinition& definition);

    std::span<const GroupMember> GetMembers() const { return m_definition.members; }

    /// The parameter that the number stands for now. Throws a `CBaseException` when there is none.
    CParameterBase& GetMemberParameter(std::int32_t number, IndexSource source) const;

    /// The stored value of that parameter. Throws a `CBaseException` also when it has none.
    ValueBytes GetMemberValueBytes(std::int32_t number) const;

    /// Of an array: the size of its first element that has one.
    std::size_t GetSize() const override;

private:
    const GroupDefinition& m_definition;
};
