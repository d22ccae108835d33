#pragma once

/// Fills the device model with the features of a device: its parameters, commands, methods, menus or settings.
class IInitializer
{
public:
    virtual ~IInitializer() = default;
    virtual void Initialize() = 0;
};
