#pragma once

#include "ui/common/controls/ControlBase.h"

#include <memory>

class CFdtControlFactory
{
public:
    /// Makes the control that the element describes. Returns nothing for elements that describe none.
    static std::unique_ptr<CFdtControlBase> CreateControl(const Xml::Node& element, IApplicationView& view,
                                                          IUIController* controller);
};
