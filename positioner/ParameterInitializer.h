#pragma once

#include "device_model/InitializerBases.h"
#include "device_model/ParameterFactory.h"

/// Creates the positioner's own parameters, and the collections, arrays and images that belong to them.
class CParameterInitializer final : public CParameterInitializerBase
{
public:
    CParameterInitializer(IVirtualMemory& memory, ICommonServices* services)
        : CParameterInitializerBase(memory, services), m_factory(memory, services)
    {
    }

    /// If something fails, this logs it and stops. The device model then starts with what it has.
    void Initialize() override;

private:
    void InitializeParameters();
    void InitializeCollections();
    void InitializeArrays();
    void InitializeImages();
    void EnableChangeNotification();

    CParameterFactory m_factory;
};
