#pragma once

#include "device_model/IVirtualMemory.h"
#include "device_model/ValueBytes.h"
#include "device_model/ValueType.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

/// Gives access to the value of one parameter, whose bytes are in its data set.
///
/// Numbers are read from the working view and written to it, without scale or range. When a setter changes the value,
/// updaters and observers run before it returns. Setting the same value does nothing.
///
/// You can read an integer as any type that holds all its values, but a signed one only as a signed type. A value that
/// doesn't fit throws a standard exception and changes nothing. Callers rely on two exceptions: a negative number for
/// an unsigned value is ignored, and so is a number that doesn't fit into 8 or 16 signed bits.
class CValueWrapper
{
public:
    /// Adds the value's bytes to the data set. The size matters only for texts.
    CValueWrapper(IVirtualMemory& memory, std::int32_t parameterId, EValueType type, std::size_t size = 0);

    std::size_t GetSize() const { return m_size; }
    /// Returns the place of the value in the images of its data set.
    std::size_t GetOffset() const { return m_offset; }
    const ValueTypeInfo& GetType() const { return m_type; }
    /// Returns true for numbers, indexes, enumerations and bit enumerations.
    bool IsNumeric() const;

    std::int8_t GetInt8() const { return static_cast<std::int8_t>(GetInteger(1, ValueClass::Signed)); }
    std::int16_t GetInt16() const { return static_cast<std::int16_t>(GetInteger(2, ValueClass::Signed)); }
    std::int32_t GetInt32() const { return static_cast<std::int32_t>(GetInteger(4, ValueClass::Signed)); }
    std::uint8_t GetUInt8() const { return static_cast<std::uint8_t>(GetInteger(1, ValueClass::Unsigned)); }
    std::uint16_t GetUInt16() const { return static_cast<std::uint16_t>(GetInteger(2, ValueClass::Unsigned)); }
    std::uint32_t GetUInt32(ImageView view = ImageView::Working) const
    {
        return static_cast<std::uint32_t>(GetInteger(4, ValueClass::Unsigned, view));
    }
    float GetFloat() const;
    /// Reads a number of any type.
    double GetDouble(ImageView view = ImageView::Working) const;

    void SetInt8(std::int8_t value) { SetInteger(value); }
    void SetInt16(std::int16_t value) { SetInteger(value); }
    void SetInt32(std::int32_t value) { SetInteger(value); }
    void SetUInt8(std::uint8_t value) { SetInteger(value); }
    void SetUInt16(std::uint16_t value) { SetInteger(value); }
    void SetUInt32(std::uint32_t value) { SetInteger(value); }
    void SetFloat(float value);
    void SetDouble(double value);
    /// Stores a number of any type. Integers are rounded. Returns false and changes nothing when the number doesn't
    /// fit.
    bool SetNumber(double value);
    /// Does the same, and stores the number at once, so that the next request carries it. Nobody can cancel it between.
    bool StoreNumber(double value);

    ValueBytes GetBytes(ImageView view = ImageView::Stored) const;
    /// Changes the working view and runs what follows an edit, as the other setters do.
    void EditBytes(std::span<const std::uint8_t> bytes);
    /// Does the same, and stores the bytes at once.
    void StoreBytes(std::span<const std::uint8_t> bytes);
    /// Stores the bytes without running updaters. Returns whether the value has changed. When you write to both views,
    /// only the stored value is compared, and an edit of it stays.
    bool SetBytes(std::span<const std::uint8_t> bytes, ImageView view = ImageView::Both);

    /// Returns whether both have the same stored value.
    bool Equals(const CValueWrapper& other) const;

    bool IsKnown() const { return m_memory.IsKnown(m_offset); }
    void Forget() { m_memory.ForgetValue(m_offset, m_size); }
    void MarkAsEntered(EntryEnd end) { m_memory.MarkAsEntered(m_offset, end); }
    void AddToOrder(int order) { m_memory.AddToOrder(order, m_offset, m_size); }
    int GetOrder() const { return m_memory.GetOrder(m_offset); }
    bool IsEditUnchanged() const { return !m_memory.IsEdited(m_offset, m_size); }
    /// Stores the edit of this parameter alone, so that the next request carries it.
    void CommitEdit() { m_memory.CommitEdit(m_offset, m_size); }
    void DropEdit() { m_memory.DropEdit(m_offset, m_size); }

private:
    /// Returns nothing when the number doesn't fit.
    std::optional<ValueBytes> Encode(double value) const;
    std::uint64_t GetBits(ImageView view = ImageView::Working) const;
    void SetBits(std::uint64_t bits);
    std::int64_t GetInteger(ImageView view = ImageView::Working) const;
    /// Throws when a type of this size and class can't hold all values of this parameter.
    std::int64_t GetInteger(std::size_t size, ValueClass valueClass, ImageView view = ImageView::Working) const;
    void SetInteger(std::int64_t value);
    void CheckSize(std::span<const std::uint8_t> bytes) const;

    IVirtualMemory& m_memory;
    const ValueTypeInfo& m_type;
    const std::size_t m_size;
    const std::size_t m_offset;
    const std::int32_t m_parameterId;
};
