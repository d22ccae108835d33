#pragma once

#include "ui/common/shell/FdtActiveX.h"

/// What a library adds to become a control: each has a `Module.cpp` of its own with this function, and shares the entry
/// points.
struct ControlLibrary
{
    ControlIdentity identity;
    std::unique_ptr<IUIEditModel> (*makeEditModel)();
};
const ControlLibrary& GetControlLibrary();

template <typename EditModel>
std::unique_ptr<IUIEditModel> MakeEditModel()
{
    return std::make_unique<EditModel>();
}
