#include "platform/com/Guid.h"

#include "platform/text/Format.h"

#include <cerrno>
#include <sys/random.h>
#include <system_error>

Guid Guid::Create()
{
    Guid guid;
    // A request for so few bytes is never cut short.
    if (getrandom(&guid, sizeof(guid), 0) != sizeof(guid))
        throw std::system_error(errno, std::generic_category(), "getrandom");
    guid.data3 = static_cast<std::uint16_t>((guid.data3 & 0x0FFF) | 0x4000);
    guid.data4[0] = static_cast<std::uint8_t>((guid.data4[0] & 0x3F) | 0x80);
    return guid;
}

std::u16string Guid::ToString() const
{
    return Format(u"{%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X}", data1, data2, data3, data4[0], data4[1],
                  data4[2], data4[3], data4[4], data4[5], data4[6], data4[7]);
}
