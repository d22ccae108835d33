#pragma once

#include "platform/xml/Node.h"
#include "ui/common/controls/Choice.h"

#include <optional>
#include <string>
#include <vector>

/// An attribute as it was written. An absent attribute differs from an empty one: it usually leaves the control as it
/// is.
using ControlAttribute = std::optional<std::u16string>;

/// One bit of a bit-enumerated value.
struct BitEnumerator
{
    std::u16string label;
    std::u16string toolTip;
    std::uint32_t mask = 0;
    /// What a set bit means for the device, such as "failure" or "maintenance_required".
    std::u16string bitClass;
};

/// Tells a validator how to check what the user types.
struct ValidatorDescription
{
    std::u16string type;
    std::u16string minimum;
    std::u16string maximum;
    std::u16string step;
    // These come from the enclosing element.
    std::u16string editFormat;
    std::u16string valueType;
};

/// What a control shall show. Usually the core sends it, in a `ControlData` element.
struct ControlData
{
    ControlData() = default;
    explicit ControlData(const Xml::Node& element);

    /// Returns the caption of the last choice that matches the value, or an empty text.
    std::u16string FindCaptionOfValue() const;

    /// Names the controls that it is for.
    std::u16string tag;
    /// Empty for pictures, buttons and unknown ids.
    std::u16string parameterId;
    /// Whether the parameter can be read or written, such as "ParameterHandlingWrite".
    std::u16string handling;
    ControlAttribute value;
    ControlAttribute deviceValue;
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

using ViewData = std::vector<ControlData>;

/// Returns the data of all `ControlData` elements. A text that isn't XML has none.
ViewData ReadViewData(std::u16string_view document);

// These elements occur both in the description of a control and in its data.
CChoiceCollection ReadChoices(const Xml::Node& element);
std::vector<BitEnumerator> ReadBitEnumerators(const Xml::Node& element);
std::optional<ValidatorDescription> ReadValidator(const Xml::Node& element);
