#pragma once

#include <cstdint>

/// Says what a consistency check reads.
enum class ReadMode : std::uint8_t
{
    /// Reads the parameters on which ranges, choices and pictures depend. The others are read when they are shown.
    WithUpdaters,
    AllReadable,
};

/// Reads the values of the device into the online data set, so that they are consistent.
///
/// Only the worker thread reads. Any thread may call the other functions.
class IOnlineConsistencyService
{
public:
    virtual ~IOnlineConsistencyService() = default;

    /// Returns whether the data set is consistent now. The user sees the progress and the end.
    virtual bool CreateConsistentOnlineDataSet() = 0;
    /// Ends the run before its next parameter. If none is running, the next run ends at once, unless you call
    /// `ForgetCancel`.
    virtual void Cancel() = 0;
    virtual void ForgetCancel() = 0;

    virtual ReadMode GetReadMode() const = 0;
    virtual void SetReadMode(ReadMode mode) = 0;

    virtual bool IsConsistent() const = 0;
    virtual void MarkInconsistent() = 0;
};
