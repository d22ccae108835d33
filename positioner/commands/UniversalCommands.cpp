#include "positioner/commands/HartItems.h"

namespace {

using namespace ParameterIds;
using namespace ResponseCodes;
using enum DynamicVariable;
using enum Member;

constexpr CTransactionItem identity[] = {
    Constant(254),
    {device_type},
    {request_preambles},
    {universal_revision},
    {transmitter_revision},
    {software_revision},
    {hardware_revision, 0xF8},
    {physical_signaling_code, 0x07},
    {device_flags},
    {device_id},
    {response_preambles},
    {max_num_device_variables},
    {config_change_counter},
    {extended_fld_device_status},
    {manufacturer_id},
    {private_label_distributor},
    {device_profile},
};

constexpr ItemArray<2> UnitsAndValue(DynamicVariable variable)
{
    return {Of(variable, DeviceVariable, Units), Of(variable, DeviceVariable, Value)};
}

constexpr auto primaryVariable = UnitsAndValue(Primary);

constexpr CTransactionItem loopCurrentAndRange[] = {
    Of(Primary, AnalogOutput, LoopCurrent),
    Of(Primary, Scaling, PercentOfRange),
};

constexpr auto dynamicVariables = Join(ItemArray<1>{Of(Primary, AnalogOutput, LoopCurrent)}, UnitsAndValue(Primary),
                                       UnitsAndValue(Secondary), UnitsAndValue(Tertiary), UnitsAndValue(Quaternary));

constexpr CTransactionItem classifications[] = {
    Of(Primary, DeviceVariable, Classification),
    Of(Secondary, DeviceVariable, Classification),
    Of(Tertiary, DeviceVariable, Classification),
    Of(Quaternary, DeviceVariable, Classification),
};

template <std::int32_t Code>
constexpr ItemArray<7> variableWithStatus{
    CTransactionItem{Code},
    OfSelected(Code, Classification),
    OfSelected(Code, Units),
    OfSelected(Code, Value),
    OfSelected(Code, Quality, 0xC0),
    OfSelected(Code, LimitStatus, 0x30),
    OfSelected(Code, FamilyStatus, 0x0F),
};

constexpr auto variablesWithStatus =
    Join(Items<extended_fld_device_status>,                                                      //
         variableWithStatus<device_variable_code_1>, variableWithStatus<device_variable_code_2>, //
         variableWithStatus<device_variable_code_3>, variableWithStatus<device_variable_code_4>, //
         variableWithStatus<device_variable_code_5>, variableWithStatus<device_variable_code_6>, //
         variableWithStatus<device_variable_code_7>, variableWithStatus<device_variable_code_8>, //
         Items<time_stamp>);

constexpr CTransactionItem transducer[] = {
    Of(Primary, DeviceVariable, SerialNumber),     Of(Primary, DeviceVariable, Units),
    Of(Primary, DeviceVariable, UpperSensorLimit), Of(Primary, DeviceVariable, LowerSensorLimit),
    Of(Primary, DeviceVariable, MinimumSpan),
};

constexpr CTransactionItem deviceInformation[] = {
    Of(Primary, AnalogOutput, LoopAlarmCode),
    Of(Primary, Scaling, TransferFunction),
    Of(Primary, Scaling, RangeVariable, Units),
    Of(Primary, Scaling, UpperRangeValue),
    Of(Primary, Scaling, LowerRangeValue),
    Of(Primary, DeviceVariable, Damping),
    {write_protect},
    Constant(250),
    Of(Primary, AnalogOutput, LoopFlags),
};

constexpr CommandDefinition rows[] = {
    Read(0, identity, Codes<success>),
    Read(1, primaryVariable, Codes<success, deviceSpecificError, updateFailed, accessRestricted>),
    Read(2, loopCurrentAndRange, Codes<success, deviceSpecificError, updateFailed, accessRestricted>),
    Read(3, dynamicVariables, Codes<success, deviceSpecificError, updateFailed, accessRestricted>),
    Write(6, Items<polling_address, loop_current_mode>,
          Codes<success, invalidPollingAddress, tooFewBytes, deviceSpecificError, writeProtected, invalidMode,
                accessRestricted, busy>),
    Read(7, Items<polling_address, loop_current_mode>, Codes<success, accessRestricted>),
    Read(8, classifications, Codes<success, accessRestricted>),
    Read(9, ItemRange<device_variable_code_1, device_variable_code_8>, variablesWithStatus,
         Codes<success, invalidSelection, tooFewBytes, deviceSpecificError, updateFailed, dynamicVariablesReturned,
               accessRestricted, responseTruncated>),
    Execute(11, Items<tag>, identity, Codes<success>),
    Read(12, Items<message>, Codes<success, accessRestricted, busy>),
    Read(13, Items<tag, descriptor, date>, Codes<success, accessRestricted, busy>),
    Read(14, transducer, Codes<success, accessRestricted, busy>),
    Read(15, deviceInformation, Codes<success, accessRestricted, busy>),
    Read(16, Items<final_assembly_number>, Codes<success, accessRestricted, busy>),
    Write(17, Items<message>, Codes<success, tooFewBytes, deviceSpecificError, writeProtected, accessRestricted, busy>),
    Write(18, Items<tag, descriptor, date>,
          Codes<success, tooFewBytes, deviceSpecificError, writeProtected, invalidDate, accessRestricted, busy>),
    Write(19, Items<final_assembly_number>,
          Codes<success, tooFewBytes, deviceSpecificError, writeProtected, accessRestricted, busy>),
    Read(20, Items<longTag>, Codes<success, accessRestricted, busy>),
    Execute(21, Items<longTag>, identity, Codes<success>),
    Write(22, Items<longTag>,
          DelayableCodes<success, tooFewBytes, deviceSpecificError, writeProtected, accessRestricted, busy>),
};

} // namespace

constinit const CommandTable universalCommands = rows;
