#pragma once

#include "device_model/Command.h"
#include "device_model/ParameterPath.h"

#include <cstddef>
#include <cstdint>

class CPrimitiveParameter;
class IVirtualMemory;

/// Works out where the items of a request or a response lie in its bytes.
///
/// Ask for the items in their order. Each one follows the one before. Only neighbours whose masks have no bit in common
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

    /// Returns the place of the next item. The size is that of its value.
    Field Place(const CTransactionItem& item, std::size_t size);
    /// Returns how many bytes the items take so far.
    std::size_t GetLength() const { return m_field.GetEnd(); }

private:
    Field m_field;
    std::uint32_t m_usedBits = 0;
};

/// Returns the parameter that the item currently stands for. Throws a `CBaseException` when there is none.
CPrimitiveParameter& GetItemParameter(const IVirtualMemory& memory, const CTransactionItem& item);
/// Returns null for a constant, and for an item that currently stands for no parameter: a device may leave one of its
/// dynamic variables unassigned.
CPrimitiveParameter* FindItemParameter(const IVirtualMemory& memory, const CTransactionItem& item,
                                       IndexSource source = IndexSource::Stored);

/// Returns the size of the item's value, which doesn't depend on the parameter that is selected. Throws a
/// `CBaseException` when the item's path leads to no parameter.
std::size_t GetItemSize(const IVirtualMemory& memory, const CTransactionItem& item);
