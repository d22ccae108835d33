#include "positioner/commands/HartItems.h"

namespace {

using namespace ParameterIds;
using namespace ResponseCodes;
using enum Member;

template <std::int32_t Code>
constexpr ItemArray<3> variable{CTransactionItem{Code}, OfSelected(Code, Units), OfSelected(Code, Value)};

constexpr auto variables = Join(variable<device_variable_code_1>, variable<device_variable_code_2>,
                                variable<device_variable_code_3>, variable<device_variable_code_4>);

constexpr CTransactionItem fixedCurrent[] = {Of(DynamicVariable::Primary, AnalogOutput, LoopCurrent)};
constexpr CTransactionItem transferFunction[] = {Of(DynamicVariable::Primary, Scaling, TransferFunction)};

constexpr auto additionalStatus =
    Join(ItemRange<device_specific_status_0, device_specific_status_5>, Items<extended_fld_device_status>,
         ItemArray<1>{Constant(0)}, Items<standardized_status_0, standardized_status_1>);

constexpr CTransactionItem variableToWrite[] = {
    {device_variable_code},
    OfSelected(device_variable_code, Simulation),
    OfSelected(device_variable_code, Units),
    OfSelected(device_variable_code, Value),
    OfSelected(device_variable_code, Quality, 0xC0),
    OfSelected(device_variable_code, LimitStatus, 0x30),
    OfSelected(device_variable_code, FamilyStatus, 0x0F),
};

constexpr ResponseCodeList trimCodes = Codes<success, valueTooLarge, valueTooSmall, tooFewBytes, deviceSpecificError,
                                             writeProtected, wrongCurrentMode, inMultidropMode, accessRestricted, busy>;
constexpr ResponseCodeList selectionCodes =
    Codes<success, invalidSelection, tooFewBytes, deviceSpecificError, writeProtected, accessRestricted, busy>;

constexpr CommandDefinition rows[] = {
    Read(33, ItemRange<device_variable_code_1, device_variable_code_4>, variables,
         Codes<success, invalidSelection, tooFewBytes, deviceSpecificError, updateFailed, accessRestricted>),
    {{38,
      {{{{}, Items<config_change_counter>}, {Items<config_change_counter>, Items<config_change_counter>}}},
      Codes<success, tooFewBytes, deviceSpecificError, writeProtected, changeCounterDiffers, accessRestricted>}},
    Execute(40, Items<loopCurrent>, fixedCurrent,
            Codes<success, valueTooLarge, valueTooSmall, tooFewBytes, deviceSpecificError, writeProtected,
                  inMultidropMode, accessRestricted, busy>),
    Execute(41, {}, Codes<success, deviceSpecificError, accessRestricted, busy>),
    Execute(42, {}, Codes<success, deviceSpecificError, accessRestricted, busy>),
    Execute(45, Items<loopCurrent>, fixedCurrent, trimCodes),
    Execute(46, Items<loopCurrent>, fixedCurrent, trimCodes),
    Write(47, Items<transfer_function>, transferFunction, selectionCodes),
    // The second transaction sends back the status that was read, so that the device may reset it.
    {{48,
      {{{{}, additionalStatus}, {additionalStatus, additionalStatus}}},
      Codes<success, tooFewBytes, deviceSpecificError, updateInProgress, statusDiffers, accessRestricted>},
     {CommandUse::Read}},
    Read(50, ItemRange<primary_variable_code, quaternary_variable_code>,
         Codes<success, deviceSpecificError, accessRestricted>),
    Write(51, ItemRange<primary_variable_code, quaternary_variable_code>, selectionCodes),
    Write(59, Items<response_preambles>,
          Codes<success, valueTooLarge, valueTooSmall, tooFewBytes, deviceSpecificError, writeProtected,
                setToNearestValue, accessRestricted, busy>),
    Execute(
        71, Items<lock_device_code>,
        DelayableCodes<success, tooFewBytes, deviceSpecificError, invalidLockCode, cannotLock, accessRestricted, busy>),
    Read(76, Items<lock_device_status_code>, Codes<success, deviceSpecificError, accessRestricted, busy>),
    Write(79, variableToWrite,
          DelayableCodes<success, invalidSelection, tooFewBytes, deviceSpecificError, writeProtected, invalidWriteCode,
                         accessRestricted, invalidDeviceVariable, invalidUnits, deviceVariableNotAllowed, busy>),
    Read(95, Items<STX_count, ACK_count, BACK_count>, Codes<success, deviceSpecificError>),
};

} // namespace

constinit const CommandTable commonPracticeCommands = rows;
