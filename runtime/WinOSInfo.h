#pragma once

#include "platform/system/HostSystem.h"

#include <string>

/// Names the operating system in the log.
class CWinOSInfo
{
public:
    explicit CWinOSInfo(SystemVersion version = GetHostSystem().GetVersion());

    std::u16string GetOSName() const;
    /// It contains the build number twice.
    std::u16string GetOSVersion() const;

private:
    SystemVersion m_version;
};
