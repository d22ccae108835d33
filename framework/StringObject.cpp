/*
 * Guards one text and its changed flag with a mutex; loading clears the flag, and setting a
 * different text raises it.
 */
#include "framework/StringObject.h"

#include "platform/text/Characters.h"
#include "runtime/BaseException.h"

Text CStringObject::GetValue() const
{
    const std::lock_guard lock(m_lock);
    return m_value;
}

void CStringObject::SetValue(const Text& value)
{
    const std::lock_guard lock(m_lock);
    if (m_value == value)
        return;
    m_value = value;
    m_isDirty = true;
}

void CStringObject::ReadFromXML(std::u16string_view text)
{
    // Comes before the assignment, so a refused text leaves value and flag as they were.
    if (std::ranges::any_of(text, IsControlCharacter))
        throw CBaseException(ErrorCode::StreamError);
    const std::lock_guard lock(m_lock);
    m_value = text;
    m_isDirty = false;
}

std::u16string CStringObject::WriteToXML() const
{
    // GetValue takes the lock; taking it here as well would deadlock.
    return GetValue().ToString();
}

bool CStringObject::IsDirty() const
{
    const std::lock_guard lock(m_lock);
    return m_isDirty;
}

void CStringObject::ClearDirty()
{
    const std::lock_guard lock(m_lock);
    m_isDirty = false;
}
