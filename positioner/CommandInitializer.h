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

    /// Ends at the first failure, which is logged: the device model starts with what there is.
    void Initialize() override;
};
