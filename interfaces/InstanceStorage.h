#pragma once

/// The stored form of an instance. Whoever uses it holds the lock on the instance's data set.
class IInstanceStorage
{
public:
    virtual ~IInstanceStorage() = default;

    /// The frame is to save, even if the stored form turns out to be up to date.
    virtual void SetDirty() = 0;
    /// Renews the stored form when it lacks something, and asks the frame to save it.
    virtual void Publish() = 0;
};
