#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// Writes the requests to a HART channel.
class CHartXMLBuilder
{
public:
    /// An empty system tag is left out.
    static std::u16string BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                              std::u16string_view systemTag);
    static std::u16string BuildDisconnectRequest(std::u16string_view communicationReference);
    static std::u16string BuildDataExchangeRequest(std::uint8_t command, std::u16string_view communicationReference,
                                                   std::span<const std::uint8_t> data);
    static std::u16string BuildAbort(std::u16string_view communicationReference);
};
