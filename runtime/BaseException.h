#pragma once

#include "platform/com/ComError.h"
#include "platform/com/Guid.h"
#include "platform/text/Text.h"
#include "runtime/ErrorCode.h"
#include "runtime/Logger.h"
#include "runtime/SourceLocation.h"

#include <exception>
#include <string>
#include <string_view>

class IBaseExceptionAdapter;

/// Describes an error of the core: its code, its details, and the places that it has passed on its way up.
///
/// Copies are cheap, as they share the texts.
class CBaseException
{
public:
    /// Creates an exception without an error, for code that may find one later.
    CBaseException() = default;
    explicit CBaseException(ErrorCode code, Text details = {}, const SourceLocation& location = SourceLocation());
    CBaseException(const SourceLocation& location, ErrorCode code, Text details = {});
    /// Creates an error that has its own text and no code.
    CBaseException(const SourceLocation& location, Text description, Text details);
    CBaseException(Text description, Text details, const SourceLocation& location = SourceLocation());
    /// Creates an error of the operating system, with the system's text for it.
    CBaseException(const SourceLocation& location, Text details, int systemError);
    CBaseException(const SourceLocation& location, const ComError& error);
    CBaseException(const SourceLocation& location, const std::exception& error);
    CBaseException(const SourceLocation& location, const IBaseExceptionAdapter& error);
    CBaseException(const SourceLocation& location, const CBaseException& inner);
    virtual ~CBaseException() = default;

    CBaseException(const CBaseException&) = default;
    CBaseException& operator=(const CBaseException&) = default;

    /// Returns the text for the user, in his language if there is one, otherwise in English.
    virtual Text GetErrorText() const;
    [[noreturn]] virtual void Rethrow(const SourceLocation& location);

    /// Puts a place in front of the trace.
    void AddLocation(const SourceLocation& location);

    bool HasError() const { return m_hasError; }
    ErrorCode GetCode() const { return m_code; }
    /// Returns the places that the error has passed, one on each line. The outermost comes first.
    const Text& GetTrace() const { return m_trace; }
    const Text& GetDetails() const { return m_details; }
    void SetDetails(Text details) { m_details = std::move(details); }
    Text GetErrorTextKey() const;
    /// Returns the text for the user. The next line says what an error with a text of its own is about, such as a file.
    Text GetDescription() const;

    /// Makes this error the calling thread's error information, and returns its HRESULT.
    HRESULT SetErrorInfo(const Guid& classId, const Guid& interfaceId) const;

    /// Fills the first "%m" with the error text, then the first "%d" with the details, then the first "%s" with the
    /// trace; each step sees what the one before it has put in.
    std::u16string FormatText(std::u16string_view format) const;

private:
    Text m_trace;
    Text m_details;
    Text m_description;
    ErrorCode m_code = ErrorCode::NotSpecified;
    bool m_hasError = false;
};

std::u16string FormatComErrorReport(const ComError& error);

/// Returns the exception that is being handled as a `CBaseException`, whatever its kind, and adds this place to its
/// trace. Call it inside `catch (...)`:
///
///     catch (...) {
///         throw CaptureCurrentException();
///     }
CBaseException CaptureCurrentException(const SourceLocation& location = SourceLocation());

/// Returns what the user should be told about the exception that is being handled. Call it inside `catch (...)`.
Text DescribeCurrentException();

/// Writes the exception that is being handled to the log. Call it inside `catch (...)`; it never throws.
void LogCurrentException(std::u16string_view loggerName, const SourceLocation& location = SourceLocation(),
                         LogLevel level = LogLevel::Error) noexcept;
