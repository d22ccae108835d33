#include "device_model/ParameterGroup.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/SourceLocation.h"

#include <algorithm>
#include <stdexcept>

CParameterGroup::CParameterGroup(ParameterKind kind, IVirtualMemory& memory, const GroupDefinition& definition)
    : CParameterBase(kind, memory, definition.id, definition.name), m_definition(definition)
{
    for (const GroupMember& member : GetMembers()) {
        if (&*std::ranges::find(GetMembers(), member.number, &GroupMember::number) != &member)
            throw std::invalid_argument(ToUtf8(GetLanguageText(TextKey{u"COLLECTION_DUPLICATE_PARAMETER"})));
    }
}

CParameterBase& CParameterGroup::GetMemberParameter(std::int32_t number, IndexSource source) const
{
    const auto member = std::ranges::find(GetMembers(), number, &GroupMember::number);
    CParameterBase* parameter = member == GetMembers().end() ? nullptr : GetMemory().GetParameter(member->parameterId);
    if (!parameter)
        ThrowNoSuchMember();
    return FollowIndexStep(*parameter, member->step, source);
}

ValueBytes CParameterGroup::GetMemberValueBytes(std::int32_t number) const
{
    const auto* parameter = dynamic_cast<const CPrimitiveParameter*>(&GetMemberParameter(number, IndexSource::Edited));
    if (!parameter)
        throw CBaseException(SourceLocation(), GetLanguageText(TextKey{u"DATATYPE_NOT_SUPPORTED"}), Text());
    return parameter->GetRawValue();
}

std::size_t CParameterGroup::GetSize() const
{
    if (GetKind() != ParameterKind::IndexArray)
        return 0;
    for (const GroupMember& member : GetMembers()) {
        const CParameterBase* parameter = GetMemory().FindParameter(member.parameterId);
        if (parameter && parameter->GetSize() != 0)
            return parameter->GetSize();
    }
    return 0;
}
