#pragma once

#include <cstdint>

/// Names the commands that tests watch, send with a handheld, or disturb.
namespace DeviceCommands {

constexpr std::uint8_t identify = 0;
constexpr std::uint8_t readTag = 13;
constexpr std::uint8_t writeMessage = 17;
constexpr std::uint8_t writeTag = 18;
constexpr std::uint8_t writeLongTag = 22;
constexpr std::uint8_t fixCurrent = 40;
constexpr std::uint8_t trimInput = 45;
constexpr std::uint8_t readStatus = 48;
constexpr std::uint8_t writeLock = 71;
constexpr std::uint8_t readLock = 76;
constexpr std::uint8_t switchTestMode = 137;
constexpr std::uint8_t moveValve = 140;
constexpr std::uint8_t readSamples = 141;

} // namespace DeviceCommands
