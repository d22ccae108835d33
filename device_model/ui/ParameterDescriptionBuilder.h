#pragma once

#include "device_model/ui/ParameterState.h"
#include "interfaces/ParameterTypeClass.h"
#include "platform/xml/Node.h"

#include <atomic>
#include <cstdint>
#include <string>

class CParameterBase;
class CPrimitiveParameter;
class IVirtualMemory;

enum class Editing : bool
{
    Forbidden,
    Allowed,
};

enum class WithValidator : bool
{
    No,
    Yes,
};

/// Describes parameters as `ControlData` elements, which the controls apply to themselves. Any thread may ask.
///
/// A derived builder describes the types that need a parameter class of their own.
class CParameterDescriptionBuilder
{
public:
    virtual ~CParameterDescriptionBuilder() = default;

    /// The element as a document of its own; empty when the data set lacks the parameter, or when it fails.
    std::u16string GetParameterDescription(const IVirtualMemory& dataSet, std::int32_t parameterId) const;
    /// The same as the last child of an element.
    void AddParameterDescription(Xml::Node parent, const IVirtualMemory& dataSet, std::int32_t parameterId,
                                 Editing editing) const;

    ParameterTypeClass GetParameterTypeClass(const IVirtualMemory& dataSet, std::int32_t parameterId) const;
    /// Describes only the parameter itself, not whether its value is available.
    void BuildControlData(Xml::Node element, const CParameterBase& parameter, WithValidator validator) const;

    void SetMaxValueAge(std::chrono::seconds age) { m_maxValueAge = age; }

protected:
    virtual void AddCustomAttributes(const CPrimitiveParameter&, Xml::Node /*element*/) const {}
    virtual ParameterTypeClass GetCustomTypeClass(const CPrimitiveParameter&) const
    {
        return ParameterTypeClass::Custom;
    }

private:
    void Describe(Xml::Node element, const CParameterBase& parameter, Editing editing) const;

    std::atomic<std::chrono::seconds> m_maxValueAge = DefaultMaxValueAge;
};
