#include "device_model/ui/ParameterState.h"

#include "device_model/PrimitiveParameter.h"

ParameterState EvaluateParameterState(const CParameterBase& parameter, std::chrono::seconds maxValueAge)
{
    ParameterState state;
    // A picture has no value that could be out of date.
    if (parameter.GetKind() != ParameterKind::Primitive)
        return state;
    const auto& primitive = static_cast<const CPrimitiveParameter&>(parameter);
    if (!primitive.IsVisible())
        return state;

    // All other values never come from the device, so they are always available.
    if (parameter.GetMemory().GetDataSetKind() == DataSetKind::Online && CanRead(primitive.GetHandling()))
        state.isAvailable =
            primitive.IsCurrent(maxValueAge) && primitive.IsValueValid() && primitive.FindUnknownMeanings().empty();
    state.semanticError = primitive.CheckValue();
    state.isModified = !primitive.GetValueWrapper().IsEditUnchanged();
    return state;
}
