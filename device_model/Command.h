#pragma once

#include "device_model/IndexStep.h"

#include <array>
#include <bit>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

// The commands of a device are constant tables, which read like the pages of its manual.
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

/// Describes one field of a request or a response: a parameter, an element of an array, or a constant byte.
struct CTransactionItem
{
    /// The path starts at this parameter, if there is a path.
    std::int32_t parameterId = 0;
    /// When the value shares its bytes with its neighbours, these are its bits. The mask is 0 when it has bytes of its
    /// own.
    std::uint32_t mask = 0;
    IndexPath path{};
    std::optional<std::uint8_t> constant = std::nullopt;

    constexpr bool IsIndexed() const { return !path.IsEmpty(); }
    /// Returns how many of the shared bytes the mask covers.
    constexpr std::size_t GetGroupLength() const { return (std::bit_width(mask) + 7) / 8; }
};

/// Makes a fixed byte of a request. The device may answer any other byte in its place.
constexpr CTransactionItem Constant(std::uint8_t value)
{
    return {.constant = value};
}

using TransactionItems = std::span<const CTransactionItem>;

/// Says how serious a response of the device is.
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

/// Returns whether the device has carried out the command in spite of the response code.
constexpr bool IsWarning(ResponseCodeType type)
{
    return type == ResponseCodeType::MiscellaneousWarning || type == ResponseCodeType::DataEntryWarning;
}

struct CHARTResponseCode
{
    std::uint8_t code;
    ResponseCodeType type;
    /// This is a text key.
    std::u16string_view description;
};

/// Describes one exchange of a command. The items are in the order of the bytes.
struct CTransaction
{
    TransactionItems request{};
    TransactionItems response{};
    /// These codes have another meaning here than in the rest of the command.
    std::span<const CHARTResponseCode> responseCodes{};
};

struct CCommand
{
    std::int32_t number;
    /// These are transactions 0 and 1. Most commands have only the first, and the second is empty.
    std::array<CTransaction, 2> transactions{};
    std::span<const CHARTResponseCode> responseCodes{};
    /// These are the transactions from number 2 on.
    std::span<const CTransaction> furtherTransactions{};

    /// Returns null when the command has no transaction of this number.
    constexpr const CTransaction* FindTransaction(std::int32_t transactionNumber) const
    {
        const auto index = static_cast<std::size_t>(transactionNumber);
        if (index < transactions.size())
            return &transactions[index];
        const std::size_t further = index - transactions.size();
        return further < furtherTransactions.size() ? &furtherTransactions[further] : nullptr;
    }
    /// Returns null when the command doesn't know the code.
    constexpr const CHARTResponseCode* FindResponseCode(std::uint8_t code) const { return Find(responseCodes, code); }
    /// Looks among the codes of the transaction first, and then among those of the command.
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
