#pragma once

#include "device_model/ParameterDefinition.h"

#include <memory>

class CImageParameter;
class CParameterGroup;
class CPrimitiveParameter;
class ICommonServices;
class IVirtualMemory;

/// Creates parameters in a data set from their definitions. These must outlive it, as rows of constant tables do.
class CParameterFactory
{
public:
    /// With services, the names are entered in their lookup.
    explicit CParameterFactory(IVirtualMemory& memory, ICommonServices* services = nullptr);

    /// The parameter starts with its default value.
    CPrimitiveParameter& CreateParameter(const ParameterDefinition& definition);
    CParameterGroup& CreateCollectionParameter(const GroupDefinition& definition);
    CParameterGroup& CreateHARTIndexArray(const GroupDefinition& definition);
    CImageParameter& CreateImageParameter(const ImageDefinition& definition);

    CPrimitiveParameter& CreateParameter(const ParameterDefinition&&) = delete;
    CParameterGroup& CreateCollectionParameter(const GroupDefinition&&) = delete;
    CParameterGroup& CreateHARTIndexArray(const GroupDefinition&&) = delete;
    CImageParameter& CreateImageParameter(const ImageDefinition&&) = delete;

private:
    template <typename Parameter>
    Parameter& Register(std::unique_ptr<Parameter> parameter);

    IVirtualMemory& m_memory;
    ICommonServices* m_services;
};
