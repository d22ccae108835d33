#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Shows messages through the frame.
class IUserInteraction : public IUnknown
{
public:
    static constexpr Guid Iid = u"784AD341-6D8D-40BE-8D35-60954412B711"_guid;

    virtual HRESULT ShowMessage(Fdt::MessageType type, const Text& title, const Text& message) = 0;
    virtual HRESULT ShowMessageBox(Fdt::MessageType type, const Text& title, const Text& message,
                                   Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton,
                                   Fdt::PressedButton* answer) = 0;
};
