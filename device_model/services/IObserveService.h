#pragma once

#include <cstdint>
#include <string>

/// Keeps the list of parameters that the user observes in a separate view.
class IObserveService
{
public:
    virtual ~IObserveService() = default;

    virtual void AddObservedParameter(std::int32_t parameterId) = 0;
    virtual void RemoveObservedParameter(std::int32_t parameterId) = 0;
    /// Returns an `ObserveUIParams` document, or an empty text when it can't be built.
    virtual std::u16string GetObserveUIParams() const = 0;
};
