#pragma once

#include "ui/common/controls/ControlData.h"

#include <QPoint>
#include <QSize>

/// A control as the layout description defines it. Absent items have their defaults.
struct ControlDescription
{
    /// Throws the exception of the conversion when a number can't be read.
    explicit ControlDescription(const Xml::Node& control);
    /// For controls that pages make themselves.
    static ControlDescription WithId(std::int32_t controlId);

    /// Returns the size that the description asks for. A side that is missing or too small gets its usual length.
    QSize ChooseSize(QSize usual, int smallest = 1) const;

    /// Taken from a counter when the description has no id.
    std::int32_t controlId = 0;
    std::u16string type;
    std::u16string label;
    std::u16string unit;
    std::u16string tag;
    bool isEnabled = true;
    bool isPassword = false;
    bool isAutoSize = false;
    bool isHorizontal = false;
    bool showInstanceDatasetIcon = false;
    /// Whether status icons have a tooltip. This applies to the whole layout.
    bool enableIconTooltip = false;

    std::int32_t actionId = -1;
    std::uint32_t helpContextId = 0;
    /// -1: any length.
    std::int32_t stringLength = -1;
    std::int32_t groupType = 0;
    std::uint32_t itemsEachLine = 0xFFFFFFFF;
    /// -1 where the control keeps its own size.
    QSize overwriteSize{-1, -1};
    std::int32_t labelLines = 1;

    QPoint location;
    bool isNewRow = true;
    std::int32_t column = 0;

    std::u16string imagePath;
    std::uint32_t resourceId = 0;
    QSize imageSize{0, 0};

    CChoiceCollection choices;
    std::vector<BitEnumerator> bits;
    std::optional<ValidatorDescription> validator;
    /// A few kinds of controls read further items from it.
    Xml::Node element;
};
