#pragma once

#include "device_model/ui/ParameterState.h"
#include "interfaces/ParameterTypeClass.h"
#include "platform/xml/Node.h"

#include <atomic>
#include <cstdint>
#include <string>

class CParameterBase;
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
class CParameterDescriptionBuilder
{
public:
    /// The element as a document of its own; empty when the data set lacks the parameter, or when it fails.
    std::u16string GetParameterDescription(const IVirtualMemory& dataSet, std::int32_t parameterId) const;
    /// The same as the last child of an element.
    void AddParameterDescription(Xml::Node parent, const IVirtualMemory& dataSet, std::int32_t parameterId,
                                 Editing editing) const;

    static ParameterTypeClass GetParameterTypeClass(const IVirtualMemory& dataSet, std::int32_t parameterId);
    /// Describes only the parameter itself, not whether its value is available.
    static void BuildControlData(Xml::Node element, const CParameterBase& parameter, WithValidator validator);

    void SetMaxValueAge(std::chrono::seconds age) { m_maxValueAge = age; }

private:
    void Describe(Xml::Node element, const CParameterBase& parameter, Editing editing) const;

    std::atomic<std::chrono::seconds> m_maxValueAge = DefaultMaxValueAge;
};
