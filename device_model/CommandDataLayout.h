#pragma once

#include "device_model/Command.h"
#include "device_model/ParameterPath.h"

#include <cstddef>
#include <cstdint>

class CPrimitiveParameter;
class IVirtualMemory;

/// Where the items of a request or a response lie in its bytes.
///
/// Request them in order. Each item follows the one before, unless both have masks with no bit in common: then they
/// share bytes.
class CCommandDataLayout
{
public:
    struct Field
    {
        std::size_t offset = 0;
        std::size_t length = 0;

        std::size_t GetEnd() const { return offset + length; }
    };

    /// The size is that of the item's value.
    Field Place(const CTransactionItem& item, std::size_t size);
    /// How many bytes all items so far take.
    std::size_t GetLength() const { return m_field.GetEnd(); }

private:
    Field m_field;
    std::uint32_t m_usedBits = 0;
};

/// The parameter that the item stands for now. Throws a `CBaseException` when there is none.
CPrimitiveParameter& GetItemParameter(const IVirtualMemory& memory, const CTransactionItem& item);
/// Null for a constant, and when a code that selects a device variable says that there is none.
CPrimitiveParameter* FindItemParameter(const IVirtualMemory& memory, const CTransactionItem& item,
                                       IndexSource source = IndexSource::Stored);

/// The size of the item's value, whichever parameter is selected. Throws a `CBaseException` when the item leads
/// nowhere.
std::size_t GetItemSize(const IVirtualMemory& memory, const CTransactionItem& item);
