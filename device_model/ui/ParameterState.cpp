#include "device_model/ui/ParameterState.h"

#include "device_model/PrimitiveParameter.h"
#include "platform/threads/Clock.h"

namespace {

/// Without regard to the value itself, which arrays, collections and images lack.
bool IsCurrent(const CParameterBase& parameter, std::chrono::seconds maxValueAge)
{
    const auto now = std::chrono::floor<std::chrono::seconds>(GetClock().CurrentTime());
    return !parameter.GetPrimaryFlag() || now - parameter.GetTimeStamp() <= maxValueAge;
}

} // namespace

ParameterState EvaluateParameterState(const CParameterBase& parameter, std::chrono::seconds maxValueAge)
{
    const bool isOnline = parameter.GetMemory().GetDataSetKind() == DataSetKind::Online;
    ParameterState state{.isAvailable = !isOnline || IsCurrent(parameter, maxValueAge)};
    if (parameter.GetKind() != ParameterKind::Primitive)
        return state;

    const auto& primitive = static_cast<const CPrimitiveParameter&>(parameter);
    if (!primitive.IsVisible())
        return state;

    if (isOnline && !primitive.IsValueValid())
        state.isAvailable = false;
    // The device never tells such a value, so none is awaited.
    if (primitive.GetHandling() == ParameterHandling::Write)
        state.isAvailable = true;
    state.semanticError = primitive.CheckValue();
    state.isModified = !primitive.GetValueWrapper().IsEditUnchanged();
    return state;
}
