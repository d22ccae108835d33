#include "device_model/ParameterPath.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/ParameterGroup.h"
#include "device_model/PrimitiveParameter.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>
#include <cmath>
#include <limits>

void ThrowNoSuchMember(const SourceLocation& location)
{
    throw CBaseException(location, GetLanguageText(TextKey{u"COLLECTION_PARAMETER_NOT_FOUND"}), Text());
}

std::int32_t EvaluateIndexStep(const IVirtualMemory& memory, IndexStep step, IndexSource source)
{
    if (!step.isReference || step.value == NoStep.value)
        return step.value;

    const CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(step.value);
    const ImageView view = source == IndexSource::Edited ? ImageView::Working : ImageView::Stored;
    const double index = std::trunc(parameter.GetValueWrapper().GetDouble(view));
    const bool isIndex = std::abs(index) <= std::numeric_limits<std::int32_t>::max();
    const bool isKnown = source != IndexSource::Device || parameter.IsToldByDevice();
    if (!isIndex || !isKnown)
        ThrowNoSuchMember();
    return static_cast<std::int32_t>(index);
}

CParameterBase& FollowIndexStep(CParameterBase& parameter, IndexStep step, IndexSource source)
{
    const std::int32_t index = EvaluateIndexStep(parameter.GetMemory(), step, source);
    if (index == NoStep.value)
        return parameter;
    const auto* group = dynamic_cast<const CParameterGroup*>(&parameter);
    if (!group)
        ThrowNoSuchMember();
    return group->GetMemberParameter(index, source);
}

CParameterBase* ResolveParameterPath(const IVirtualMemory& memory, std::int32_t parameterId,
                                     std::span<const IndexStep> steps, IndexSource source)
{
    CParameterBase* parameter = memory.GetParameter(parameterId);
    for (const IndexStep step : steps) {
        if (!parameter || parameter->GetKind() == ParameterKind::Primitive)
            break;
        parameter = &FollowIndexStep(*parameter, step, source);
    }
    return parameter;
}

CParameterBase* FindParameterByPath(const IVirtualMemory& memory, std::int32_t parameterId,
                                    std::span<const IndexStep> steps, IndexSource source)
try {
    return ResolveParameterPath(memory, parameterId, steps, source);
} catch (const CBaseException&) {
    if (GetLogger().IsWritten(LogLevel::Trace))
        LogCurrentException(u"", SourceLocation(), LogLevel::Trace);
    return nullptr;
}

static const CParameterBase* FollowToSample(const CParameterBase* parameter, IndexStep step)
{
    const auto* group = dynamic_cast<const CParameterGroup*>(parameter);
    if (!group || step.value == NoStep.value)
        return parameter;

    const auto members = group->GetMembers();
    const auto member =
        step.isReference ? members.begin() : std::ranges::find(members, step.value, &GroupMember::number);
    if (member == members.end())
        return nullptr;
    return FollowToSample(group->GetMemory().FindParameter(member->parameterId), member->step);
}

const CParameterBase* FindSampleParameter(const IVirtualMemory& memory, std::int32_t parameterId,
                                          std::span<const IndexStep> steps)
{
    const CParameterBase* parameter = memory.FindParameter(parameterId);
    for (const IndexStep step : steps)
        parameter = FollowToSample(parameter, step);
    return parameter;
}
