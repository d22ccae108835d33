#pragma once

/// Manages the stored form of an instance. Lock the instance's data set before you use it.
class IInstanceStorage
{
public:
    virtual ~IInstanceStorage() = default;

    /// Renews the stored form when it lacks something, and asks the frame to save it.
    virtual void Publish() = 0;
};
