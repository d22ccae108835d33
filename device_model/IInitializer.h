#pragma once

/// Fills the device model with what one device has: its parameters, commands, methods, menus or settings.
class IInitializer
{
public:
    virtual ~IInitializer() = default;
    virtual void Initialize() = 0;
};
