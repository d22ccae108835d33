#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <source_location>
#include <string>
#include <string_view>

/// Where something happened: "CStreamWrapper::ReadDWORD (StreamWrapper:57)".
///
/// Cheap to make; the text is built only when somebody reads it.
/// Functions that report a place take it as their last parameter and default to the caller's. Name a method only where
/// the log has another wording than the code.
class SourceLocation
{
public:
    /// The function that the caller stands in.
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

/// "CStreamWrapper::ReadDWORD" from the signature as the compiler writes it, without template arguments and lambdas.
std::string ExtractMethodName(std::string_view signature);

std::u16string FormatSourceLocation(std::u16string_view method, std::u16string_view file, std::int32_t line);
