#pragma once

#include "platform/com/Result.h"
#include "platform/text/Text.h"

/// Reports a failed call at a library boundary as an exception. It is deliberately no `std::exception`, as the two are
/// caught and reported differently.
class ComError
{
public:
    explicit ComError(HRESULT result, Text description = {}, Text source = {});
    virtual ~ComError();

    HRESULT Result() const { return m_result; }

    /// Returns the description that the failing side has given. It may be empty.
    const Text& Description() const { return m_description; }
    const Text& Source() const { return m_source; }

    /// Returns the system's text for the result.
    Text ErrorMessage() const;

private:
    HRESULT m_result;
    Text m_description;
    Text m_source;
};

/// Throws a `ComError` when the result is a failure, with the error information that the failing side has left.
void ThrowIfFailed(HRESULT result);
