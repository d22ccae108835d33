#pragma once

#include "device_model/CommandAssembler.h"
#include "device_model/CommonServices.h"
#include "device_model/Parameters.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/VirtualMemory.h"
#include "interfaces/HartAccess.h"
#include "runtime/BaseException.h"
#include "tests/support/Hex.h"

#include <deque>
#include <functional>
#include <gtest/gtest.h>
#include <optional>
#include <vector>

/// A device with values of its own, which commands read and write.
class FakeDevice final : public IHartAccess
{
public:
    FakeDevice() { parameters.SetActiveVirtualMemory(DataSetId::Online); }

    /// The commands as the model has them.
    void AddCommand(const CCommand& command)
    {
        CCommand& mirrored = m_commands.emplace_back(command);
        for (CTransaction& transaction : mirrored.transactions)
            std::swap(transaction.request, transaction.response);
        m_assembler.GetCommandStore().AddCommand(mirrored);
    }

    CValueWrapper& GetValue(std::int32_t id) { return memory.GetPrimitiveParameter(id).GetValueWrapper(); }

    std::vector<std::int32_t> TakeSentCommands() { return std::exchange(sentCommands, {}); }

    bool ObtainOwnership(std::chrono::milliseconds) override
    {
        isOwned = isFree;
        return isFree;
    }
    void ReleaseOwnership() override { isOwned = false; }
    bool IsConnected() const override { return isConnected; }
    void Connect() override { isConnected = true; }
    void Abort() override { isConnected = false; }
    HartResponse DataExchange(std::uint8_t command, std::span<const std::uint8_t> request) override
    {
        EXPECT_TRUE(isOwned && isConnected);
        const bool isExtended = command == 31;
        const std::int32_t number = isExtended ? request[0] << 8 | request[1] : command;
        sentCommands.push_back(number);
        lastRequest = ToHex(request);
        if (react) {
            if (const auto response = react(number))
                return *response;
        }

        const auto received = request.subspan(isExtended ? 2 : 0);
        const CCommandIdentifier identifier{number, FindTransaction(number, received)};
        m_assembler.DisassembleResponse(identifier, received, nullptr);
        std::vector<std::uint8_t> data = m_assembler.AssembleRequest(identifier);
        if (isExtended)
            data.insert(data.begin(), request.begin(), request.begin() + 2);
        return {{.deviceStatus = deviceStatus}, data};
    }

    static HartResponse Refuse(std::uint8_t responseCode) { return {{.value = responseCode}}; }
    [[noreturn]] void LoseConnection()
    {
        isConnected = false;
        throw CBaseException(SourceLocation(u"FakeDevice"), ErrorCode::NoResponse);
    }

    CCommonServices services;
    CParameters parameters;
    CVirtualMemory memory{services, u"Device", DataSetKind::Online};

    /// Answers in place of the device when it answers anything.
    std::function<std::optional<HartResponse>(std::int32_t command)> react;
    std::vector<std::int32_t> sentCommands;
    std::u16string lastRequest;
    std::uint8_t deviceStatus = 0;
    bool isConnected = false;
    /// Whether nobody else talks to it.
    bool isFree = true;
    bool isOwned = false;

private:
    /// The first constants of a request tell the transactions of a command apart.
    std::int32_t FindTransaction(std::int32_t number, std::span<const std::uint8_t> request)
    {
        std::vector<std::uint8_t> constants;
        for (const CTransactionItem& item :
             m_assembler.GetCommandStore().GetCommand(number)->transactions[1].response) {
            if (!item.constant)
                break;
            constants.push_back(*item.constant);
        }
        return !constants.empty() && ToHex(request).starts_with(ToHex(constants)) ? 1 : 0;
    }

    const bool m_isRegistered = parameters.AddVirtualMemory(memory, DataSetId::Online);
    std::deque<CCommand> m_commands;
    CCommandAssembler m_assembler{services, parameters};
};
