#pragma once

#include "positioner/ParameterIds.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/commands/ResponseCodes.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <utility>

// What the rows of the command tables are made of.

template <std::size_t Count>
using ItemArray = std::array<CTransactionItem, Count>;

/// Whole parameters, one after the other: `Items<tag, descriptor, date>`.
template <std::int32_t... Ids>
inline constexpr ItemArray<sizeof...(Ids)> Items{CTransactionItem{Ids}...};

/// The same for parameters with consecutive ids.
template <std::int32_t First, std::int32_t Last>
inline constexpr auto ItemRange = []<std::int32_t... Index>(std::integer_sequence<std::int32_t, Index...>)
{
    return Items<(First + Index)...>;
}
(std::make_integer_sequence<std::int32_t, Last - First + 1>());

/// An index, and what it selects from an array.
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

// What the device answers to most of its own commands.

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

/// Returns all that there is.
constexpr CommandDefinition Read(std::int32_t number, TransactionItems response, ResponseCodeList codes = readCodes)
{
    return Read(number, {}, response, codes);
}

/// Is sent its first item, and returns what that selects.
constexpr CommandDefinition ReadSelected(std::int32_t number, TransactionItems response)
{
    return Read(number, response.first(1), response, readSelectedCodes);
}

constexpr CommandDefinition Write(std::int32_t number, TransactionItems request, TransactionItems response,
                                  ResponseCodeList codes)
{
    return {{number, {{{request, response}}}, codes}, {CommandUse::Write}};
}

/// Returns the data that the device has taken.
constexpr CommandDefinition Write(std::int32_t number, TransactionItems items, ResponseCodeList codes = writeCodes)
{
    return Write(number, items, items, codes);
}

constexpr CommandDefinition Execute(std::int32_t number, TransactionItems request, TransactionItems response,
                                    ResponseCodeList codes)
{
    return {{number, {{{request, response}}}, codes}};
}

/// Returns the data that the device has taken.
constexpr CommandDefinition Execute(std::int32_t number, TransactionItems items, ResponseCodeList codes = writeCodes)
{
    return Execute(number, items, items, codes);
}
