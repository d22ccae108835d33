#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <source_location>
#include <string>
#include <string_view>

/// Tells where something happened, such as "CStreamWrapper::ReadDWORD (StreamWrapper:57)".
///
/// Creating one is cheap, as the text is built only on request. Functions that report a place take it as their last
/// parameter, which defaults to the caller's place. Name a method only where the log must keep another wording.
class SourceLocation
{
public:
    /// Refers to the line that calls this constructor.
    explicit SourceLocation(std::source_location place = std::source_location::current()) : m_place(place) {}
    explicit SourceLocation(std::u16string_view method, std::source_location place = std::source_location::current())
        : m_method(method), m_place(place)
    {
    }

    std::u16string ToString() const;

private:
    std::u16string_view m_method;
    std::source_location m_place;
};

/// Returns the name in a signature that the compiler has written, such as "CStreamWrapper::ReadDWORD". Leaves out
/// template arguments and lambdas.
std::string ExtractMethodName(std::string_view signature);

std::u16string FormatSourceLocation(std::u16string_view method, std::u16string_view file, std::int32_t line);
