#pragma once

#include "device_model/InitializerBases.h"

/// Creates the positioner's methods.
class CMethodInitializer final : public CMethodInitializerBase
{
public:
    explicit CMethodInitializer(CHARTMethodEnvironment& environment) : CMethodInitializerBase(environment) {}

    /// Ends at the first failure, which is logged: the device model starts with what there is.
    void Initialize() override;
};
