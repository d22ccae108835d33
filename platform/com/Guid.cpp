#include "platform/com/Guid.h"

#include "platform/text/Format.h"

#include <random>

Guid Guid::Create()
{
    std::random_device random;
    Guid guid;
    guid.data1 = random();
    guid.data2 = static_cast<std::uint16_t>(random());
    guid.data3 = static_cast<std::uint16_t>((random() & 0x0FFF) | 0x4000);
    for (auto& byte : guid.data4)
        byte = static_cast<std::uint8_t>(random());
    guid.data4[0] = static_cast<std::uint8_t>((guid.data4[0] & 0x3F) | 0x80);
    return guid;
}

std::u16string Guid::ToString() const
{
    return Format(u"{%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X}", data1, data2, data3, data4[0], data4[1],
                  data4[2], data4[3], data4[4], data4[5], data4[6], data4[7]);
}
