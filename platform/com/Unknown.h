#pragma once

#include "platform/com/Guid.h"
#include "platform/com/Result.h"

#include <cstdint>

/// All interfaces between libraries derive from this.
///
/// Each of them has an identifier of its own, `static constexpr Guid Iid`.
class IUnknown
{
public:
    static constexpr Guid Iid = u"00000000-0000-0000-C000-000000000046"_guid;

    /// Returns S_OK with a counted pointer, or E_NOINTERFACE with null.
    virtual HRESULT QueryInterface(const Guid& iid, void** object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;

protected:
    virtual ~IUnknown() = default;
};
