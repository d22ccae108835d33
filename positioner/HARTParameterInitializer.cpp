#include "positioner/HARTParameterInitializer.h"

#include "device_model/ParameterFactory.h"
#include "positioner/ParameterInitializer.h"
#include "positioner/parameters/ParameterTables.h"

void CHARTParameterInitializer::Initialize()
{
    CParameterFactory factory(m_memory, m_services);
    for (const auto& definition : standardHartParameters)
        factory.CreateParameter(definition);

    CParameterInitializer(m_memory, m_services).Initialize();
}
