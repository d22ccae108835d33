#pragma once

#include "device_model/ui/UILayoutDescription.h"

class CPrimitiveParameter;

/// Writes pages with which device methods ask for a value.
class CDeviceModelUILayoutDescription final : public CUILayoutDescription
{
public:
    using CUILayoutDescription::CUILayoutDescription;

    /// The control in which the parameter is edited; nothing for a type that has none. Without a label, the parameter's
    /// own is shown.
    void AddParameterControl(std::uint32_t controlId, const CPrimitiveParameter& parameter, std::u16string_view label);
};
