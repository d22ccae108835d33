/*
 * Opens the ActiveX control that an instance names for a function call, and keeps its window only
 * once `Init` has succeeded and reported ready. Closing takes two steps: `PrepareToClose` asks the
 * control, and the destructor then lets the window go.
 */
#include "frame/window/HostedControl.h"

#include "interfaces/HostedWindow.h"
#include "interfaces/fdt/DtmActiveXInformation.h"
#include "platform/com/ClassRegistry.h"

namespace {

std::optional<Guid> FindClass(const Instance& instance, const Text& functionCall)
{
    Text classId;
    ThrowIfFailed(instance.Get<IDtmActiveXInformation>()->GetActiveXGuid(functionCall, &classId));
    return Guid::Parse(classId);
}

} // namespace

bool HostedControl::IsInstalled(const Instance& instance, const Text& functionCall)
{
    return FindClass(instance, functionCall).has_value();
}

HostedControl::HostedControl(const Instance& instance, const Text& functionCall, Text invokeId, QWidget* parent)
    : m_invokeId(std::move(invokeId)), m_functionCall(functionCall)
{
    const std::optional<Guid> classId = FindClass(instance, functionCall);
    if (!classId)
        throw ComError(REGDB_E_CLASSNOTREG);
    m_control = ClassRegistry::Instance().CreateInstance<IDtmActiveXControl>(*classId);

    QWidget* window = nullptr;
    ThrowIfFailed(m_control.Query<IHostedWindow>()->CreateIn(parent, &window));
    m_window = window;
    VariantBool isReady = VARIANT_FALSE;
    const HRESULT result = m_control->Init(m_invokeId, functionCall, instance.Get<IDtm>().Get(), &isReady);
    if (Succeeded(result) && IsTrue(isReady))
        return;
    // No destructor runs when a constructor throws, so the window must go here. `E_FAIL` stands in
    // when `Init` succeeded without being ready, as its success code would be no error.
    delete m_window;
    throw ComError(Failed(result) ? result : E_FAIL);
}

HostedControl::~HostedControl()
{
    if (m_window)
        m_window->deleteLater(); // one of its events may still be running
}

bool HostedControl::PrepareToClose()
{
    VariantBool isReady = VARIANT_FALSE;
    // A control that can't answer counts as ready, so that it doesn't keep its tab open.
    return Failed(m_control->PrepareToRelease(&isReady)) || IsTrue(isReady);
}
