#pragma once

#include "platform/com/Result.h"
#include "platform/text/Text.h"

/// A failed call at a library boundary, as an exception. It is deliberately no `std::exception`:
/// both are caught and reported apart.
class ComError
{
public:
    explicit ComError(HRESULT result, Text description = {}, Text source = {});
    virtual ~ComError();

    HRESULT Result() const { return m_result; }

    /// What the failing side said; empty when it said nothing.
    const Text& Description() const { return m_description; }
    const Text& Source() const { return m_source; }

    /// The system's text for the result.
    Text ErrorMessage() const;

private:
    HRESULT m_result;
    Text m_description;
    Text m_source;
};

/// Throws a `ComError` when the result is a failure, with the error information that the failing side has left.
void ThrowIfFailed(HRESULT result);
