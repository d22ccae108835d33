#pragma once

#include "device_model/ui/UILayoutDescription.h"

class CPrimitiveParameter;

/// Writes the pages on which device methods ask for a value.
class CDeviceModelUILayoutDescription final : public CUILayoutDescription
{
public:
    using CUILayoutDescription::CUILayoutDescription;

    /// Adds the control that edits the parameter. Bit strings and octet strings have none. If the label is empty, the
    /// control shows the parameter's own.
    void AddParameterControl(std::uint32_t controlId, const CPrimitiveParameter& parameter, std::u16string_view label);
};
