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

    /// Stops at the first failure, and logs it. The device model then starts with what it has.
    void Initialize() override;
};
