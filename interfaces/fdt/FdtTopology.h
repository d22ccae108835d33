#pragma once

#include "platform/com/ComPtr.h"
#include "platform/text/Text.h"

/// Knows all instances of the frame, and which of them is below which channel.
class IFdtTopology : public IUnknown
{
public:
    static constexpr Guid Iid = u"036D147A-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChildNodes(const Text& systemTag, const Text& channelPath, Text* children) = 0;
    virtual HRESULT CreateChild(const Text& description, const Text& channelPath, Text* systemTag) = 0;
    virtual HRESULT DeleteChild(const Text& systemTag, const Text& channelPath, VariantBool* deleted) = 0;
    /// Give the instance back with `ReleaseDtmForSystemTag`.
    virtual HRESULT GetDtmForSystemTag(const Text& systemTag, ComPtr<IUnknown>* dtm) = 0;
    virtual HRESULT ReleaseDtmForSystemTag(const Text& systemTag, VariantBool* released) = 0;
};
