#pragma once

#include "device_model/services/IExportService.h"

#include <vector>

class ICommonServices;
class IParameters;

/// Only the frame's thread may use it.
class CHARTExportService final : public IExportService
{
public:
    CHARTExportService(ICommonServices& services, IParameters& parameters)
        : m_services(services), m_parameters(parameters)
    {
    }

    bool AddExportedParameter(std::int32_t parameterId) override;
    void WriteExportedVariables(Xml::Document document) override;
    void ReadExportedParameters(const Xml::Document& document) override;

private:
    void ReadExportedVariable(const Xml::Node& variable);

    ICommonServices& m_services;
    IParameters& m_parameters;
    std::vector<std::int32_t> m_parameterIds;
};
