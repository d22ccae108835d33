/*
 * Connects a test with a simulated positioner: the test sends a command number with data bytes and
 * gets the answer at once. Time passes when the test advances the clock.
 */
#pragma once

#include "frame/positioner/SimulatedPositioner.h"
#include "tests/support/ManualClock.h"

#include <algorithm>
#include <cstdint>
#include <gtest/gtest.h>
#include <utility>
#include <vector>

/// A positioner, and a line on which commands take no time.
class PositionerLine
{
public:
    using Bytes = std::vector<std::uint8_t>;

protected:
    enum : std::uint8_t
    {
        Success = 0,
        UpdateInProgress = 8,
        Busy = 32,
    };

    /// Sends a command as the driver does.
    HartReply Send(std::int32_t command, Bytes data = {})
    {
        if (command <= 0xFF)
            return device.Execute(static_cast<std::uint8_t>(command), data);
        // Numbers above 255 travel in command 31 as its first two data bytes: 523 goes out as 02
        // 0B. The answer must repeat them, a refusal too, and they are cut off so that tests see
        // one layout for both kinds.
        data.insert(data.begin(), {static_cast<std::uint8_t>(command >> 8), static_cast<std::uint8_t>(command)});
        HartReply reply = device.Execute(31, data);
        EXPECT_TRUE(std::equal(data.begin(), data.begin() + 2, reply.data.begin()));
        reply.data.erase(reply.data.begin(), reply.data.begin() + 2);
        return reply;
    }
    std::uint8_t SendForCode(std::int32_t command, Bytes data = {})
    {
        return Send(command, std::move(data)).responseCode;
    }
    std::uint8_t GetStatus() { return Send(0).deviceStatus; }

    // The clock is constructed before the device and outlives it.
    ManualClock clock;
    SimulatedPositioner device;
};
