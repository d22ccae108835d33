#pragma once

#include <cstdint>
#include <vector>

/// Remembers which parameters a run has read, so that no command is sent twice. Any thread may ask; nothing throws.
class ICommunicationOptimizer
{
public:
    virtual ~ICommunicationOptimizer() = default;

    virtual void MarkAsRead(std::int32_t parameterId) = 0;
    virtual void UnmarkAsRead(std::int32_t parameterId) = 0;
    /// Whether the read command of the parameter brings anything new. All that it brings counts as read from then on.
    virtual bool IsReadRequired(std::int32_t parameterId) = 0;
    /// All that the read command of the parameter brings.
    virtual std::vector<std::int32_t> GetCommandParameters(std::int32_t parameterId) const = 0;
    /// Forgets all that the read command of the parameter brings.
    virtual void UnmarkCommandParameters(std::int32_t parameterId) = 0;
    virtual void Reset() = 0;
};
