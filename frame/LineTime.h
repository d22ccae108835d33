#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>

/// Returns how long a command and its answer take on a real line, with 1,200 bits a second and 11 bits a byte.
constexpr std::chrono::microseconds GetLineTime(std::uint8_t command, std::size_t requestData, std::size_t answerData)
{
    constexpr std::size_t preambles = 5;
    constexpr std::size_t delimiterCommandCountAndChecksum = 4;
    constexpr std::size_t answerStatus = 2;
    // Command 0 has a short address, as it asks for the long one that all others use.
    const std::size_t address = command == 0 ? 1 : 5;

    const std::size_t bytes =
        2 * (preambles + delimiterCommandCountAndChecksum + address) + answerStatus + requestData + answerData;
    return std::chrono::microseconds(bytes * 11 * 1'000'000 / 1'200);
}
