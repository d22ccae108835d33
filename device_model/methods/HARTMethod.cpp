#include "device_model/methods/HARTMethod.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/IParameters.h"
#include "device_model/ParameterDefinition.h"
#include "device_model/methods/MethodDefinition.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodMode.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"

CHARTMethod::CHARTMethod(const MethodDefinition& definition, CHARTMethodEnvironment& environment)
    : m_definition(definition)
    , m_environment(environment)
    , m_label(ExpandKey(definition.attributes.label, definition.name))
    , m_help(ExpandKey(definition.attributes.help, definition.name))
    , m_icon(ExpandKey(definition.attributes.icon, definition.name))
    , m_buttonText(ExpandKey(definition.attributes.buttonText, definition.name))
    , m_library(*this, environment)
{
}

std::int32_t CHARTMethod::GetId() const
{
    return m_definition.id;
}

std::u16string_view CHARTMethod::GetName() const
{
    return m_definition.name;
}

bool CHARTMethod::HasButton() const
{
    return m_definition.attributes.hasButton;
}

void CHARTMethod::Execute(std::u16string_view controlKey, IMethod* parent)
{
    if (parent) {
        m_controlKey = parent->GetControlKey();
        return Run(true);
    }

    m_controlKey = controlKey;
    m_environment.isValveInDoubt = false;
    m_mustTellEnd = !m_controlKey.empty();
    {
        const CMethodMode methodMode(m_environment.communication);
        Run(false);
    }
    if (!m_library.IsCancelled()) // else another window may be there by now
        TellEnd();
}

void CHARTMethod::TellEnd()
{
    if (m_mustTellEnd.exchange(false))
        m_environment.controls.NotifyControl(m_controlKey, UpdateCode::MethodFinished, {});
}

const MethodAttributes& CHARTMethod::GetAttributes() const
{
    return m_definition.attributes;
}

CHARTBuiltInLibrary& CHARTMethod::BeginDataRun(IVirtualMemory& dataSet)
{
    m_library.BeginRun(dataSet);
    return m_library;
}

void CHARTMethod::Cancel()
{
    m_library.Cancel();
    TellEnd(); // A new window would take it for the end of its own method later.
    if (IMethod* subMethod = m_activeSubMethod)
        subMethod->Cancel();
}

void CHARTMethod::SetResponse(std::u16string_view response)
{
    if (IMethod* subMethod = m_activeSubMethod)
        subMethod->SetResponse(response);
    else
        m_library.HandleResponse(response);
}

bool CHARTMethod::AddAbortMethod(IMethod& method)
{
    if (m_abortMethodCount == m_abortMethods.size())
        return false;
    m_abortMethods[m_abortMethodCount] = &method;
    ++m_abortMethodCount;
    return true;
}

void CHARTMethod::Run(bool isAbortMethod)
{
    if (!RunBody(isAbortMethod))
        RunAbortMethods();
    m_abortMethodCount = 0;
}

bool CHARTMethod::RunBody(bool isAbortMethod)
try {
    m_library.BeginRun(PrepareDataSet());
    if (m_definition.attributes.showsStartScreen && !m_controlKey.empty() && !isAbortMethod)
        ShowStartScreen();
    if (m_definition.body)
        m_definition.body(m_library);
    return true;
} catch (const cancel_exception&) {
    return false;
} catch (const method_abort_exception&) {
    return false;
} catch (const CBuiltInAbortException& error) {
    if (isAbortMethod && error.GetReason() == AbortReason::EndAbortMethods)
        throw std::runtime_error("Abort method list processing is terminated by method_abort() builtin.");
    ReportFailure(error.GetText());
    return false;
} catch (...) {
    ReportFailure(CaptureCurrentException().GetErrorText());
    return false;
}

IVirtualMemory& CHARTMethod::PrepareDataSet()
{
    IVirtualMemory& active = m_environment.parameters.GetActiveVirtualMemory();
    if (!m_definition.attributes.usesWorkingCopy)
        return active;

    CVirtualMemory& copy = m_workingCopy.emplace(m_environment.services, u"WorkingVM", active.GetDataSetKind());
    m_environment.createParameters(copy);
    copy.SetImage(ImageView::Working, active.GetImage(ImageView::Working));
    copy.RunUpdaters();
    copy.AddControlKey(m_controlKey);
    copy.SetUIManager(&m_environment.controls);
    return copy;
}

void CHARTMethod::RunAbortMethods()
try {
    struct ActiveMark
    {
        std::atomic<IMethod*>& method;
        ~ActiveMark() { method = nullptr; }
    };
    const ActiveMark mark{m_activeSubMethod};
    for (std::size_t i = 0; i < m_abortMethodCount; ++i) {
        IMethod& method = *m_abortMethods[i];
        method.ForgetCancel();
        m_activeSubMethod = &method;
        if (m_library.IsCancelled())
            method.Cancel();
        method.Execute({}, this);
    }
} catch (...) {
    const CBaseException error = CaptureCurrentException();
    m_environment.services.GetDeviceModelLogger().Log(
        LogLevel::Error, u"There is an exception while processing abort method list.", error.GetErrorText());
}

void CHARTMethod::ShowStartScreen()
{
    const Text note = GetLanguageText(TextKey{u"METHOD_START_SCREEN_NOTE"});
    m_library.Acknowledge(m_help.empty() ? note.ToString() : Format(u"%s\n\n%s", GetLanguageText(m_help), note));
}

void CHARTMethod::ReportFailure(std::u16string_view reason)
{
    const std::u16string text =
        Format(GetLanguageText(TextKey{u"METHOD_ENDED_EARLY"}), GetLanguageText(m_label), reason);
    m_environment.services.GetDeviceModelLogger().Log(LogLevel::Warning, text);
    m_environment.notification.SignalError(text);
}
