#pragma once

#include "interfaces/ParameterAccess.h"
#include "ui/common/controls/ControlData.h"

#include <map>
#include <optional>
#include <vector>

class CoreAccess;

/// The core's description of a parameter: its texts, its value, and details that depend on its type.
struct ParameterDescription
{
    ParameterDescription() = default;
    /// Throws the exception of the conversion when the selected index isn't a number.
    explicit ParameterDescription(const Xml::Node& controlData);

    ControlData shown;
    std::u16string name;
    /// The type's number in the device model, or 0 for an unknown type.
    std::int32_t valueType = 0;
    std::uint32_t selectedIndex = 0;
    /// -1 when the value isn't a text, or its length isn't a number.
    std::int32_t stringLength = -1;
    /// The numbers of a date, time or duration in the order in which they are written. Dates begin with the year.
    /// There are none as long as no value has had all its numbers.
    std::vector<std::int64_t> timeParts;

    struct ArrayElement
    {
        std::u16string index;
        std::u16string value;
        std::u16string description;
    };
    std::u16string elementType;
    std::u16string elementValueType;
    std::vector<ArrayElement> arrayElements;
};

/// Gets descriptions of parameters from the core, anew each time. It owns what it returns.
class CParameterDescriptionFactory
{
public:
    explicit CParameterDescriptionFactory(const CoreAccess& core) : m_core(core) {}

    /// Returns null when the core can't describe the parameter. It is asked only once then.
    const ParameterDescription* GetParameterDescription(DataSetCode dataSet, std::int32_t parameterId);

private:
    const CoreAccess& m_core;
    std::map<std::int32_t, std::optional<ParameterDescription>> m_descriptions;
};
