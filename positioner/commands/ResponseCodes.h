#pragma once

#include "device_model/Command.h"

#include <array>

// The device may answer with these codes. Some numbers have another meaning after another command.
namespace ResponseCodes {

using enum ResponseCodeType;

inline constexpr CHARTResponseCode success{0, Success, u"no_command_specific_errors"};
inline constexpr CHARTResponseCode invalidSelection{2, DataEntryError, u"invalid_selection"};
inline constexpr CHARTResponseCode invalidPollingAddress{2, DataEntryError, u"invalid_poll_address_selection"};
inline constexpr CHARTResponseCode valueTooLarge{3, DataEntryError, u"passed_parameter_too_large"};
inline constexpr CHARTResponseCode valueTooSmall{4, DataEntryError, u"passed_parameter_too_small"};
inline constexpr CHARTResponseCode tooFewBytes{5, DataEntryError, u"too_few_data_bytes_recieved"};
inline constexpr CHARTResponseCode deviceSpecificError{6, MiscellaneousError, u"xmtr_specific_command_error"};
inline constexpr CHARTResponseCode writeProtected{7, ModeError, u"in_write_protect_mode"};
inline constexpr CHARTResponseCode updateFailed{8, MiscellaneousWarning, u"update_failure"};
inline constexpr CHARTResponseCode updateInProgress{8, MiscellaneousWarning, u"update_in_progress"};
inline constexpr CHARTResponseCode setToNearestValue{8, DataEntryWarning, u"set_to_nearest_possible_value"};
inline constexpr CHARTResponseCode invalidDate{9, DataEntryError, u"invalid_date_code_detected"};
inline constexpr CHARTResponseCode changeCounterDiffers{9, MiscellaneousError, u"CMD_38_9_Descr"};
inline constexpr CHARTResponseCode wrongCurrentMode{9, ModeError, u"not_in_proper_current_mode"};
inline constexpr CHARTResponseCode invalidStatusMap{9, DataEntryError, u"CMD_524_9_Descr"};
inline constexpr CHARTResponseCode invalidLockCode{10, DataEntryError, u"invalid_lock_code"};
inline constexpr CHARTResponseCode invalidWriteCode{10, DataEntryError, u"invalid_write_device_variable"};
inline constexpr CHARTResponseCode inMultidropMode{11, ModeError, u"in_multidrop_mode"};
inline constexpr CHARTResponseCode cannotLock{11, ModeError, u"cannot_lock_device"};
inline constexpr CHARTResponseCode invalidMode{12, ModeError, u"invalid_mode_selection"};
inline constexpr CHARTResponseCode dynamicVariablesReturned{14, MiscellaneousWarning, u"CMD_9_14_Descr"};
inline constexpr CHARTResponseCode statusDiffers{14, MiscellaneousWarning, u"CMD_48_14_Descr"};
inline constexpr CHARTResponseCode accessRestricted{16, ModeError, u"access_restricted"};
inline constexpr CHARTResponseCode invalidDeviceVariable{17, DataEntryError, u"invalid_device_variable"};
inline constexpr CHARTResponseCode invalidUnits{18, DataEntryError, u"invalid_units"};
inline constexpr CHARTResponseCode deviceVariableNotAllowed{19, DataEntryError, u"device_variable_not_allowed"};
inline constexpr CHARTResponseCode responseTruncated{30, MiscellaneousWarning, u"CMD_9_30_Descr"};
inline constexpr CHARTResponseCode busy{32, ModeError, u"busy"};
inline constexpr CHARTResponseCode delayedResponseInitiated{33, ModeError, u"delayed_response_initiated"};
inline constexpr CHARTResponseCode delayedResponseRunning{34, ModeError, u"delayed_response_running"};
inline constexpr CHARTResponseCode delayedResponseDead{35, ModeError, u"delayed_response_dead"};
inline constexpr CHARTResponseCode delayedResponseConflict{36, ModeError, u"delayed_response_conflict"};

/// Lists the response codes of a command: `Codes<success, accessRestricted, busy>`.
template <const CHARTResponseCode&... Code>
inline constexpr std::array Codes{Code...};

/// Lists the response codes of a command whose answer may come later.
template <const CHARTResponseCode&... Code>
inline constexpr std::array DelayableCodes =
    Codes<Code..., delayedResponseInitiated, delayedResponseRunning, delayedResponseDead, delayedResponseConflict>;

} // namespace ResponseCodes
