#include "runtime/RingLogger.h"

bool CRingLogger::IsWritten(LogLevel level, LogKind kind) const noexcept
{
    if (!m_isEnabled.load(std::memory_order_acquire))
        return false;
    switch (kind) {
    case LogKind::Direct:
        return level <= LogLevel::LibraryTrace;
    case LogKind::Communication:
        return level <= m_communicationLevel.load(std::memory_order_relaxed);
    default:
        return level <= m_level.load(std::memory_order_relaxed);
    }
}

bool CRingLogger::Trace(std::u16string_view message) noexcept
{
    return WriteEntry(LogKind::Direct, LogLevel::Info, {}, {}, message, {});
}

bool CRingLogger::WriteEntry(LogKind, LogLevel, std::u16string_view, std::u16string_view, std::u16string_view,
                             std::u16string_view) noexcept
{
    return false;
}

bool CRingLogger::Configure(std::u16string_view) noexcept
{
    return m_isEnabled;
}
