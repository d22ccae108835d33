#pragma once

#include "device_model/InitializerBases.h"

/// Tells the device model the menus of the positioner's user interfaces, and the names by which their buttons know the
/// device methods.
class CMenuInitializer final : public CMenuInitializerBase
{
public:
    CMenuInitializer(IMenuBuilder& menus, INameLookup& names) : CMenuInitializerBase(menus, names) {}

    /// Stops at the first failure, and logs it. The device model then starts with what it has.
    void Initialize() override;
};
