#pragma once

#include "device_model/ParameterDefinition.h"

#include <memory>

class CImageParameter;
class CParameterGroup;
class CPrimitiveParameter;
class ICommonServices;
class IVirtualMemory;

/// Creates the parameters of a data set from their definitions, which must outlive it. Rows of constant tables do.
class CParameterFactory
{
public:
    /// If there are services, the names of the parameters are entered in their lookup.
    explicit CParameterFactory(IVirtualMemory& memory, ICommonServices* services = nullptr);

    /// Creates a parameter with its default value.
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
