#pragma once

#include "ui/common/controls/ControlData.h"

#include <map>
#include <vector>

class CoreAccess;

/// What the core says of a parameter outside a page: its texts and value, and what its type adds.
struct ParameterDescription
{
    /// Throws what the conversions throw when a number can't be read.
    explicit ParameterDescription(const Xml::Node& controlData);

    ControlData shown;
    std::u16string name;
    /// The number that user interfaces and device model share; 0 for an unknown type.
    std::int32_t valueType = 0;
    std::uint32_t selectedIndex = 0;
    /// -1 when it is no text.
    std::int32_t stringLength = -1;
    /// The numbers of a date, a time or a duration as they are written, a date from its year on.
    std::vector<std::int64_t> timeParts;

    struct ArrayElement
    {
        std::u16string index;
        std::u16string value;
        std::u16string description;
    };
    std::u16string elementType;
    std::vector<ArrayElement> arrayElements;
};

/// Describes parameters, and asks the core anew each time. What it returns lives as long as it does.
class CParameterDescriptionFactory
{
public:
    explicit CParameterDescriptionFactory(const CoreAccess& core) : m_core(core) {}

    /// Null when the core can't describe the parameter.
    const ParameterDescription* GetParameterDescription(std::int32_t parameterId);

private:
    const CoreAccess& m_core;
    std::map<std::int32_t, ParameterDescription> m_descriptions;
};
