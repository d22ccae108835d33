#pragma once

#include "ui/common/shell/UICtrl.h"

/// What differs between control libraries. Each library defines `GetControlLibrary` in its own `Module.cpp`. They share
/// the entry points.
struct ControlLibrary
{
    ControlIdentity identity;
    /// What the class is registered as.
    std::u16string_view className;
    std::unique_ptr<IUIEditModel> (*makeEditModel)();
};
const ControlLibrary& GetControlLibrary();

template <typename EditModel>
std::unique_ptr<IUIEditModel> MakeEditModel()
{
    return std::make_unique<EditModel>();
}
