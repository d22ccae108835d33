#pragma once

#include <cstdint>

/// Methods at a library boundary return this. Negative values are failures.
using HRESULT = std::int32_t;

constexpr HRESULT MakeResult(std::uint32_t bits)
{
    return static_cast<HRESULT>(bits);
}

constexpr HRESULT S_OK = 0;
constexpr HRESULT S_FALSE = 1;
constexpr HRESULT E_NOTIMPL = MakeResult(0x80004001);
constexpr HRESULT E_NOINTERFACE = MakeResult(0x80004002);
constexpr HRESULT E_POINTER = MakeResult(0x80004003);
constexpr HRESULT E_ABORT = MakeResult(0x80004004);
constexpr HRESULT E_FAIL = MakeResult(0x80004005);
constexpr HRESULT E_UNEXPECTED = MakeResult(0x8000FFFF);
constexpr HRESULT E_ACCESSDENIED = MakeResult(0x80070005);
constexpr HRESULT E_OUTOFMEMORY = MakeResult(0x8007000E);
constexpr HRESULT E_INVALIDARG = MakeResult(0x80070057);
constexpr HRESULT RPC_E_DISCONNECTED = MakeResult(0x80010108);
constexpr HRESULT RPC_E_WRONG_THREAD = MakeResult(0x8001010E);
constexpr HRESULT CLASS_E_NOAGGREGATION = MakeResult(0x80040110);
constexpr HRESULT CLASS_E_CLASSNOTAVAILABLE = MakeResult(0x80040111);
constexpr HRESULT REGDB_E_CLASSNOTREG = MakeResult(0x80040154);
constexpr HRESULT CO_E_NOTINITIALIZED = MakeResult(0x800401F0);
constexpr HRESULT CO_E_CLASSSTRING = MakeResult(0x800401F3);
constexpr HRESULT CO_E_DLLNOTFOUND = MakeResult(0x800401F8);
constexpr HRESULT CO_E_ERRORINDLL = MakeResult(0x800401F9);
constexpr HRESULT DISP_E_TYPEMISMATCH = MakeResult(0x80020005);
constexpr HRESULT DISP_E_OVERFLOW = MakeResult(0x8002000A);

constexpr bool Succeeded(HRESULT result)
{
    return result >= 0;
}
constexpr bool Failed(HRESULT result)
{
    return result < 0;
}

/// Interfaces and streams use this for truth values. Only -1 is true.
using VariantBool = std::int16_t;
constexpr VariantBool VARIANT_TRUE = -1;
constexpr VariantBool VARIANT_FALSE = 0;

constexpr VariantBool ToVariantBool(bool value)
{
    return value ? VARIANT_TRUE : VARIANT_FALSE;
}
constexpr bool IsTrue(VariantBool value)
{
    return value == VARIANT_TRUE;
}
