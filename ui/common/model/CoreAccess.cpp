/*
 * Wraps the core's COM interfaces in methods that return plain values and throw on failure. Most
 * calls pass through TextOf or AnswerOf, which supply the output argument, check the result code
 * and convert what the core wrote. The stored data set and control key are added where the core's
 * method takes them, so callers needn't carry them along. The methods are const because they
 * change only the core, not this object.
 */
#include "ui/common/model/CoreAccess.h"

namespace {

/// Makes a call and returns the text from its last argument.
template <typename Call>
std::u16string TextOf(Call call)
{
    Text text;
    // Checked before the text is read, so that a failed call can't pass for an empty text.
    ThrowIfFailed(call(&text));
    return text.ToString();
}

// Keeps two outcomes apart: a failed call throws, while a call that succeeds may still answer no.
// Methods that drop the result ignore only the no.
template <typename Call>
bool AnswerOf(Call call)
{
    VariantBool answer = VARIANT_FALSE;
    ThrowIfFailed(call(&answer));
    return IsTrue(answer);
}

} // namespace

CoreAccess::CoreAccess(const ComPtr<IUnknown>& dtm, DataSetCode dataSetCode, std::u16string controlKey)
    : m_services(dtm.Query<IDTMBaseServices>())
    , m_parameters(dtm.Query<IParameterAccess>())
    , m_methods(dtm.Query<IMethodInteraction>())
    , m_user(dtm.Query<IUserInteraction>())
    , m_dataSetCode(dataSetCode)
    , m_controlKey(std::move(controlKey))
{
}

std::u16string CoreAccess::GetLayoutDescription() const
{
    return TextOf([&](Text* text) { return m_parameters->GetLayoutDescription(m_controlKey, m_dataSetCode, text); });
}

std::u16string CoreAccess::GetViewLayoutDescription(std::int32_t viewId) const
{
    return TextOf(
        [&](Text* text) { return m_parameters->GetViewLayoutDescription(m_controlKey, m_dataSetCode, viewId, text); });
}

// The caller names the controls, so the control key isn't sent, unlike in GetViewDataByViewId.
ViewData CoreAccess::GetViewData(std::u16string_view controls) const
{
    return ReadViewData(TextOf([&](Text* text) { return m_parameters->GetViewData(m_dataSetCode, controls, text); }));
}

ViewData CoreAccess::GetViewDataByViewId(std::int32_t viewId) const
{
    return ReadViewData(TextOf(
        [&](Text* text) { return m_parameters->GetViewDataByViewId(m_controlKey, m_dataSetCode, viewId, text); }));
}

ViewData CoreAccess::GetParameterData(std::int32_t parameterId) const
{
    // The core writes the kind through a pointer, so it needs a place even though it isn't used
    // here.
    ParameterTypeClass typeClass{};
    return ReadViewData(GetParameterDescription(m_dataSetCode, parameterId, typeClass));
}

// Uses the caller's data set instead of m_dataSetCode. The kind is meaningful only if the call
// returns without throwing.
std::u16string CoreAccess::GetParameterDescription(DataSetCode dataSet, std::int32_t parameterId,
                                                   ParameterTypeClass& typeClass) const
{
    return TextOf(
        [&](Text* text) { return m_parameters->GetParameterDescription(dataSet, parameterId, &typeClass, text); });
}

// A refusal doesn't throw. It comes back as a text that isn't empty, so the caller has to look at
// the result.
std::u16string CoreAccess::SetParameterValue(std::int32_t parameterId, std::u16string_view value) const
{
    return TextOf([&](Text* text) { return m_parameters->SetParameterValue(m_dataSetCode, parameterId, value, text); });
}

void CoreAccess::RequestParameterRead(std::int32_t parameterId) const
{
    // If the core refuses the request, the next refresh repeats it.
    AnswerOf([&](VariantBool* accepted) {
        return m_parameters->RequestParameterRead(m_dataSetCode, m_controlKey, parameterId, VARIANT_FALSE, accepted);
    });
}

void CoreAccess::CancelParameterReads() const
{
    AnswerOf([&](VariantBool* done) { return m_parameters->CancelParameterReads(m_controlKey, VARIANT_FALSE, done); });
}

// False means that the core didn't accept the action. CConsistencyUploaderProxy, for example, then
// keeps its request for the next attempt.
bool CoreAccess::ManageEditSession(EditSessionAction action, std::u16string_view text) const
{
    return AnswerOf(
        [&](VariantBool* answer) { return m_parameters->ManageEditSession(m_dataSetCode, action, text, answer); });
}

bool CoreAccess::RunMethod(std::u16string_view name) const
{
    return AnswerOf([&](VariantBool* started) { return m_methods->RunMethod(m_controlKey, name, started); });
}

void CoreAccess::CancelMethod() const
{
    AnswerOf([&](VariantBool* done) { return m_methods->CancelMethod(done); });
}

void CoreAccess::SetMethodResponse(std::u16string_view page) const
{
    AnswerOf([&](VariantBool* done) { return m_methods->SetMethodResponse(page, done); });
}

std::u16string CoreAccess::GetDTMInfo() const
{
    return TextOf([&](Text* text) { return m_services->GetDTMInfo(text); });
}

Variant CoreAccess::GetProperty(std::u16string_view name) const
{
    Variant value;
    ThrowIfFailed(m_services->GetProperty(name, &value));
    return value;
}

// The core's answer is dropped, so a caller that must know whether the value was taken has to read
// it back.
void CoreAccess::SetProperty(std::u16string_view name, const Variant& value) const
{
    AnswerOf([&](VariantBool* accepted) { return m_services->SetProperty(name, value, accepted); });
}

void CoreAccess::CloseRequest(std::u16string_view invokeId) const
{
    ThrowIfFailed(m_services->CloseRequest(invokeId));
}

void CoreAccess::ShowMessage(Fdt::MessageType type, std::u16string_view title, std::u16string_view text) const
{
    ThrowIfFailed(m_user->ShowMessage(type, title, text));
}

Fdt::PressedButton CoreAccess::Ask(std::u16string_view title, std::u16string_view question, Fdt::MessageButtons buttons,
                                   Fdt::DefaultButton defaultButton) const
{
    // Remains the result if the call succeeds without setting an answer.
    auto answer = Fdt::PressedButton::None;
    ThrowIfFailed(m_user->ShowMessageBox(Fdt::MessageType::Question, title, question, buttons, defaultButton, &answer));
    return answer;
}
