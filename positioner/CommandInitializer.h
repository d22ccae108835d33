#pragma once

#include "device_model/InitializerBases.h"

/// Tells the device model the positioner's commands, and which of them transfer a parameter.
class CCommandInitializer final : public CCommandInitializerBase
{
public:
    CCommandInitializer(CCommandAssembler& assembler, CCommandSelector& selector)
        : CCommandInitializerBase(assembler, selector)
    {
    }

    /// If something fails, this logs it and stops. The device model then starts with what it has.
    void Initialize() override;
};
