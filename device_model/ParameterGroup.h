#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/ParameterDefinition.h"
#include "device_model/ParameterPath.h"
#include "device_model/ValueBytes.h"

#include <span>

/// Represents a collection or an array. Both lead from a number to a parameter of their data set. In a collection, a
/// number means the same as in every other collection. In an array, it is the index of an element.
class CParameterGroup final : public CParameterBase
{
public:
    /// Throws when a number occurs twice.
    CParameterGroup(ParameterKind kind, IVirtualMemory& memory, const GroupDefinition& definition);

    std::span<const GroupMember> GetMembers() const { return m_definition.members; }

    /// Returns the parameter that the number currently stands for. Throws a `CBaseException` when there is none.
    CParameterBase& GetMemberParameter(std::int32_t number, IndexSource source) const;

    /// Returns the stored value of that parameter. Throws a `CBaseException` also when the parameter has no value.
    ValueBytes GetMemberValueBytes(std::int32_t number) const;

    /// Returns the size of an array's elements, which is that of the first one with a value. The size of a collection
    /// is 0.
    std::size_t GetSize() const override;

private:
    const GroupDefinition& m_definition;
};
