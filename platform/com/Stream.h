#pragma once

#include "platform/com/ComPtr.h"

/// Bytes that the frame keeps for an instance.
class IStream : public IUnknown
{
public:
    static constexpr Guid Iid = u"0000000C-0000-0000-C000-000000000046"_guid;

    enum class Origin { Start, Current, End };

    /// Reading at the end answers S_OK with fewer bytes than asked for, or none.
    virtual HRESULT Read(void* bytes, std::uint32_t size, std::uint32_t* read) = 0;
    virtual HRESULT Write(const void* bytes, std::uint32_t size, std::uint32_t* written) = 0;
    virtual HRESULT Seek(std::int64_t offset, Origin origin, std::uint64_t* position) = 0;
};

/// A stream over a buffer that grows.
ComPtr<IStream> CreateMemoryStream();
