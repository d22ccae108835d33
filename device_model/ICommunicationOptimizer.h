#pragma once

#include <cstdint>
#include <vector>

/// Keeps track of the parameters that reads on their way will bring, so that no command is sent twice. Any thread may
/// call it, and it never throws.
class ICommunicationOptimizer
{
public:
    virtual ~ICommunicationOptimizer() = default;

    virtual void MarkAsRead(std::int32_t parameterId) = 0;
    virtual void UnmarkAsRead(std::int32_t parameterId) = 0;
    /// Returns whether the read command of the parameter brings anything that isn't on its way yet. From then on,
    /// everything that the command brings counts as on its way.
    virtual bool IsReadRequired(std::int32_t parameterId) = 0;
    /// Returns all parameters that come with the read command of this one.
    virtual std::vector<std::int32_t> GetCommandParameters(std::int32_t parameterId) const = 0;
    /// Call it when a read won't take place. The parameters that it would have brought no longer count as on their way.
    virtual void UnmarkCommandParameters(std::int32_t parameterId) = 0;
    virtual void Reset() = 0;
};
