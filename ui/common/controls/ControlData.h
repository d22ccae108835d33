#pragma once

#include "platform/xml/Node.h"
#include "ui/common/controls/Choice.h"

#include <optional>
#include <string>
#include <vector>

/// An attribute as it was written. One that is absent leaves the control as it is, or means something else than an
/// empty one.
using ControlAttribute = std::optional<std::u16string>;

/// One bit of a bit-enumerated value.
struct BitEnumerator
{
    std::u16string label;
    std::u16string toolTip;
    std::uint32_t mask = 0;
    /// What a set bit says of the device, such as "failure" or "maintenance_required".
    std::u16string bitClass;
};

/// How a validator is to check what the user types.
struct ValidatorDescription
{
    std::u16string type;
    std::u16string minimum;
    std::u16string maximum;
    std::u16string step;
    // Those of the element around it.
    std::u16string editFormat;
    std::u16string valueType;
};

/// What the core says of a parameter that a control shows: one `ControlData` element.
struct ControlData
{
    explicit ControlData(const Xml::Node& element);

    /// What the user reads for the value; empty when no choice stands for it.
    std::u16string FindCaptionOfValue() const;

    ControlAttribute value;
    ControlAttribute label;
    ControlAttribute unit;
    ControlAttribute toolTip;
    ControlAttribute available;
    ControlAttribute modified;
    ControlAttribute refreshing;
    ControlAttribute semanticError;
    ControlAttribute inconsistentFlag;
    ControlAttribute enabled;
    ControlAttribute visible;
    ControlAttribute stringLength;
    ControlAttribute helpContextId;
    ControlAttribute minimum;
    ControlAttribute maximum;
    ControlAttribute editFormat;
    ControlAttribute valueType;
    ControlAttribute caption;
    ControlAttribute buttonText;
    ControlAttribute status;
    ControlAttribute icon;
    ControlAttribute imagePath;
    ControlAttribute width;
    ControlAttribute height;
    ControlAttribute bitMask;
    ControlAttribute horizontal;
    ControlAttribute horizontalBar;
    ControlAttribute itemsEachLine;

    /// Absent when there is no list of choices; an empty list removes them.
    std::optional<CChoiceCollection> choices;
    std::vector<BitEnumerator> bits;
    std::optional<ValidatorDescription> validator;
};

// The parts that the description of a control has in common with its data.
CChoiceCollection ReadChoices(const Xml::Node& element);
std::vector<BitEnumerator> ReadBitEnumerators(const Xml::Node& element);
std::optional<ValidatorDescription> ReadValidator(const Xml::Node& element);
