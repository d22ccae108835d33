#pragma once

#include "ui/common/controls/ControlData.h"

#include <QPoint>
#include <QSize>

/// A control as the layout description asks for it. What is absent has its default here.
struct ControlDescription
{
    /// Throws what the conversions throw when a number can't be read.
    explicit ControlDescription(const Xml::Node& control);
    /// For controls that pages make themselves.
    static ControlDescription WithId(std::int32_t controlId);

    /// The size that the description asks for, each side for itself; the usual one where it is below the smallest.
    QSize ChooseSize(QSize usual, int smallest = 1) const;

    /// Drawn from a counter when the description names none.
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
    /// Set for the whole layout: the status icons explain themselves.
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
    /// For the few kinds of controls that read more.
    Xml::Node element;
};
