#pragma once

#include "platform/xml/Document.h"

#include <cstdint>

/// Exchanges parameters with the frame. They are variables in the instance's parameter document.
class IExportService
{
public:
    virtual ~IExportService() = default;

    /// Adds a parameter to those that are written, in this order. Returns false when it was already there.
    virtual bool AddExportedParameter(std::int32_t parameterId) = 0;
    /// Replaces the variables of the document by the values of the offline data set. Failures are only logged.
    virtual void WriteExportedVariables(Xml::Document document) = 0;
    /// Stores the writable values of the document in the offline data set. If one is refused, none is stored, and a
    /// `CBaseException` says why.
    virtual void ReadExportedParameters(const Xml::Document& document) = 0;
};
