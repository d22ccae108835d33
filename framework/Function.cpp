/*
 * Works out on each call whether a function is offered, from its presentation, the operation phase
 * and the DTM's state, and for user interfaces also from whether theirs is already open.
 */
#include "framework/Function.h"

#include "framework/UIManager.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>
#include <utility>

namespace {

// A text that is no known key is returned as it stands, so labels may also be plain text.
Text Translate(const std::u16string& textOrKey)
{
    return GetLanguageSupport().HasText(textOrKey) ? GetLanguageText(textOrKey) : Text(textOrKey);
}

} // namespace

CFunction::CFunction(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label)
    : m_id(id), m_status(status), m_availability(availability), m_label(std::move(label))
{
}

bool CFunction::IsAvailable(Fdt::OperationPhase phase) const
{
    if (!m_presentation.isEnabled)
        return false;
    const auto& phases = m_presentation.operationPhases;
    // NotSupported passes whatever phases are listed.
    const bool isOffered =
        phase == Fdt::OperationPhase::NotSupported || phases.empty() || std::ranges::count(phases, phase) != 0;
    if (!isOffered)
        return false;
    if (m_availability == Availability::Always)
        return true;
    // Outside the communication states the left side is false. That matches WithoutCommunication,
    // which makes the right side false too.
    return IsCommunicationSetState(m_status.GetState()) == (m_availability == Availability::WithCommunication);
}

Text CFunction::GetLabel() const
{
    return Translate(m_label);
}

Text CFunction::GetName() const
{
    return m_presentation.name.empty() ? GetLabel() : Translate(m_presentation.name);
}

CFunctionActiveX::CFunctionActiveX(std::int32_t id, const IDTMStatus& status, Availability availability,
                                   std::u16string label, std::u16string progId, const CUIManager& uiManager)
    : CFunction(id, status, availability, std::move(label)), m_progId(std::move(progId)), m_uiManager(uiManager)
{
}

bool CFunctionActiveX::IsAvailable(Fdt::OperationPhase phase) const
{
    return CFunction::IsAvailable(phase) && !m_uiManager.IsControlRegistered(m_progId, GetId());
}

void CFunctionActiveX::Execute(const Text& invokeId, IDTMNotification& notification)
{
    // The end is reported right after the request to open, with the result of that request as the
    // outcome.
    notification.SignalFunctionFinished(invokeId, m_uiManager.OpenActiveXRequest(GetId()));
}
