#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <source_location>
#include <string>
#include <string_view>

/// Where something happened: "CStreamWrapper::ReadDWORD (StreamWrapper:57)".
///
/// Cheap to make; the text is built only when somebody reads it.
///
///     throw CBaseException(SourceLocation(u"CStreamWrapper::ReadDWORD"), ErrorCode::StreamError);
class SourceLocation
{
public:
    explicit SourceLocation(std::u16string_view method, std::source_location place = std::source_location::current())
        : m_method(method)
        , m_place(place)
    {
    }

    std::u16string ToString() const;

private:
    std::u16string_view m_method;
    std::source_location m_place;
};

std::u16string FormatSourceLocation(std::u16string_view method, std::u16string_view file, std::int32_t line);
