#pragma once

#include <cstdint>
#include <string>

/// The parameters that the user observes in a view of their own.
class IObserveService
{
public:
    virtual ~IObserveService() = default;

    virtual void AddObservedParameter(std::int32_t parameterId) = 0;
    virtual void RemoveObservedParameter(std::int32_t parameterId) = 0;
    /// An `ObserveUIParams` document; empty when it can't be built.
    virtual std::u16string GetObserveUIParams() const = 0;
};
