#pragma once

#include "platform/system/HostSystem.h"

#include <string>

/// Names the operating system in the log.
class CWinOSInfo
{
public:
    explicit CWinOSInfo(SystemVersion version = GetHostSystem().GetVersion());

    std::u16string GetOSName() const;
    /// The build number stands in it twice.
    std::u16string GetOSVersion() const;

private:
    SystemVersion m_version;
};
