/*
 * Fixes the numbers behind the FDT enumerations. Each value is written out and each type is 32
 * bits wide, because the numbers cross interfaces and must not shift when an enumerator is added.
 * Most lists start at 0, but CommunicationError, ApplicationId, DataType and StatusFlag start at
 * 1, so a zeroed variable of those types matches no enumerator.
 */
#pragma once

#include <cstdint>

/// FDT documents write these values as fixed words. Controls and methods exchange the numbers.
namespace Fdt {

enum class CommunicationError : std::int32_t
{
    Abort = 1,
    NoConnection = 2,
    InvalidCommunicationReference = 3,
    NotSupportedFeature = 4,
    Busy = 5,
    NoParallelServices = 6,
    Timeout = 7,
    NoPendingRequest = 8,
    DtmSpecific = 9,
    UnknownError = 10,
    SequenceTimeExpired = 11,
};

enum class MessageType : std::int32_t
{
    Exclamation = 0,
    Information = 1,
    Question = 2,
    Stop = 3,
};

// Each number stands for a whole set of buttons, not for one button. OkCancel is 2, while its
// buttons are 3 and 4 in DefaultButton.
enum class MessageButtons : std::int32_t
{
    AbortRetryIgnore = 0,
    Ok = 1,
    OkCancel = 2,
    RetryCancel = 3,
    YesNo = 4,
    YesNoCancel = 5,
};

/// Names the button that a message preselects.
enum class DefaultButton : std::int32_t
{
    Abort = 0,
    Retry = 1,
    Ignore = 2,
    Ok = 3,
    Cancel = 4,
    Yes = 5,
    No = 6,
};

/// Names the button that the user has pressed. The numbers are one higher than those of `DefaultButton`.
enum class PressedButton : std::int32_t
{
    // None takes the 0 and moves the others up by one. Casting between the two button types would
    // therefore turn a pressed Retry, 2, into the default button Ignore.
    None = 0,
    Abort = 1,
    Retry = 2,
    Ignore = 3,
    Ok = 4,
    Cancel = 5,
    Yes = 6,
    No = 7,
};

enum class OperationPhase : std::int32_t
{
    NotSupported = 0,
    Engineering = 1,
    Commissioning = 2,
    Runtime = 3,
    Service = 4,
};

enum class UserLevel : std::int32_t
{
    Observer = 0,
    Operator = 1,
    Maintenance = 2,
    PlanningEngineer = 3,
};

enum class DataSetState : std::int32_t
{
    Default = 0,
    ValidModified = 1,
    InvalidModified = 2,
    AllDataLoaded = 3,
};

/// Names the version of the standard that the frame follows.
enum class Version : std::int32_t
{
    // The older version has the lower number, so versions can be compared with < and >=.
    V1_2 = 0,
    V1_2_1 = 1,
};

// Diagnosis is 1 here but 5 in ApplicationId, so the numbers can't be exchanged between the types.
enum class DeviceGraphicState : std::int32_t
{
    Device = 0,
    Diagnosis = 1,
    Oem = 2,
};

enum class DocumentClassification : std::int32_t
{
    Help = 0,
    TechnicalDocumentation = 1,
    OrderingInformation = 2,
    Miscellaneous = 3,
};

enum class CommunicationType : std::int32_t
{
    Supported = 0,
    Required = 1,
};

enum class LevelOfSupport : std::int32_t
{
    Full = 0,
    Partial = 1,
};

enum class ApplicationId : std::int32_t
{
    AdjustSetValue = 1,
    AssetManagement = 2,
    AuditTrail = 3,
    Configuration = 4,
    Diagnosis = 5,
    Force = 6,
    Management = 7,
    Observe = 8,
    OfflineCompare = 9,
    OfflineParameterize = 10,
    OnlineCompare = 11,
    OnlineParameterize = 12,
    Identify = 13,
    Calibration = 14,
    MainOperation = 15,
    NetworkManagement = 16,
};

enum class DataType : std::int32_t
{
    Byte = 1,
    Float = 2,
    Double = 3,
    Int = 4,
    Unsigned = 5,
    Enumerator = 6,
    BitEnumerator = 7,
    Index = 8,
    Ascii = 9,
    PackedAscii = 10,
    Password = 11,
    BitString = 12,
    HexString = 13,
    Date = 14,
    Time = 15,
    DateAndTime = 16,
    Duration = 17,
    Binary = 18,
    Structured = 19,
    // CommunicationError has an enumerator of the same name with the number 9.
    DtmSpecific = 20,
};

// These are consecutive numbers, not bits. Combining Ok, 1, with Warning, 2, would give 3, which
// is Error.
enum class StatusFlag : std::int32_t
{
    Ok = 1,
    Warning = 2,
    Error = 3,
    Invalid = 4,
};

} // namespace Fdt
