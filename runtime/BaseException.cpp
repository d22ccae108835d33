/*
 * Turns errors of several kinds into one exception type that carries a code or a text of its own,
 * details and a trace, and presents them to users, COM callers and the log. The functions for the
 * current exception throw it again inside a try block, so that the order of the handlers sorts it
 * by type. The constructors then decide which part becomes the user's text and which part only
 * details. Each further place goes in front of the trace.
 */
#include "runtime/BaseException.h"

#include "interfaces/BaseExceptionAdapter.h"
#include "platform/com/ClassRegistry.h"
#include "platform/com/ErrorInfo.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/DefaultErrorTexts.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"

#include <cerrno>
#include <filesystem>
#include <system_error>
#include <utility>

namespace {

// The line break is added even when the inner trace is empty. Place B around trace A gives "B", a
// line break, then "A".
std::u16string OuterTrace(const SourceLocation& location, std::u16string_view innerTrace)
{
    return location.ToString().append(u"\n").append(innerTrace);
}

/// The system says "No space left on device" when a disk is full. The user would take that for his valve.
Text GetSystemErrorText(int error)
{
    if (error == ENOSPC) {
        const TextKey diskFull{u"DISK_FULL"};
        return GetLanguageSupport().HasText(diskFull) ? GetLanguageText(diskFull) : Text(u"The disk is full.");
    }
    return FromUtf8(std::generic_category().message(error));
}

} // namespace

CBaseException::CBaseException(ErrorCode code, Text details, const SourceLocation& location)
    : CBaseException(location, code, std::move(details))
{
}

CBaseException::CBaseException(const SourceLocation& location, ErrorCode code, Text details)
    : m_trace(location.ToString()), m_details(std::move(details)), m_code(code), m_hasError(true)
{
}

CBaseException::CBaseException(Text description, Text details, const SourceLocation& location)
    : CBaseException(location, std::move(description), std::move(details))
{
}

CBaseException::CBaseException(const SourceLocation& location, Text description, Text details)
    : m_trace(location.ToString())
    , m_details(std::move(details))
    , m_description(std::move(description))
    , m_hasError(true)
{
}

// The system's text becomes the description and the code stays NotSpecified. GetDescription
// therefore shows the details, such as a path, on a second line.
CBaseException::CBaseException(const SourceLocation& location, Text details, int systemError)
    : CBaseException(location, GetSystemErrorText(systemError), std::move(details))
{
}

// The user gets the general text for the code; the report about the COM error goes into the
// details.
CBaseException::CBaseException(const SourceLocation& location, const ComError& error)
    : CBaseException(location, ErrorCode::CaughtComError, FormatComErrorReport(error))
{
}

CBaseException::CBaseException(const SourceLocation& location, const std::exception& error)
    : CBaseException(location, ErrorCode::CaughtStandardException, FromUtf8(error.what()))
{
}

CBaseException::CBaseException(const SourceLocation& location, const IBaseExceptionAdapter& error)
    : m_trace(OuterTrace(location, {}))
    , m_details(error.GetDetails())
    , m_code(static_cast<ErrorCode>(error.GetErrorCode()))
    , m_hasError(true)
{
}

// Works on a copy, so the inner error keeps its own trace.
CBaseException::CBaseException(const SourceLocation& location, const CBaseException& inner) : CBaseException(inner)
{
    AddLocation(location);
}

Text CBaseException::GetErrorText() const
{
    // Without a code there is nothing to look up, and the error's own text is used as it is,
    // untranslated.
    if (m_code == ErrorCode::NotSpecified)
        return m_description;

    const Text key = GetErrorTextKey();
    const CLanguageSupport& texts = GetLanguageSupport();
    return texts.HasText(key) ? texts.GetText(key) : GetDefaultErrorTexts().GetText(m_code);
}

Text CBaseException::GetDescription() const
{
    // Details are added only to errors without a code. For "The disk is full." with the details
    // "a.txt", the result has two lines; an error with a code yields its text alone.
    const bool saysMore = m_code == ErrorCode::NotSpecified && !m_details.IsEmpty();
    return saysMore ? Text(Format(u"%s\n%s", GetErrorText(), m_details)) : GetErrorText();
}

