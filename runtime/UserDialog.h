#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/text/Text.h"

#include <string_view>

class IContainerServices;

/// Shows messages to the user through the frame. It blocks the calling thread until the frame answers.
class CUserDialog
{
public:
    explicit CUserDialog(IContainerServices& frame) : m_frame(frame) {}

    /// Shows a message with an OK button. Throws when it fails.
    void ShowDialog(Fdt::MessageType type, std::u16string_view title, std::u16string_view text);

    /// Returns the button that the user pressed, or `None` when anything fails; the log then says why.
    Fdt::PressedButton ShowDialog(Fdt::MessageType type, std::u16string_view title, std::u16string_view text,
                                  Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton) noexcept;

private:
    Text Ask(Fdt::MessageType type, std::u16string_view title, std::u16string_view text, Fdt::MessageButtons buttons,
             Fdt::DefaultButton defaultButton);

    IContainerServices& m_frame;
};
