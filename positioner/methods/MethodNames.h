#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string_view>

/// Names a device method. Buttons and other methods refer to it by this name.
struct MethodName
{
    std::int32_t id;
    std::u16string_view name;
};

// clang-format off
inline constexpr MethodName methodNames[] = {
    {20000, u"fAuto1"},
    {20001, u"fAuto2"},
    {20004, u"fSelfTest"},
    {20005, u"fResetCfgChanged"},
    {20006, u"fPreSP"},
    {20007, u"fRead_Condensed_Status_Map"},
    {20008, u"fReset_Condensed_Status_Map"},
    {20009, u"fSet_ne107_config"},
    {20010, u"SimulationEnable"},
    {20011, u"SimulationDisable"},
    {20013, u"fSetSimDevStatus"},
    {20014, u"fSetSimDevSpecStatus0"},
    {20015, u"fSetSimDevSpecStatus1"},
    {20016, u"fSetSimDevSpecStatus2"},
    {20017, u"fSetSimDevSpecStatus3"},
    {20018, u"fSetSimDevSpecStatus4"},
    {20019, u"fSetSimDevSpecStatus5"},
    {20020, u"fSetExtendedFldDevStatus"},
    {20021, u"fSetStandardizedStatus0"},
    {20022, u"fSetStandardizedStatus1"},
    {20024, u"fTvlHistogram"},
    {20025, u"fTempHistogram"},
    {20027, u"fFullStrokeTime"},
    {20028, u"fNormalStep"},
    {20029, u"fLargeStep"},
    {20030, u"fSmallStep"},
    {20031, u"fReadDiagVariables"},
    {20034, u"fReadLogDataRecord"},
    {20035, u"fFactoryDefault"},
    {20037, u"fTvlAcumReset"},
    {20038, u"fCycleCntReset"},
    {20039, u"fOperCntReset"},
    {20040, u"fFullOpCntReset"},
    {20041, u"fFullClCntReset"},
    {20042, u"fTravelHistogramReset"},
    {20043, u"fTempHistogramReset"},
    {20044, u"fValveTraceTest"},
    {20045, u"fReadPstParm"},
    {20046, u"fReadPstInfo"},
    {20047, u"fReadPstResult"},
    {20048, u"fPstEventLog"},
    {20050, u"fPstBaseLine"},
    {20051, u"fPstNormalTest"},
    {20052, u"fResetWarning"},
    {20054, u"fResetAutoCalibRunning"},
    {20055, u"fResetDiagnosisRunning"},
    {20056, u"fResetCriticalNvmFail"},
    {20057, u"fResetNonCriticalNvmFail"},
    {20058, u"fResetPstFailAlarm"},
    {20059, u"fResetAutoFail"},
    {20060, u"fResetDiagnosisFail"},
    {20062, u"fSpCalib4mA"},
    {20063, u"fSpCalib20mA"},
    {20064, u"return_to_normal"},
    {20065, u"device_master_reset"},
    {20066, u"warning_message"},
    {20067, u"device_self_test"},
    {20068, u"lock_unlock_device"},
};
// clang-format on

/// Finds a method at compile time, so a misspelt name doesn't compile.
consteval const MethodName& FindMethodName(std::u16string_view name)
{
    const auto* const found = std::ranges::find(methodNames, name, &MethodName::name);
    if (found == std::end(methodNames))
        throw "There is no such method";
    return *found;
}
