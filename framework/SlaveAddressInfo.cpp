#include "framework/SlaveAddressInfo.h"

#include "runtime/BaseException.h"
#include "runtime/Conversions.h"

std::uint8_t CSlaveAddressInfo::GetSlaveAddress() const
try {
    return CConversions::to_byte(GetAddress());
} catch (...) {
    throw CaptureCurrentException(SourceLocation(u"CSlaveAddressInfo::GetSlaveAddress"));
}

void CSlaveAddressInfo::SetSlaveAddress(std::uint8_t address)
{
    SetAddress(CConversions::ulong_to_string(address));
}
