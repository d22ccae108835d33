#include "device_model/ui/ParameterState.h"

#include "device_model/PrimitiveParameter.h"

bool IsValueKnown(const CPrimitiveParameter& parameter)
{
    // The address isn't read, as the connection already uses it.
    const bool isRead = CanRead(parameter.GetHandling()) && parameter.GetPrimaryFlag();
    const bool isOfDevice = isRead || parameter.GetAttributes().isResult;
    return parameter.GetMemory().GetDataSetKind() == DataSetKind::Offline || !isOfDevice ||
           (parameter.IsKnown() && parameter.IsValueValid() && parameter.FindUnknownMeanings().empty());
}

ParameterState EvaluateParameterState(const CParameterBase& parameter, std::chrono::seconds maxValueAge)
{
    ParameterState state;
    // A picture has no value that could be out of date.
    if (parameter.GetKind() != ParameterKind::Primitive)
        return state;
    const auto& primitive = static_cast<const CPrimitiveParameter&>(parameter);
    if (!primitive.IsVisible())
        return state;

    if (parameter.GetMemory().GetDataSetKind() == DataSetKind::Online && CanRead(primitive.GetHandling()))
        state.isAvailable =
            primitive.IsCurrent(maxValueAge) && primitive.IsValueValid() && primitive.FindUnknownMeanings().empty();
    else
        state.isAvailable = IsValueKnown(primitive);
    state.semanticError = primitive.CheckValue();
    state.isModified = !primitive.GetValueWrapper().IsEditUnchanged();
    return state;
}
