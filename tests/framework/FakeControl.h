#pragma once

#include "interfaces/UpdateUI.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "platform/com/ComObject.h"
#include "platform/text/Utf8.h"

#include <functional>
#include <string>
#include <vector>

/// A user interface that notes its notifications: "1 <DTMInfo state='Online' />".
class FakeControl : public ComObject<IDtmActiveXControl, IUpdateUI>
{
public:
    std::vector<std::string> updates;
    std::function<void()> reaction;

    HRESULT Update(UpdateCode code, const Text& text) override
    {
        updates.push_back(std::to_string(static_cast<int>(code)) + " " + ToUtf8(text));
        if (reaction)
            reaction();
        return S_OK;
    }

    HRESULT Init(const Text&, const Text&, IDtm*, VariantBool*) override { return E_NOTIMPL; }
    HRESULT PrepareToRelease(VariantBool*) override { return E_NOTIMPL; }
};
