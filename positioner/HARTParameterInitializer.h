#pragma once

#include "device_model/InitializerBases.h"

/// Fills a data set: first with what every HART device has, then with the positioner's own parameters. Every data set
/// needs both, so that all have the same layout.
class CHARTParameterInitializer final : public CParameterInitializerBase
{
public:
    CHARTParameterInitializer(IVirtualMemory& memory, ICommonServices* services)
        : CParameterInitializerBase(memory, services)
    {
    }

    void Initialize() override;
};
