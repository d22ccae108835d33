#pragma once

#include <cstdint>

/// What a consistency check reads.
enum class ReadMode : std::uint8_t
{
    /// Parameters on whose values ranges, choices and pictures depend. The others are read when they are shown.
    WithUpdaters,
    AllReadable,
};

/// Fills the whole online data set with the values of the device.
///
/// The worker thread reads; any thread may ask, mark and cancel.
class IOnlineConsistencyService
{
public:
    virtual ~IOnlineConsistencyService() = default;

    /// Returns whether the data set is consistent now. Progress and end are shown to the user.
    virtual bool CreateConsistentOnlineDataSet() = 0;
    /// The run ends before its next parameter. If none is running, the next one ends at once, unless `ForgetCancel` is
    /// called.
    virtual void Cancel() = 0;
    virtual void ForgetCancel() = 0;

    virtual ReadMode GetReadMode() const = 0;
    virtual void SetReadMode(ReadMode mode) = 0;

    virtual bool IsConsistent() const = 0;
    virtual void MarkInconsistent() = 0;
};
