#pragma once

#include "device_model/services/IObserveService.h"

#include <vector>

class IControlNotifier;
class IParameters;

/// Only the frame's thread may use it.
class CObserveService final : public IObserveService
{
public:
    CObserveService(IParameters& parameters, IControlNotifier& controls)
        : m_parameters(parameters), m_controls(controls)
    {
    }

    void AddObservedParameter(std::int32_t parameterId) override;
    void RemoveObservedParameter(std::int32_t parameterId) override;
    std::u16string GetObserveUIParams() const override;

private:
    IParameters& m_parameters;
    IControlNotifier& m_controls;
    std::vector<std::int32_t> m_parameterIds;
};
