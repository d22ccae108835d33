#pragma once

#include "device_model/InitializerBases.h"

/// Tells the device model the menus of the positioner's user interfaces, and the names of the methods that their
/// buttons run.
class CMenuInitializer final : public CMenuInitializerBase
{
public:
    CMenuInitializer(IMenuBuilder& menus, INameLookup& names) : CMenuInitializerBase(menus, names) {}

    /// If something fails, this logs it and stops. The device model then starts with what it has.
    void Initialize() override;
};
