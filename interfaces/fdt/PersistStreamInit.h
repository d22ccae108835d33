#pragma once

#include "platform/com/Unknown.h"

class IStream;

/// Stores an instance in the frame's stream, and loads it from there.
class IPersistStreamInit : public IUnknown
{
public:
    static constexpr Guid Iid = u"7FD52380-4E07-101B-AE2D-08002B2EC713"_guid;

    virtual HRESULT GetClassID(Guid* classId) = 0;
    /// Returns S_OK when there is something to save, otherwise S_FALSE.
    virtual HRESULT IsDirty() = 0;
    virtual HRESULT Load(IStream* stream) = 0;
    virtual HRESULT Save(IStream* stream, bool clearDirty) = 0;
    virtual HRESULT GetSizeMax(std::uint64_t* size) = 0;
    virtual HRESULT InitNew() = 0;
};
