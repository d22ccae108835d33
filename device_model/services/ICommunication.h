#pragma once

#include <cstdint>

class ICommunicationOptimizer;
struct CommunicationRequest;

enum class ReadBack : bool
{
    No,
    /// Parameters that the device changes together with the written one are read afterwards.
    Dependents,
};

/// Reads and writes single parameters of the active data set.
///
/// Each call ends when the device has answered, so it belongs on the worker thread. A failure is logged, reported to
/// the frame, and thrown as a `CBaseException`.
class ICommunication
{
public:
    virtual ~ICommunication() = default;

    // These ignore parameters that are invisible or don't allow it. They return false when the device refuses, which
    // the user has then been told.

    virtual bool ReadParameter(std::int32_t parameterId) = 0;
    /// Writes the stored value to the device. A value that the device refuses is taken back.
    virtual bool WriteParameter(std::int32_t parameterId, ReadBack readBack) = 0;
    /// Replaces a stored value that can't be written by the device's own. Otherwise, the next write of its neighbours
    /// would send it.
    virtual void TakeBackChange(std::int32_t parameterId) = 0;
    virtual void HandleCommunicationRequest(const CommunicationRequest& request) = 0;

    /// Before you queue a read, ask `IsReadRequired`. If the queue then refuses the read, call
    /// `UnmarkCommandParameters`.
    virtual ICommunicationOptimizer& GetOptimizer() = 0;
};
