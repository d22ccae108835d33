#include "device_model/ImageParameter.h"

CImageParameter::CImageParameter(IVirtualMemory& memory, const ImageDefinition& definition)
    : CParameterBase(ParameterKind::Image, memory, definition.id, definition.name), m_path(definition.path)
{
}

void CImageParameter::SetImagePath(const char16_t* path)
{
    m_path = path;
    NotifyDescriptionChanged();
}
