#include "platform/text/Numbers.h"

#include <limits>

std::u16string PrintNumber(double value, std::chars_format format, int precision)
{
    constexpr int signAndPoint = 2;
    std::string buffer(signAndPoint + std::numeric_limits<double>::max_exponent10 + 1 + precision, '\0');
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, format, precision);
    return {buffer.data(), end.ptr};
}
