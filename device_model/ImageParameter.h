#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/ParameterDefinition.h"

#include <atomic>

/// Names a picture on a page.
class CImageParameter final : public CParameterBase
{
public:
    CImageParameter(IVirtualMemory& memory, const ImageDefinition& definition);

    /// Returns a text key. Its text is the name of the picture file.
    std::u16string_view GetImagePath() const { return m_path.load(); }
    /// The key must outlive the parameter.
    void SetImagePath(const char16_t* path);

private:
    std::atomic<const char16_t*> m_path;
};
