#pragma once

#include "device_model/InitializerBases.h"

/// Tells the device model the menus of the positioner's user interfaces, and the names by which their buttons know the
/// device methods.
class CMenuInitializer final : public CMenuInitializerBase
{
public:
    CMenuInitializer(IMenuBuilder& menus, INameLookup& names) : CMenuInitializerBase(menus, names) {}

    /// Ends at the first failure, which is logged: the device model starts with what there is.
    void Initialize() override;
};
