#pragma once

/// Manages the stored form of an instance. Lock the instance's data set before you use it.
class IInstanceStorage
{
public:
    virtual ~IInstanceStorage() = default;

    /// Makes the next `Publish` ask the frame to save, even when the stored form is up to date.
    virtual void SetDirty() = 0;
    /// Renews the stored form when it lacks something, and asks the frame to save it.
    virtual void Publish() = 0;
};
