#pragma once

#include "device_model/IndexStep.h"
#include "runtime/SourceLocation.h"

#include <cstdint>
#include <span>

class CParameterBase;
class IVirtualMemory;

/// A step can refer to a parameter. This says which value of that parameter counts.
enum class IndexSource : std::uint8_t
{
    /// Uses the value that the user sees and edits.
    Edited,
    /// Uses the value that requests carry.
    Stored,
    /// Uses the value that was read from the device. If it is unknown, the step can't be followed.
    Device,
};

/// Returns the number of the element or member that the step currently leads to.
std::int32_t EvaluateIndexStep(const IVirtualMemory& memory, IndexStep step, IndexSource source);

/// Returns what the step selects in the parameter, or the parameter itself for `NoStep`. Throws a `CBaseException` when
/// the step can't be followed.
CParameterBase& FollowIndexStep(CParameterBase& parameter, IndexStep step, IndexSource source);

[[noreturn]] void ThrowNoSuchMember(const SourceLocation& location = SourceLocation());

/// Follows the steps from an array or collection until it reaches a parameter with a value. If there are too few steps,
/// it returns the array or collection where they end. Returns null when the id is unknown, and throws a
/// `CBaseException` when a step can't be followed.
CParameterBase* ResolveParameterPath(const IVirtualMemory& memory, std::int32_t parameterId,
                                     std::span<const IndexStep> steps, IndexSource source = IndexSource::Edited);

/// Does the same, but returns null when a step can't be followed. A device may leave one of its dynamic variables
/// unassigned.
CParameterBase* FindParameterByPath(const IVirtualMemory& memory, std::int32_t parameterId,
                                    std::span<const IndexStep> steps, IndexSource source = IndexSource::Edited);

/// Returns a parameter that has the layout of the one that the steps lead to. All elements of an array have the same
/// layout, so it takes the first one where a step depends on a value. Returns null when the steps lead nowhere.
const CParameterBase* FindSampleParameter(const IVirtualMemory& memory, std::int32_t parameterId,
                                          std::span<const IndexStep> steps);
