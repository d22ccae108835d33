#pragma once

#include "frame/LineTime.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "interfaces/HartAccess.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

/// The way to a simulated positioner without a frame. Each exchange takes as long as it does on a real line, and the
/// valve moves meanwhile.
class PositionerAccess final : public IHartAccess
{
public:
    explicit PositionerAccess(SimulatedPositioner& positioner) : m_positioner(&positioner) {}

    /// Somebody plugs the line into another positioner.
    void PlugInto(SimulatedPositioner& positioner)
    {
        m_positioner = &positioner;
        m_isConnected = false;
        m_answersToLose = 0;
    }

    /// The numbers of the commands that the device has seen since the last call.
    std::vector<std::int32_t> TakeCommands() { return std::exchange(m_commands, {}); }

    /// Of the exchanges from now on, those from `first` on lose their answers and the connection. The device has done
    /// what it was told.
    void LoseAnswers(std::size_t first, std::size_t count = 1)
    {
        m_answersUntilLoss = first;
        m_answersToLose = count;
    }
    /// Whether that has happened.
    bool HasLostAnswers() const { return m_answersToLose == 0; }

    /// The device never answers this command.
    std::int32_t unansweredCommand = -1;

    /// As through a fast gateway: exchanges take no time.
    bool isInstant = false;

    /// Before the device gets each request.
    std::function<void()> onExchange = [] {};

    bool ObtainOwnership(std::chrono::milliseconds) override { return true; }
    void ReleaseOwnership() override {}
    bool IsConnected() const override { return m_isConnected; }
    void Disconnect() { m_isConnected = false; }
    void Connect() override { m_isConnected = true; }
    void Abort() override { m_isConnected = false; }

    HartResponse DataExchange(std::uint8_t command, std::span<const std::uint8_t> data) override
    {
        onExchange();
        const bool isExpanded = command == 31 && data.size() >= 2;
        m_commands.push_back(isExpanded ? data[0] << 8 | data[1] : command);

        const HartReply reply = m_positioner->Execute(command, data);
        if (!isInstant)
            GetClock().Sleep(
                std::chrono::round<std::chrono::milliseconds>(GetLineTime(command, data.size(), reply.data.size())));

        if (IsAnswerLost() || m_commands.back() == unansweredCommand) {
            m_isConnected = false;
            throw CBaseException(SourceLocation(u"PositionerAccess"), ErrorCode::NoResponse);
        }
        return {{.deviceStatus = reply.deviceStatus, .value = reply.responseCode},
                {reply.data.begin(), reply.data.end()}};
    }

private:
    bool IsAnswerLost()
    {
        if (m_answersToLose == 0 || m_answersUntilLoss-- > 0)
            return false;
        m_answersUntilLoss = 0;
        --m_answersToLose;
        return true;
    }

    SimulatedPositioner* m_positioner;
    std::vector<std::int32_t> m_commands;
    std::size_t m_answersUntilLoss = 0;
    std::size_t m_answersToLose = 0;
    bool m_isConnected = false;
};
