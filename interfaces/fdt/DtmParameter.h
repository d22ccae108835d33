#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Reads and writes the parameters of an instance as a document.
class IDtmParameter : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D147D-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetParameters(const Text& parameterPath, Text* parameters) = 0;
    virtual HRESULT SetParameters(const Text& parameterPath, const Text& parameters, VariantBool* result) = 0;
};
