#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

enum class MessageType : std::int32_t
{
    Exclamation,
    Information,
    Question,
    Stop
};

enum class MessageButtons : std::int32_t
{
    AbortRetryIgnore,
    Ok,
    OkCancel,
    RetryCancel,
    YesNo,
    YesNoCancel
};

/// The button that is chosen from the start.
enum class MessageDefault : std::int32_t
{
    Abort,
    Retry,
    Ignore,
    Ok,
    Cancel,
    Yes,
    No
};

/// The button that was pressed. The numbers are one higher than those of `MessageDefault`.
enum class MessageAnswer : std::int32_t
{
    None,
    Abort,
    Retry,
    Ignore,
    Ok,
    Cancel,
    Yes,
    No
};

/// Shows messages through the frame.
class IUserInteraction : public IUnknown
{
public:
    static constexpr Guid Iid = u"784AD341-6D8D-40BE-8D35-60954412B711"_guid;

    virtual HRESULT ShowMessage(MessageType type, const Text& title, const Text& message) = 0;
    virtual HRESULT ShowMessageBox(MessageType type, const Text& title, const Text& message, MessageButtons buttons,
                                   MessageDefault defaultButton, MessageAnswer* answer) = 0;
};
