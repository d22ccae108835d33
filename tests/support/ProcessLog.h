#pragma once

#include "platform/text/Format.h"
#include "runtime/Logger.h"
#include "runtime/StaticData.h"
#include "tests/platform/TemporaryFolder.h"

#include <string>

/// What the process writes to its log while this exists. The log can only be switched on once, so it stays on.
class ProcessLog
{
public:
    ProcessLog()
    {
        GetLogger().Configure(Format(u"<Configuration outFile='%s' logLevel='4'/>", Folder() / u"process.log"));
        m_start = Read().size();
    }

    std::string GetNewEntries() const { return Read().substr(m_start); }

private:
    static const TemporaryFolder& Folder()
    {
        static const TemporaryFolder folder;
        return folder;
    }
    static std::string Read() { return Folder().Read("process.log"); }

    std::size_t m_start = 0;
};
