#pragma once

#include <cstdint>

// Most windows know the device only by the documents of their pages. These few ids are for those that know more. The
// core checks at compile time that the device has the same.

namespace Ui {

namespace Parameter {

constexpr std::int32_t PollingAddress = 1;
constexpr std::int32_t ActualPosition = 4;
constexpr std::int32_t Temperature = 67;
constexpr std::int32_t SetPoint = 79;

// These are the settings of valve tests.
constexpr std::int32_t TraceStart = 398;
constexpr std::int32_t TraceEnd = 399;
constexpr std::int32_t TraceSpeed = 400;
constexpr std::int32_t LargeStepStart = 416;
constexpr std::int32_t SmallStepStart = 417;
constexpr std::int32_t HoldTime = 419;

// These are the results of a partial stroke test.
constexpr std::int32_t StrokeOperatingTime = 434;
constexpr std::int32_t StrokeResponseTime = 435;
constexpr std::int32_t StrokeDeadTime = 436;
constexpr std::int32_t StrokeResult = 766;

} // namespace Parameter

/// These methods are valve tests.
namespace TestMethod {

constexpr std::int32_t FullStroke = 20027;
constexpr std::int32_t NormalStep = 20028;
constexpr std::int32_t LargeStep = 20029;
constexpr std::int32_t SmallStep = 20030;
constexpr std::int32_t Trace = 20044;
constexpr std::int32_t BaselinePartialStroke = 20050;
constexpr std::int32_t NormalPartialStroke = 20051;

} // namespace TestMethod

} // namespace Ui
