#pragma once

#include "device_model/IndexStep.h"
#include "runtime/SourceLocation.h"

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

/// Which values are used for steps that refer to a parameter.
enum class IndexSource : std::uint8_t
{
    /// Those that the user sees and edits.
    Edited,
    /// Those that requests carry.
    Stored,
    /// Those that were read from the device. A step whose value is unknown leads nowhere.
    Device,
};

/// The number that the step stands for now.
std::int32_t EvaluateIndexStep(const IVirtualMemory& memory, IndexStep step, IndexSource source);

/// The parameter itself when the step is none, else what the step selects in it. Throws a `CBaseException` when that is
/// nothing.
CParameterBase& FollowIndexStep(CParameterBase& parameter, IndexStep step, IndexSource source);

[[noreturn]] void ThrowNoSuchMember(const SourceLocation& location = SourceLocation());

/// The parameter that the steps lead to from an array or collection. They end at a parameter with a value. When there
/// are too few, returns the array or collection that was reached. Null for an unknown id. A step that leads nowhere
/// throws a `CBaseException`.
CParameterBase* ResolveParameterPath(const IVirtualMemory& memory, std::int32_t parameterId,
                                     std::span<const IndexStep> steps, IndexSource source = IndexSource::Edited);

/// The same, but null when a step leads nowhere: a device may leave one of its dynamic variables unassigned.
CParameterBase* FindParameterByPath(const IVirtualMemory& memory, std::int32_t parameterId,
                                    std::span<const IndexStep> steps, IndexSource source = IndexSource::Edited);

/// The parameter that the steps lead to when each reference selects the first element: all elements of an array have
/// the same layout. Null when the steps lead nowhere.
const CParameterBase* FindSampleParameter(const IVirtualMemory& memory, std::int32_t parameterId,
                                          std::span<const IndexStep> steps);
