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

/// Describes parameters in `ControlData` elements, from which the controls take their values and attributes. Any thread
/// may use it.
///
/// A derived builder can describe types that the device model doesn't know.
class CParameterDescriptionBuilder
{
public:
    virtual ~CParameterDescriptionBuilder() = default;

    /// Returns the description as a document. It is an empty element when the parameter is unknown or can't be
    /// described.
    std::u16string GetParameterDescription(const IVirtualMemory& dataSet, std::int32_t parameterId) const;
    /// Adds the description as the last child of the parent.
    void AddParameterDescription(Xml::Node parent, const IVirtualMemory& dataSet, std::int32_t parameterId,
                                 Editing editing) const;

    ParameterTypeClass GetParameterTypeClass(const IVirtualMemory& dataSet, std::int32_t parameterId) const;
    /// Describes the parameter itself, but not whether its value is available.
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
