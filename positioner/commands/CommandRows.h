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

/// A command that returns all its data.
constexpr CommandDefinition Read(std::int32_t number, TransactionItems response, ResponseCodeList codes = readCodes)
{
    return {{number, {{{{}, response}}}, codes}, {CommandUse::Read}};
}

/// A command that returns what its first item selects, which it is sent.
constexpr CommandDefinition ReadSelected(std::int32_t number, TransactionItems response,
                                         ResponseCodeList codes = readSelectedCodes)
{
    return {{number, {{{response.first(1), response}}}, codes}, {CommandUse::Read}};
}

/// A command that returns the data that the device has taken.
constexpr CommandDefinition Write(std::int32_t number, TransactionItems items, ResponseCodeList codes = writeCodes)
{
    return {{number, {{{items, items}}}, codes}, {CommandUse::Write}};
}

constexpr CommandDefinition Execute(std::int32_t number, TransactionItems items, ResponseCodeList codes = writeCodes)
{
    return {{number, {{{items, items}}}, codes}};
}
