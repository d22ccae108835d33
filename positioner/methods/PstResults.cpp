#include "positioner/methods/PstResults.h"

#include "platform/text/Format.h"

std::u16string_view GetPstResultText(std::uint16_t code)
{
    constexpr std::u16string_view results[] = {u"Undefined",           u"1(Passed)",      u"2(Time Out)",
                                               u"3(Out Of Tol)",       u"4(PST Aborted)", u"5(PST Hunting)",
                                               u"6(Abnormal Shutdown)"};
    switch (code & 0x300) {
    case 0x100:
        return u"256(Stop by AI)";
    case 0x200:
        return u"512(Stop by DI)";
    case 0x300:
        return results[0];
    default:
        const unsigned result = code & 0xF;
        return results[result < std::size(results) ? result : 0];
    }
}

std::u16string FormatSeconds(std::uint32_t seconds)
{
    constexpr std::uint32_t hour = 3'600;
    constexpr std::uint32_t day = 24 * hour;
    std::u16string text;
    if (seconds >= day)
        text += Format(u"%dd ", seconds / day);
    if (seconds >= hour)
        text += Format(u"%dh ", seconds % day / hour);
    return text + Format(u"%ds", seconds % hour);
}