void CBaseException::Rethrow(const SourceLocation& location)
{
    AddLocation(location);
    // The new place stays in this object too. What is thrown is a plain CBaseException, even if
    // this object is of a derived class, unless that class overrides the method.
    throw CBaseException(*this);
}

void CBaseException::AddLocation(const SourceLocation& location)
{
    m_trace = OuterTrace(location, m_trace);
}

Text CBaseException::GetErrorTextKey() const
{
    return GetLanguageSupport().GetErrorTextKey(m_code);
}

HRESULT CBaseException::SetErrorInfo(const Guid& classId, const Guid& interfaceId) const
{
    const HRESULT result = ToResult(m_code);
    // The source stays empty when the class is not registered. The call below needs its leading
    // "::", as the member function of the same name would otherwise hide the global one.
    const auto failingClass = ClassRegistry::Instance().Find(classId);
    ::SetErrorInfo({.result = result,
                    .interfaceId = interfaceId,
                    .source = failingClass ? Text(failingClass->progId) : Text(),
                    .description = GetDescription()});
    return result;
}

std::u16string CBaseException::FormatText(std::u16string_view format) const
{
    // With the format "%m [%d]", the error text "Bad %d" and the details "x", the first step gives
    // "Bad %d [%d]" and the second "Bad x [%d]".
    auto text = CStringUtilities::ReplaceFirst(format, u"%m", GetErrorText());
    text = CStringUtilities::ReplaceFirst(text, u"%d", m_details);
    return CStringUtilities::ReplaceFirst(text, u"%s", m_trace);
}

std::u16string FormatComErrorReport(const ComError& error)
{
    return Format(u"Report:\nDescription: %s\nError Message: %s\nSource: %s\n", error.Description(),
                  error.ErrorMessage(), error.Source());
}

CBaseException CaptureCurrentException(const SourceLocation& location)
{
    try {
        // Throws the exception being handled once more. Outside a handler there is none, and the
        // program would terminate.
        throw;
    } catch (const CBaseException& error) {
        return CBaseException(location, error);
    } catch (const ComError& error) {
        return CBaseException(location, error);
    } catch (const Text& description) {
        return CBaseException(location, description, Text());
    } catch (const std::filesystem::filesystem_error& error) {
        // This handler has to precede the one for std::exception, the base class, which would
        // otherwise catch the error and lose the path.
        return CBaseException(location, PathText(error.path1()), error.code().value());
    } catch (const std::exception& error) {
        return CBaseException(location, error);
    } catch (const IBaseExceptionAdapter& error) {
        return CBaseException(location, error);
    } catch (...) {
        return CBaseException(location, ErrorCode::UnknownError);
    }
}

Text DescribeCurrentException()
{
    try {
        throw;
    } catch (const ComError& error) {
        // CaptureCurrentException would give only the general text for COM errors, so the error's
        // own description is used here, or its message if that is empty.
        return error.Description().IsEmpty() ? error.ErrorMessage() : error.Description();
    } catch (...) {
        return CaptureCurrentException().GetDescription();
    }
}

// The try block encloses the whole body, because formatting and logging may throw as well, and an
// exception that left a noexcept function would end the program.
void LogCurrentException(std::u16string_view loggerName, const SourceLocation& location, LogLevel level) noexcept
try {
    const auto log = [&](std::u16string_view place, std::u16string_view message, std::u16string_view details = {}) {
        GetLogger().Log(level, loggerName, place, message, details);
    };
    const std::u16string here = location.ToString();

    try {
        throw;
    } catch (const CBaseException& error) {
        // The error brings its own trace, so the place of this call is not logged.
        log(error.GetTrace(), error.GetErrorText(), error.GetDetails());
    } catch (const ComError& error) {
        log(here, u"COM exception", FormatComErrorReport(error));
    } catch (const Text& message) {
        log(here, message);
    } catch (const std::exception& error) {
        log(here, u"C++ Exception", FromUtf8(error.what()));
    } catch (const IBaseExceptionAdapter& error) {
        log(error.GetTrace(), Format(u"IBaseExceptionAdapter Exception, ErrorCode=%u", error.GetErrorCode()),
            error.GetDetails());
    } catch (...) {
        log(here, u"Unhandled Exception");
    }
} catch (...) {
    // Reporting an error must not cause another one. Without memory, nothing can be written.
}
