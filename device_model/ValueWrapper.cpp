#include "device_model/ValueWrapper.h"

#include "platform/text/Utf8.h"
#include "platform/threads/CriticalSection.h"
#include "runtime/LanguageSupport.h"

#include <bit>
#include <cmath>
#include <stdexcept>

namespace {

[[noreturn]] void ThrowNotSupported()
{
    throw std::logic_error("The type of the value doesn't support this access");
}

} // namespace

CValueWrapper::CValueWrapper(IVirtualMemory& memory, std::int32_t parameterId, EValueType type, std::size_t size)
    : m_memory(memory)
    , m_type(GetValueTypeInfo(type))
    , m_size(m_type.size == 0 ? size : m_type.size)
    , m_offset(memory.ReserveBytes(m_size))
    , m_parameterId(parameterId)
{
}

bool CValueWrapper::IsNumeric() const
{
    return m_type.valueClass <= ValueClass::Floating;
}

float CValueWrapper::GetFloat() const
{
    if (m_type.type != EValueType::Float)
        ThrowNotSupported();
    return std::bit_cast<float>(static_cast<std::uint32_t>(GetBits()));
}

double CValueWrapper::GetDouble(ImageView view) const
{
    switch (m_type.type) {
    case EValueType::Float:
        return std::bit_cast<float>(static_cast<std::uint32_t>(GetBits(view)));
    case EValueType::Double:
        return std::bit_cast<double>(GetBits(view));
    default:
        return static_cast<double>(GetInteger(view));
    }
}

void CValueWrapper::SetFloat(float value)
{
    if (m_type.type == EValueType::Float)
        SetBits(std::bit_cast<std::uint32_t>(value));
    else
        SetDouble(value);
}

void CValueWrapper::SetDouble(double value)
{
    if (m_type.type != EValueType::Double)
        ThrowNotSupported();
    SetBits(std::bit_cast<std::uint64_t>(value));
}

std::optional<ValueBytes> CValueWrapper::Encode(double value) const
{
    if (!IsNumeric())
        ThrowNotSupported();

    const bool isInteger = m_type.valueClass != ValueClass::Floating;
    const double stored = isInteger ? std::round(value) : value;
    const bool fits = stored >= m_type.minimum && stored <= m_type.maximum;
    if (!fits)
        return std::nullopt;

    ValueBytes bytes(m_size);
    if (isInteger)
        WriteInteger(static_cast<std::uint64_t>(static_cast<std::int64_t>(stored)), bytes);
    else if (m_type.type == EValueType::Float)
        WriteInteger(std::bit_cast<std::uint32_t>(static_cast<float>(stored)), bytes);
    else
        WriteInteger(std::bit_cast<std::uint64_t>(stored), bytes);
    return bytes;
}

bool CValueWrapper::SetNumber(double value)
{
    const std::optional<ValueBytes> bytes = Encode(value);
    if (bytes)
        EditBytes(*bytes);
    return bytes.has_value();
}

bool CValueWrapper::StoreNumber(double value)
{
    const std::optional<ValueBytes> bytes = Encode(value);
    if (bytes)
        StoreBytes(*bytes);
    return bytes.has_value();
}

ValueBytes CValueWrapper::GetBytes(ImageView view) const
{
    ValueBytes bytes(m_size);
    m_memory.ReadBytes(view, m_offset, bytes);
    return bytes;
}

void CValueWrapper::EditBytes(std::span<const std::uint8_t> bytes)
{
    CheckSize(bytes);
    if (m_memory.WriteBytes(ImageView::Working, m_offset, bytes))
        m_memory.NotifyValueChanged(m_parameterId);
}

void CValueWrapper::StoreBytes(std::span<const std::uint8_t> bytes)
{
    CheckSize(bytes);
    CAutoLock lock(m_memory.GetLock());
    const bool hasChanged = m_memory.WriteBytes(ImageView::Working, m_offset, bytes);
    CommitEdit();
    lock.Unlock();
    if (hasChanged)
        m_memory.NotifyValueChanged(m_parameterId);
}

bool CValueWrapper::SetBytes(std::span<const std::uint8_t> bytes, ImageView view)
{
    CheckSize(bytes);
    return m_memory.WriteBytes(view, m_offset, bytes);
}

bool CValueWrapper::Equals(const CValueWrapper& other) const
{
    return GetBytes() == other.GetBytes();
}

std::uint64_t CValueWrapper::GetBits(ImageView view) const
{
    std::array<std::uint8_t, 8> bytes;
    const std::span value(bytes.data(), m_size);
    m_memory.ReadBytes(view, m_offset, value);
    return ReadInteger(value);
}

void CValueWrapper::SetBits(std::uint64_t bits)
{
    std::array<std::uint8_t, 8> bytes;
    const std::span value(bytes.data(), m_size);
    WriteInteger(bits, value);
    EditBytes(value);
}

std::int64_t CValueWrapper::GetInteger(ImageView view) const
{
    if (m_type.valueClass == ValueClass::Unsigned)
        return static_cast<std::int64_t>(GetBits(view));
    if (m_type.valueClass != ValueClass::Signed)
        ThrowNotSupported();

    const std::size_t unusedBits = 64 - 8 * m_size;
    return static_cast<std::int64_t>(GetBits(view) << unusedBits) >> unusedBits;
}

std::int64_t CValueWrapper::GetInteger(std::size_t size, ValueClass valueClass, ImageView view) const
{
    const bool losesSign = m_type.valueClass == ValueClass::Signed && valueClass == ValueClass::Unsigned;
    if (m_size > size || losesSign)
        ThrowNotSupported();
    return GetInteger(view);
}

void CValueWrapper::SetInteger(std::int64_t value)
{
    if (SetNumber(static_cast<double>(value)))
        return;

    const bool isUnsigned = m_type.valueClass == ValueClass::Unsigned;
    const bool isPassedOver = isUnsigned ? value < 0 : m_size <= 2;
    if (!isPassedOver)
        throw std::range_error(ToUtf8(GetLanguageText(TextKey{u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"})));
}

void CValueWrapper::CheckSize(std::span<const std::uint8_t> bytes) const
{
    if (bytes.size() != m_size)
        throw std::length_error("The value has another length");
}
