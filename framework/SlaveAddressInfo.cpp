/*
 * Checks, reads and sets the short address; IsValid and ReadFromXML both use the exception from
 * GetSlaveAddress as their test.
 */
#include "framework/SlaveAddressInfo.h"

#include "runtime/BaseException.h"
#include "runtime/Conversions.h"

bool CSlaveAddressInfo::IsValid() const
try {
    GetSlaveAddress();
    return true;
} catch (const CBaseException&) {
    return false;
}

void CSlaveAddressInfo::ReadFromXML(std::u16string_view xml)
{
    // A scratch object is parsed first, so a bad address throws before this object changes.
    CSlaveAddressInfo read;
    read.Parse(xml);
    read.GetSlaveAddress();
    CBusInformation::ReadFromXML(xml);
}

void CSlaveAddressInfo::SetSlaveAddress(std::uint8_t address)
{
    SetAddress(CConversions::ulong_to_string(address));
}
