#pragma once

#include "device_model/services/HartBaseLibraryInterfaces.h"
#include "device_model/services/IOnlineConsistencyService.h"

#include <atomic>
#include <cstdint>
#include <string_view>

class ICommunication;
class IIdentificationService;
class IVirtualMemory;

class COnlineConsistencyService final : public IOnlineConsistencyService
{
public:
    COnlineConsistencyService(const CHartBaseLibraryInterfaces& library, ICommunication& communication,
                              IIdentificationService& identification, IVirtualMemory& onlineDataSet)
        : m_library(library), m_communication(communication), m_identification(identification), m_memory(onlineDataSet)
    {
    }

    bool CreateConsistentOnlineDataSet() override;
    void Cancel() override { m_isCancelRequested = true; }
    void ForgetCancel() override { m_isCancelRequested = false; }

    ReadMode GetReadMode() const override { return m_readMode; }
    void SetReadMode(ReadMode mode) override { m_readMode = mode; }

    bool IsConsistent() const override { return m_isConsistent; }
    void MarkInconsistent() override { m_isConsistent = false; }

private:
    /// Returns false when it was cancelled, or when the device refused everything.
    bool ReadParameters();
    void ReportProgress(std::u16string_view title, std::int32_t percent);
    void ReportEnd(bool isConsistent);

    const CHartBaseLibraryInterfaces m_library;
    ICommunication& m_communication;
    IIdentificationService& m_identification;
    IVirtualMemory& m_memory;
    std::atomic<ReadMode> m_readMode = ReadMode::WithUpdaters;
    std::atomic<bool> m_isConsistent = false;
    std::atomic<bool> m_isCancelRequested = false;
};
