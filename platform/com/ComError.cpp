#include "platform/com/ComError.h"

#include "platform/com/ErrorInfo.h"
#include "platform/text/Format.h"

#include <utility>

namespace {

struct ResultText
{
    HRESULT result;
    const char16_t* text;
};

constexpr ResultText resultTexts[] = {
    {S_OK, u"The operation completed successfully."},
    {E_NOTIMPL, u"Not implemented"},
    {E_NOINTERFACE, u"No such interface supported"},
    {E_POINTER, u"Invalid pointer"},
    {E_ABORT, u"Operation aborted"},
    {E_FAIL, u"Unspecified error"},
    {E_UNEXPECTED, u"Catastrophic failure"},
    {E_ACCESSDENIED, u"Access is denied."},
    {E_OUTOFMEMORY, u"Not enough memory resources are available to complete this operation."},
    {E_INVALIDARG, u"The parameter is incorrect."},
    {RPC_E_DISCONNECTED, u"The object invoked has disconnected from its clients."},
    {CLASS_E_NOAGGREGATION, u"Class does not support aggregation"},
    {CLASS_E_CLASSNOTAVAILABLE, u"The class factory cannot supply the requested class"},
    {REGDB_E_CLASSNOTREG, u"Class not registered"},
    {CO_E_NOTINITIALIZED, u"The thread has not joined an apartment."},
    {CO_E_CLASSSTRING, u"Invalid class string"},
    {CO_E_DLLNOTFOUND, u"The library of the class can't be loaded."},
    {CO_E_ERRORINDLL, u"The library of the class doesn't offer its classes."},
    {DISP_E_TYPEMISMATCH, u"Type mismatch."},
    {DISP_E_OVERFLOW, u"Out of present range."},
};

} // namespace

ComError::ComError(HRESULT result, Text description, Text source)
    : m_result(result), m_description(std::move(description)), m_source(std::move(source))
{
}

ComError::~ComError() = default;

Text ComError::ErrorMessage() const
{
    for (const auto& [result, text] : resultTexts) {
        if (result == m_result)
            return text;
    }
    return Format(u"Unknown error 0x%08X", m_result);
}

void ThrowIfFailed(HRESULT result)
{
    if (!Failed(result))
        return;
    // An older failure, which nobody asked about, may have left its information behind.
    if (const auto info = TakeErrorInfo(); info && info->result == result)
        throw ComError(result, info->description, info->source);
    throw ComError(result);
}
