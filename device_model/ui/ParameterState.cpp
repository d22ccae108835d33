/*
 * Decides from the data set, the handling and the read status whether a value can be shown as
 * known, as an earlier one, or as current. IsValueEarlier builds on IsValueKnown, and
 * EvaluateParameterState uses the latter where the age of the value doesn't matter.
 */
#include "device_model/ui/ParameterState.h"

#include "device_model/PrimitiveParameter.h"

namespace {

/// The address isn't read, as the connection already uses it.
bool IsRead(const CPrimitiveParameter& parameter)
{
    return CanRead(parameter.GetHandling()) && parameter.GetPrimaryFlag();
}

} // namespace

bool IsValueKnown(const CPrimitiveParameter& parameter)
{
    const bool isOfDevice = IsRead(parameter) || parameter.GetAttributes().isResult;
    return parameter.GetMemory().GetDataSetKind() == DataSetKind::Offline || !isOfDevice ||
           (parameter.IsKnown() && parameter.IsValueValid() && parameter.FindUnknownMeanings().empty());
}

bool IsValueEarlier(const CPrimitiveParameter& parameter, std::chrono::sys_seconds since)
{
    if (parameter.GetMemory().GetDataSetKind() == DataSetKind::Offline || parameter.GetAttributes().isResult)
        return false;
    // With the default for since, which is the start of 1970, a known value with a later time
    // stamp never counts as earlier.
    if (IsValueKnown(parameter))
        return IsRead(parameter) && parameter.GetTimeStamp() < since;
    // A value that gets here has been read and is understood, but is no longer valid.
    return parameter.IsKnown() && parameter.FindUnknownMeanings().empty();
}

ParameterState EvaluateParameterState(const CParameterBase& parameter, std::chrono::seconds maxValueAge)
{
    ParameterState state;
    // A picture has no value that could be out of date.
    if (parameter.GetKind() != ParameterKind::Primitive)
        return state;
    const auto& primitive = static_cast<const CPrimitiveParameter&>(parameter);
    // A hidden parameter keeps the defaults, so it counts as available, unmodified and free of
    // errors without being checked.
    if (!primitive.IsVisible())
        return state;

    // Only readable online values can become too old. The others, such as write-only or offline
    // ones, are judged without their age.
    if (parameter.GetMemory().GetDataSetKind() == DataSetKind::Online && CanRead(primitive.GetHandling()))
        state.isAvailable =
            primitive.IsCurrent(maxValueAge) && primitive.IsValueValid() && primitive.FindUnknownMeanings().empty();
    else
        state.isAvailable = IsValueKnown(primitive);
    state.semanticError = primitive.CheckValue();
    state.isModified = !primitive.GetValueWrapper().IsEditUnchanged();
    return state;
}
