#include "device_model/ImageParameter.h"

CImageParameter::CImageParameter(IVirtualMemory& memory, const ImageDefinition& definition)
    : CParameterBase(ParameterKind::Image, memory, definition.id, definition.name), m_path(definition.path)
{
}

void CImageParameter::SetImagePath(const char16_t* path)
{
    if (m_path.exchange(path) != path)
        NotifyDescriptionChanged();
}
