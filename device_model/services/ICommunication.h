#pragma once

#include <cstdint>

class ICommunicationOptimizer;
struct CommunicationRequest;

enum class ReadBack : bool
{
    No,
    /// What the device changes together with a written parameter is read afterwards.
    Dependents,
};

/// Reads and writes single parameters of the active data set.
///
/// Each call ends when the device has answered, so it belongs on the worker thread. A failure is logged, the frame
/// hears of it, and it is thrown as a `CBaseException`.
class ICommunication
{
public:
    virtual ~ICommunication() = default;

    // These pass over what is invisible and what has no such access. They answer false when the device refuses; the
    // user has heard of it then.

    virtual bool ReadParameter(std::int32_t parameterId) = 0;
    /// The device gets the stored value. One that it doesn't take is taken back.
    virtual bool WriteParameter(std::int32_t parameterId, ReadBack readBack) = 0;
    /// For a stored value that can't be written: the device's own returns, or it would go out with the next write of
    /// its neighbours.
    virtual void TakeBackChange(std::int32_t parameterId) = 0;
    virtual void HandleCommunicationRequest(const CommunicationRequest& request) = 0;

    /// Who queues reads asks `IsReadRequired` first and queues only then; when the queue refuses, he takes the marks
    /// back with `UnmarkCommandParameters`.
    virtual ICommunicationOptimizer& GetOptimizer() = 0;
};
