#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <stdexcept>

// What ends a method early.

/// The user cancelled.
class cancel_exception : public std::runtime_error
{
public:
    cancel_exception() : std::runtime_error("BuiltIn canceled!") {}
};

/// The method gave up.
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
    /// The device refused, or reports a malfunction.
    Status = 2,
    RetriesExceeded = 3,
    WrongDevice = 4,
    NoAnswer = 5,
    /// Thrown in a method that undoes another one's work, this also skips those that would follow it.
    EndAbortMethods = 7,
};

/// The device ended the method.
class CBuiltInAbortException
{
public:
    CBuiltInAbortException(AbortReason reason, Text text) : m_reason(reason), m_text(std::move(text)) {}
    virtual ~CBuiltInAbortException() = default;

    AbortReason GetReason() const { return m_reason; }
    /// For the user.
    const Text& GetText() const { return m_text; }

private:
    AbortReason m_reason;
    Text m_text;
};
