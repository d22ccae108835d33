#pragma once

#include <cstdint>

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
    /// Writes the stored value to the device. If the device refuses it, the change is taken back.
    virtual bool WriteParameter(std::int32_t parameterId, ReadBack readBack) = 0;
    /// Call it when a changed value can't be written. The device's own value replaces it. Otherwise, the next command
    /// that carries the parameter would send it again.
    virtual void TakeBackChange(std::int32_t parameterId) = 0;
    virtual void HandleCommunicationRequest(const CommunicationRequest& request) = 0;

    /// Before you queue a read, call `IsReadRequired`. If the queue then refuses the read, call
    /// `UnmarkCommandParameters`.
    virtual ICommunicationOptimizer& GetOptimizer() = 0;
};
