#include "framework/Function.h"

#include "framework/UIManager.h"
#include "interfaces/DTMStatus.h"
#include "runtime/LanguageSupport.h"

#include <utility>

CFunction::CFunction(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label)
    : m_id(id), m_status(status), m_availability(availability), m_label(std::move(label))
{
}

bool CFunction::IsAvailable() const
{
    if (m_availability == Availability::Always)
        return true;
    return IsCommunicationSetState(m_status.GetState()) == (m_availability == Availability::WithCommunication);
}

Text CFunction::GetLabel() const
{
    return GetLanguageSupport().HasText(m_label) ? GetLanguageText(m_label) : Text(m_label);
}

CFunctionActiveX::CFunctionActiveX(std::int32_t id, const IDTMStatus& status, Availability availability,
                                   std::u16string label, std::u16string progId, const CUIManager& uiManager)
    : CFunction(id, status, availability, std::move(label)), m_progId(std::move(progId)), m_uiManager(uiManager)
{
}

bool CFunctionActiveX::IsAvailable() const
{
    return CFunction::IsAvailable() && !m_uiManager.IsControlRegistered(m_progId, GetId());
}
