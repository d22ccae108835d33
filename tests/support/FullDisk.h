#pragma once

#include <csignal>
#include <sys/resource.h>

/// No file can grow beyond this size while the object exists. Writing more fails, as on a full disk.
class FullDisk
{
public:
    explicit FullDisk(rlim_t longestFile)
    {
        getrlimit(RLIMIT_FSIZE, &m_former);
        const rlimit limit{longestFile, m_former.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &m_former);
        std::signal(SIGXFSZ, m_formerHandler);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit m_former{};
    void (*const m_formerHandler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};
