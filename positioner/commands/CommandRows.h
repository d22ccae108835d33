#pragma once

#include "positioner/ParameterIds.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/commands/ResponseCodes.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <utility>

// The rows of the command tables are made of these.

template <std::size_t Count>
using ItemArray = std::array<CTransactionItem, Count>;

/// Lists whole parameters, one after the other: `Items<tag, descriptor, date>`.
template <std::int32_t... Ids>
inline constexpr ItemArray<sizeof...(Ids)> Items{CTransactionItem{Ids}...};

/// Lists parameters with consecutive ids.
template <std::int32_t First, std::int32_t Last>
inline constexpr auto ItemRange = []<std::int32_t... Index>(std::integer_sequence<std::int32_t, Index...>)
{
    return Items<(First + Index)...>;
}
(std::make_integer_sequence<std::int32_t, Last - First + 1>());

/// Lists an index, and the element that it selects from an array.
template <std::int32_t Index, std::int32_t Array>
inline constexpr ItemArray<2> IndexAndElement{CTransactionItem{Index}, {Array, 0, {ValueOf(Index)}}};

template <std::size_t... Counts>
constexpr auto Join(const ItemArray<Counts>&... lists)
{
    ItemArray<(Counts + ...)> all;
    auto end = all.begin();
    ((end = std::ranges::copy(lists, end).out), ...);
    return all;
}

using ResponseCodeList = std::span<const CHARTResponseCode>;

// The device answers most of its own commands with these codes.

inline constexpr ResponseCodeList readCodes =
    ResponseCodes::Codes<ResponseCodes::success, ResponseCodes::accessRestricted, ResponseCodes::busy>;
inline constexpr ResponseCodeList readSelectedCodes =
    ResponseCodes::Codes<ResponseCodes::success, ResponseCodes::invalidSelection, ResponseCodes::tooFewBytes,
                         ResponseCodes::accessRestricted>;
inline constexpr ResponseCodeList writeCodes =
    ResponseCodes::Codes<ResponseCodes::success, ResponseCodes::invalidSelection, ResponseCodes::valueTooLarge,
                         ResponseCodes::valueTooSmall, ResponseCodes::tooFewBytes, ResponseCodes::writeProtected,
                         ResponseCodes::accessRestricted, ResponseCodes::busy>;

constexpr CommandDefinition Read(std::int32_t number, TransactionItems request, TransactionItems response,
                                 ResponseCodeList codes)
{
    return {{number, {{{request, response}}}, codes}, {CommandUse::Read}};
}

/// Makes a command that reads everything at once, so that its request is empty.
constexpr CommandDefinition Read(std::int32_t number, TransactionItems response, ResponseCodeList codes = readCodes)
{
    return Read(number, {}, response, codes);
}

/// Makes a command whose request carries an index. The response repeats the index, followed by the values that it
/// selects.
constexpr CommandDefinition ReadSelected(std::int32_t number, TransactionItems response)
{
    return Read(number, response.first(1), response, readSelectedCodes);
}

constexpr CommandDefinition Write(std::int32_t number, TransactionItems request, TransactionItems response,
                                  ResponseCodeList codes)
{
    return {{number, {{{request, response}}}, codes}, {CommandUse::Write}};
}

/// Makes a command that writes the items. The device answers with the values that it has accepted.
constexpr CommandDefinition Write(std::int32_t number, TransactionItems items, ResponseCodeList codes = writeCodes)
{
    return Write(number, items, items, codes);
}

constexpr CommandDefinition Execute(std::int32_t number, TransactionItems request, TransactionItems response,
                                    ResponseCodeList codes)
{
    return {{number, {{{request, response}}}, codes}};
}

/// Makes a command for device methods and services. The device answers with the values that it has accepted.
constexpr CommandDefinition Execute(std::int32_t number, TransactionItems items, ResponseCodeList codes = writeCodes)
{
    return Execute(number, items, items, codes);
}
