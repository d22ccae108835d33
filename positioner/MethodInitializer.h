#pragma once

#include "device_model/InitializerBases.h"

/// Creates the positioner's methods.
class CMethodInitializer final : public CMethodInitializerBase
{
public:
    explicit CMethodInitializer(CHARTMethodEnvironment& environment) : CMethodInitializerBase(environment) {}

    /// If something fails, this logs it and stops. The device model then starts with what it has.
    void Initialize() override;
};
