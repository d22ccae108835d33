/*
 * Selects a function block and fetches fail-safe data as text.
 */
#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Describes the function blocks below a channel.
class IFdtFunctionBlockData : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D1475-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT SelectFBInstance(const Text& systemTag, VariantBool* selected) = 0;
    // Check the returned HRESULT before using the text.
    virtual HRESULT GetFailSafeData(const Text& systemTag, Text* failSafeData) = 0;
};
