#include "ui/common/controls/ControlFactory.h"

#include <algorithm>
#include <initializer_list>

std::unique_ptr<CFdtControlBase> CFdtControlFactory::CreateControl(const Xml::Node& element, IApplicationView& view,
                                                                   IUIController* controller)
{
    if (!element.IsElement())
        return nullptr;
    for (const std::span<const ControlKind> kinds : {GetTextControls(), GetValueControls(), GetChoiceControls()}) {
        const auto kind = std::ranges::find(kinds, element.Name(), &ControlKind::name);
        if (kind == kinds.end())
            continue;
        ControlDescription description(element);
        if (kind->hasValue == HasValue::No)
            description.showInstanceDatasetIcon = false;
        return kind->make(description, view, controller);
    }
    return nullptr;
}
