#pragma once

#include "device_model/IndexStep.h"

#include <array>
#include <bit>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

// The commands of a device: constant tables that read like the pages of its manual.
//
//     constexpr CTransactionItem identity[] = {
//         Constant(254), {691}, {711}, {715, 0xF8}, {693, 0x07},
//     };
//     constexpr CTransactionItem deviceVariable[] = {
//         {721}, {46000, 0, {ValueOf(721), 1}}, {46000, 0xC0, {ValueOf(721), 3}},
//     };
//     constexpr CCommand commands[] = {
//         {0, {{{}, identity}}, identityCodes},
//     };

/// One field of a request or a response: a parameter, an element of an array, or a constant byte.
struct CTransactionItem
{
    /// Where the path starts, when there is one.
    std::int32_t parameterId = 0;
    /// The bits that the value takes in bytes that it shares with its neighbours; 0 when it has bytes of its own.
    std::uint32_t mask = 0;
    IndexPath path{};
    std::optional<std::uint8_t> constant = std::nullopt;

    constexpr bool IsIndexed() const { return !path.IsEmpty(); }
    /// How many bytes the neighbours share at least.
    constexpr std::size_t GetGroupLength() const { return (std::bit_width(mask) + 7) / 8; }
};

/// A fixed byte of a request. The device may answer any other byte in its place.
constexpr CTransactionItem Constant(std::uint8_t value)
{
    return {.constant = value};
}

using TransactionItems = std::span<const CTransactionItem>;

/// How serious a response of the device is.
enum class ResponseCodeType : std::int32_t
{
    Success = 0,
    MiscellaneousWarning = 1,
    DataEntryWarning = 2,
    DataEntryError = 3,
    ModeError = 4,
    ProcessError = 5,
    MiscellaneousError = 6,
};

/// Whether the device has carried out the command nevertheless.
constexpr bool IsWarning(ResponseCodeType type)
{
    return type == ResponseCodeType::MiscellaneousWarning || type == ResponseCodeType::DataEntryWarning;
}

struct CHARTResponseCode
{
    std::uint8_t code;
    ResponseCodeType type;
    /// A text key.
    std::u16string_view description;
};

/// One exchange of a command. The items follow each other as the bytes do.
struct CTransaction
{
    TransactionItems request{};
    TransactionItems response{};
    /// Codes that have another meaning here than in the rest of the command.
    std::span<const CHARTResponseCode> responseCodes{};
};

struct CCommand
{
    std::int32_t number;
    /// By their numbers. Most commands have one, and an empty second.
    std::array<CTransaction, 2> transactions{};
    std::span<const CHARTResponseCode> responseCodes{};
    /// From number 2 on.
    std::span<const CTransaction> furtherTransactions{};

    /// Null when the command has none of this number.
    constexpr const CTransaction* FindTransaction(std::int32_t transactionNumber) const
    {
        const auto index = static_cast<std::size_t>(transactionNumber);
        if (index < transactions.size())
            return &transactions[index];
        const std::size_t further = index - transactions.size();
        return further < furtherTransactions.size() ? &furtherTransactions[further] : nullptr;
    }
    /// Null when the command doesn't know the code.
    constexpr const CHARTResponseCode* FindResponseCode(std::uint8_t code) const { return Find(responseCodes, code); }
    /// The same, but the codes of the transaction take precedence.
    constexpr const CHARTResponseCode* FindResponseCode(std::int32_t transactionNumber, std::uint8_t code) const
    {
        const CTransaction* transaction = FindTransaction(transactionNumber);
        const CHARTResponseCode* found = transaction ? Find(transaction->responseCodes, code) : nullptr;
        return found ? found : FindResponseCode(code);
    }

private:
    static constexpr const CHARTResponseCode* Find(std::span<const CHARTResponseCode> codes, std::uint8_t code)
    {
        for (const CHARTResponseCode& responseCode : codes) {
            if (responseCode.code == code)
                return &responseCode;
        }
        return nullptr;
    }
};
