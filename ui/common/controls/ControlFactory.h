#pragma once

#include "ui/common/controls/ControlBase.h"

#include <memory>
#include <span>

/// Buttons, pictures and plain texts have none, so they can't show the one of the stored data set either.
enum class HasValue
{
    No,
    Yes,
};

/// A kind of control, by the name that its element has in a layout description.
struct ControlKind
{
    std::u16string_view name;
    std::unique_ptr<CFdtControlBase> (*make)(const ControlDescription&, IApplicationView&, IUIController*);
    HasValue hasValue = HasValue::Yes;
};

template <typename Control>
constexpr ControlKind KindOf(std::u16string_view name, HasValue hasValue = HasValue::Yes)
{
    return {name,
            [](const ControlDescription& description, IApplicationView& view,
               IUIController* controller) -> std::unique_ptr<CFdtControlBase> {
                return std::make_unique<Control>(description, view, controller);
            },
            hasValue};
}

// All kinds of controls, in a table for each group.
std::span<const ControlKind> GetTextControls();
std::span<const ControlKind> GetValueControls();
std::span<const ControlKind> GetChoiceControls();

class CFdtControlFactory
{
public:
    /// Makes the control that the element describes. Returns nothing for elements that describe none.
    static std::unique_ptr<CFdtControlBase> CreateControl(const Xml::Node& element, IApplicationView& view,
                                                          IUIController* controller);
};
