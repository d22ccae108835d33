#pragma once

#include "device_model/InitializerBases.h"

/// Fills a data set with the parameters of every HART device, and then with the positioner's own. All data sets need
/// both, so that they have the same layout.
class CHARTParameterInitializer final : public CParameterInitializerBase
{
public:
    CHARTParameterInitializer(IVirtualMemory& memory, ICommonServices* services)
        : CParameterInitializerBase(memory, services)
    {
    }

    void Initialize() override;
};
