#include "positioner/ParameterInitializer.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/ParameterBase.h"
#include "positioner/ParameterIds.h"
#include "positioner/ParameterUpdaters.h"
#include "positioner/parameters/ParameterTables.h"
#include "runtime/BaseException.h"

#include <algorithm>

namespace {

// The controls aren't notified of these. They are the indexes of the two logs, and texts that device methods write.
constexpr std::int32_t silentParameters[] = {
    ParameterIds::lvPstLogDataIdx,
    ParameterIds::lvLogDataIdx,
    ParameterIds::vPstResultCodeMsg,
    ParameterIds::PARAMETER_vDevDiagParm45_DayHourFormat,
};

} // namespace

void CParameterInitializer::Initialize()
try {
    InitializeParameters();
    InitializeCollections();
    InitializeArrays();
    InitializeImages();
    AttachUpdaters(m_memory);
    EnableChangeNotification();
} catch (...) {
    LogCurrentException(u"");
}

void CParameterInitializer::InitializeParameters()
{
    for (const auto* table : deviceParameters) {
        for (const auto& definition : *table)
            m_factory.CreateParameter(definition);
    }
}

void CParameterInitializer::InitializeCollections()
{
    for (const auto& definition : collections)
        m_factory.CreateCollectionParameter(definition);
}

void CParameterInitializer::InitializeArrays()
{
    for (const auto& definition : arrays)
        m_factory.CreateHARTIndexArray(definition);
}

void CParameterInitializer::InitializeImages()
{
    for (const auto& definition : images)
        m_factory.CreateImageParameter(definition);
}

void CParameterInitializer::EnableChangeNotification()
{
    for (const auto id : m_memory.GetRegisteredParameterIds()) {
        auto* parameter = m_memory.FindParameter(id);
        if (parameter->GetKind() == ParameterKind::Primitive && !std::ranges::count(silentParameters, id))
            parameter->SetChangeNotification(true);
    }
}
