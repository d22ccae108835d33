#pragma once

#include "platform/xml/Document.h"

#include <cstdint>

/// Exchanges parameters with the frame as variables of the instance's parameter document.
class IExportService
{
public:
    virtual ~IExportService() = default;

    /// Variables are written in the order in which they were added. Returns false when the parameter was added before.
    virtual bool AddExportedParameter(std::int32_t parameterId) = 0;
    /// Replaces the variables of the document by the values of the offline data set. What fails is logged.
    virtual void WriteExportedVariables(Xml::Document document) = 0;
    /// Stores the writable values of the document in the offline data set. When one is refused, none is stored, and a
    /// `CBaseException` says why.
    virtual void ReadExportedParameters(const Xml::Document& document) = 0;
};
