#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <stdexcept>

// These exceptions end a method early.

/// The user has cancelled, or the instance is closing.
class cancel_exception : public std::runtime_error
{
public:
    cancel_exception() : std::runtime_error("BuiltIn canceled!") {}
};

/// The method has ended itself.
class method_abort_exception : public std::runtime_error
{
public:
    method_abort_exception() : std::runtime_error("Method aborted") {}
};

/// A message names a value that doesn't exist, or a page can't show its content.
class invalid_message_exception : public std::runtime_error
{
public:
    invalid_message_exception() : std::runtime_error("Input message is invalid!") {}
};

enum class AbortReason : std::int32_t
{
    NoMoreStatus = 0,
    /// The device has refused a command, or reports a malfunction.
    Status = 2,
    RetriesExceeded = 3,
    WrongDevice = 4,
    NoAnswer = 5,
    /// An abort method undoes another method's work. If it ends for this reason, the abort methods after it don't run.
    EndAbortMethods = 7,
};

/// The device, or the line to it, doesn't let the method go on.
class CBuiltInAbortException
{
public:
    CBuiltInAbortException(AbortReason reason, Text text) : m_reason(reason), m_text(std::move(text)) {}
    virtual ~CBuiltInAbortException() = default;

    AbortReason GetReason() const { return m_reason; }
    /// Returns the reason as a text for the user.
    const Text& GetText() const { return m_text; }

private:
    AbortReason m_reason;
    Text m_text;
};
