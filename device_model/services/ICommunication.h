#pragma once

#include <cstdint>

class CWriteOrder;
class ICommunicationOptimizer;
struct CommunicationRequest;

enum class ReadBack : bool
{
    No,
    /// Afterwards, reads the parameters that the device changes together with the written one.
    Dependents,
};

/// Reads and writes single parameters of the active data set.
///
/// Each call waits for the device, so only the worker thread may make it. If it fails, this is logged, reported to the
/// frame, and thrown as a `CBaseException`.
class ICommunication
{
public:
    virtual ~ICommunication() = default;

    // These skip parameters that are invisible, or that can't be read or written. They return false when the device
    // refuses, and the user already knows why.

    virtual bool ReadParameter(std::int32_t parameterId) = 0;
    /// Writes the current value, including an edit of the user.
    virtual bool WriteParameter(std::int32_t parameterId, ReadBack readBack) = 0;
    /// Writes one change of the order, together with all others that the same command carries.
    virtual bool WriteChange(CWriteOrder& order, std::int32_t parameterId, ReadBack readBack) = 0;
    virtual void HandleCommunicationRequest(const CommunicationRequest& request) = 0;

    /// Before you queue a read, call `IsReadRequired`. If the queue then refuses the read, call
    /// `UnmarkCommandParameters`.
    virtual ICommunicationOptimizer& GetOptimizer() = 0;
};
