/*
 * Translates enumerated values to the words used in FDT documents and log settings, and some of
 * them back. Each enumeration but `Fdt::Version` has one constant table of value and word pairs,
 * and two small templates search it: `TextOf` by value and `ValueOf` by word. The public functions
 * choose the table and the fallback for a failed search, so a new value usually needs just a new
 * row. There is no changing state, and the returned views are empty or point to literals, so they
 * stay valid for the whole program.
 */
#include "runtime/FdtEnumerationTexts.h"

#include <algorithm>
#include <cstddef>

namespace {

// The type of the enumeration is part of the row, so tables can't be mixed up. Searching
// `pressedButtons` for `DefaultButton::Ok` doesn't compile, although both tables contain the word
// "buttonOk".
template <typename Value>
struct Word
{
    Value value;
    std::u16string_view text;
};

// The array is taken by reference so that the compiler deduces its length and a new row needs no
// count to be changed. Without `other`, a value that has no row gives an empty view.
template <typename Value, std::size_t Count>
std::u16string_view TextOf(const Word<Value> (&words)[Count], Value value, std::u16string_view other = {})
{
    // The last argument is a projection: `find` compares `value` with that member of each row, and
    // not with the row as a whole.
    const auto word = std::ranges::find(words, value, &Word<Value>::value);
    return word == std::end(words) ? other : word->text;
}

// The whole word must match, including its letter case. Among the operation phases, "runtime"
// gives `Runtime`, while "Runtime" gives `other`. If two rows had the same word, the first would
// win.
template <typename Value, std::size_t Count>
Value ValueOf(const Word<Value> (&words)[Count], std::u16string_view text, Value other)
{
    const auto word = std::ranges::find(words, text, &Word<Value>::text);
    return word == std::end(words) ? other : word->value;
}

constexpr Word<Fdt::CommunicationError> communicationErrors[] = {
    {Fdt::CommunicationError::Abort, u"abort"},
    {Fdt::CommunicationError::NoConnection, u"noConnection"},
    {Fdt::CommunicationError::InvalidCommunicationReference, u"invalidCommunicationReference"},
    {Fdt::CommunicationError::NotSupportedFeature, u"notSupportedFeature"},
    {Fdt::CommunicationError::Busy, u"busy"},
    {Fdt::CommunicationError::NoParallelServices, u"noParallelServices"},
    {Fdt::CommunicationError::Timeout, u"timeout"},
    {Fdt::CommunicationError::NoPendingRequest, u"noPendingRequest"},
    {Fdt::CommunicationError::DtmSpecific, u"dtmSpecific"},
    {Fdt::CommunicationError::UnknownError, u"unknownError"},
    {Fdt::CommunicationError::SequenceTimeExpired, u"sequenceTimeExpired"},
};

constexpr Word<Fdt::MessageType> messageTypes[] = {
    {Fdt::MessageType::Exclamation, u"messageExclamation"},
    {Fdt::MessageType::Information, u"messageInformation"},
    {Fdt::MessageType::Question, u"messageQuestion"},
    {Fdt::MessageType::Stop, u"messageStop"},
};

constexpr Word<Fdt::MessageButtons> messageButtons[] = {
    {Fdt::MessageButtons::AbortRetryIgnore, u"buttonsAbortRetryIgnore"},
    {Fdt::MessageButtons::Ok, u"buttonsOk"},
    {Fdt::MessageButtons::OkCancel, u"buttonsOkCancel"},
    {Fdt::MessageButtons::RetryCancel, u"buttonsRetryCancel"},
    {Fdt::MessageButtons::YesNo, u"buttonsYesNo"},
    {Fdt::MessageButtons::YesNoCancel, u"buttonsYesNoCancel"},
};

// These words are only written. The words for a pressed button are in a separate table, because
// that enumeration also has `None`.
constexpr Word<Fdt::DefaultButton> defaultButtons[] = {
    {Fdt::DefaultButton::Abort, u"buttonAbort"},   {Fdt::DefaultButton::Retry, u"buttonRetry"},
    {Fdt::DefaultButton::Ignore, u"buttonIgnore"}, {Fdt::DefaultButton::Ok, u"buttonOk"},
    {Fdt::DefaultButton::Cancel, u"buttonCancel"}, {Fdt::DefaultButton::Yes, u"buttonYes"},
    {Fdt::DefaultButton::No, u"buttonNo"},
};

// This table is only read from, by `StringToButton`. Its words must match the ones that arrive, so
// "nobutton" has no capital letter although the others do.
constexpr Word<Fdt::PressedButton> pressedButtons[] = {
    {Fdt::PressedButton::None, u"nobutton"},     {Fdt::PressedButton::Abort, u"buttonAbort"},
    {Fdt::PressedButton::Retry, u"buttonRetry"}, {Fdt::PressedButton::Ignore, u"buttonIgnore"},
    {Fdt::PressedButton::Ok, u"buttonOk"},       {Fdt::PressedButton::Cancel, u"buttonCancel"},
    {Fdt::PressedButton::Yes, u"buttonYes"},     {Fdt::PressedButton::No, u"buttonNo"},
};

// This table serves both directions. Changing a word changes what is written and also what is
// understood: a document that still has the old word would then read as `NotSupported`.
constexpr Word<Fdt::OperationPhase> operationPhases[] = {
    {Fdt::OperationPhase::NotSupported, u"notSupported"},
    {Fdt::OperationPhase::Engineering, u"engineering"},
    {Fdt::OperationPhase::Commissioning, u"commissioning"},
    {Fdt::OperationPhase::Runtime, u"runtime"},
    {Fdt::OperationPhase::Service, u"service"},
};

// This table and the one for data set states below also serve both directions, so their words must
// stay unique for a value to survive being written and read back.
constexpr Word<Fdt::UserLevel> userLevels[] = {
    {Fdt::UserLevel::Observer, u"observer"},
    {Fdt::UserLevel::Operator, u"operator"},
    {Fdt::UserLevel::Maintenance, u"maintenance"},
    {Fdt::UserLevel::PlanningEngineer, u"planningEngineer"},
};

constexpr Word<Fdt::DataSetState> dataSetStates[] = {
    {Fdt::DataSetState::Default, u"default"},
    {Fdt::DataSetState::ValidModified, u"validModified"},
    {Fdt::DataSetState::InvalidModified, u"invalidModified"},
    {Fdt::DataSetState::AllDataLoaded, u"allDataLoaded"},
};

constexpr Word<Fdt::DeviceGraphicState> deviceGraphicStates[] = {
    {Fdt::DeviceGraphicState::Device, u"device"},
    {Fdt::DeviceGraphicState::Diagnosis, u"diagnosis"},
    {Fdt::DeviceGraphicState::Oem, u"oem"},
};

constexpr Word<Fdt::DocumentClassification> documentClassifications[] = {
    {Fdt::DocumentClassification::Help, u"help"},
    {Fdt::DocumentClassification::TechnicalDocumentation, u"technicalDocumentation"},
    {Fdt::DocumentClassification::OrderingInformation, u"orderingInformation"},
    {Fdt::DocumentClassification::Miscellaneous, u"miscellaneous"},
};

constexpr Word<Fdt::CommunicationType> communicationTypes[] = {
    {Fdt::CommunicationType::Supported, u"supported"},
    {Fdt::CommunicationType::Required, u"required"},
};

constexpr Word<Fdt::LevelOfSupport> levelsOfSupport[] = {
    {Fdt::LevelOfSupport::Full, u"full"},
    {Fdt::LevelOfSupport::Partial, u"partial"},
};

// The words begin with "fdt", which the enumerators lack, so a new row needs the prefix written
// out.
constexpr Word<Fdt::ApplicationId> applicationIds[] = {
    {Fdt::ApplicationId::AdjustSetValue, u"fdtAdjustSetValue"},
    {Fdt::ApplicationId::AssetManagement, u"fdtAssetManagement"},
    {Fdt::ApplicationId::AuditTrail, u"fdtAuditTrail"},
    {Fdt::ApplicationId::Configuration, u"fdtConfiguration"},
    {Fdt::ApplicationId::Diagnosis, u"fdtDiagnosis"},
    {Fdt::ApplicationId::Force, u"fdtForce"},
    {Fdt::ApplicationId::Management, u"fdtManagement"},
    {Fdt::ApplicationId::Observe, u"fdtObserve"},
    {Fdt::ApplicationId::OfflineCompare, u"fdtOfflineCompare"},
    {Fdt::ApplicationId::OfflineParameterize, u"fdtOfflineParameterize"},
    {Fdt::ApplicationId::OnlineCompare, u"fdtOnlineCompare"},
    {Fdt::ApplicationId::OnlineParameterize, u"fdtOnlineParameterize"},
    {Fdt::ApplicationId::Identify, u"fdtIdentify"},
    {Fdt::ApplicationId::Calibration, u"fdtCalibration"},
    {Fdt::ApplicationId::MainOperation, u"fdtMainOperation"},
    {Fdt::ApplicationId::NetworkManagement, u"fdtNetworkManagement"},
};

constexpr Word<Fdt::DataType> dataTypes[] = {
    {Fdt::DataType::Byte, u"byte"},
    {Fdt::DataType::Float, u"float"},
    {Fdt::DataType::Double, u"double"},
    {Fdt::DataType::Int, u"int"},
    {Fdt::DataType::Unsigned, u"unsigned"},
    {Fdt::DataType::Enumerator, u"enumerator"},
    {Fdt::DataType::BitEnumerator, u"bitEnumerator"},
    {Fdt::DataType::Index, u"index"},
    {Fdt::DataType::Ascii, u"ascii"},
    {Fdt::DataType::PackedAscii, u"packedAscii"},
    {Fdt::DataType::Password, u"password"},
    {Fdt::DataType::BitString, u"bitString"},
    {Fdt::DataType::HexString, u"hexString"},
    {Fdt::DataType::Date, u"date"},
    {Fdt::DataType::Time, u"time"},
    {Fdt::DataType::DateAndTime, u"dateAndTime"},
    {Fdt::DataType::Duration, u"duration"},
    {Fdt::DataType::Binary, u"binary"},
    {Fdt::DataType::Structured, u"structured"},
    {Fdt::DataType::DtmSpecific, u"dtmSpecific"},
};

constexpr Word<Fdt::StatusFlag> statusFlags[] = {
    {Fdt::StatusFlag::Ok, u"ok"},
    {Fdt::StatusFlag::Warning, u"warning"},
    {Fdt::StatusFlag::Error, u"error"},
    {Fdt::StatusFlag::Invalid, u"invalid"},
};

// The capital letters count here: this kind is "Default", whereas the data set state above is
// "default".
constexpr Word<LogKind> logKinds[] = {
    {LogKind::Default, u"Default"},
    {LogKind::Direct, u"Direct"},
    {LogKind::Communication, u"Communication"},
};

// Only `StringToLogLevel` uses this table, so the words are those expected in settings and not
// ones that are written here.
constexpr Word<LogLevel> logLevels[] = {
    {LogLevel::Error, u"LOG_LEVEL_ERROR"},
    {LogLevel::Warning, u"LOG_LEVEL_WARNING"},
    {LogLevel::Info, u"LOG_LEVEL_INFO"},
    {LogLevel::Trace, u"LOG_LEVEL_TRACE"},
    {LogLevel::LibraryTrace, u"LOG_LEVEL_LIBRARY_TRACE"},
};

constexpr Word<LogFormat> logFormats[] = {
    {LogFormat::Csv, u"LOG_FORMAT_CSV"},
    {LogFormat::Xml, u"LOG_FORMAT_XML"},
};

} // namespace

std::u16string_view CommunicationErrorToString(Fdt::CommunicationError value)
{
    // No fallback is passed, so a value without a row gives an empty text, which the caller can
    // notice.
    return TextOf(communicationErrors, value);
}

std::u16string_view MessageTypeToString(Fdt::MessageType value)
{
    // A value without a row still gives a word from the table, so the result is never empty.
    return TextOf(messageTypes, value, u"messageInformation");
}

std::u16string_view MessageButtonsToString(Fdt::MessageButtons value)
{
    return TextOf(messageButtons, value, u"buttonsOk");
}

std::u16string_view ButtonToString(Fdt::DefaultButton value)
{
    return TextOf(defaultButtons, value);
}

std::u16string_view OperationPhaseToString(Fdt::OperationPhase value)
{
    // The fallback is the word of `NotSupported`, so an unlisted value reads back through
    // `StringToOperationPhase` as `NotSupported`.
    return TextOf(operationPhases, value, u"notSupported");
}

std::u16string_view UserLevelToString(Fdt::UserLevel value)
{
    return TextOf(userLevels, value, u"observer");
}

std::u16string_view DataSetStateToString(Fdt::DataSetState value)
{
    return TextOf(dataSetStates, value, u"default");
}

std::u16string_view FdtVersionToString(Fdt::Version value)
{
    // There is no table for the versions: every value other than `V1_2_1` gives the text for 1.2,
    // even one outside the enumeration.
    return value == Fdt::Version::V1_2_1 ? u"Fdt 1.2.1" : u"Fdt 1.2";
}

std::u16string_view DeviceGraphicStateToString(Fdt::DeviceGraphicState value)
{
    return TextOf(deviceGraphicStates, value);
}

std::u16string_view DocumentClassificationToString(Fdt::DocumentClassification value)
{
    return TextOf(documentClassifications, value);
}

std::u16string_view CommunicationTypeToString(Fdt::CommunicationType value)
{
    return TextOf(communicationTypes, value);
}

std::u16string_view LevelOfSupportToString(Fdt::LevelOfSupport value)
{
    return TextOf(levelsOfSupport, value);
}

std::u16string_view ApplicationIdToString(Fdt::ApplicationId value)
{
    return TextOf(applicationIds, value);
}

std::u16string_view DataTypeToString(Fdt::DataType value)
{
    return TextOf(dataTypes, value);
}

std::u16string_view StatusFlagToString(Fdt::StatusFlag value)
{
    return TextOf(statusFlags, value);
}

std::u16string_view LogKindToString(LogKind value)
{
    return TextOf(logKinds, value, u"Default");
}

Fdt::OperationPhase StringToOperationPhase(std::u16string_view text)
{
    // An unknown word and the word "notSupported" give the same result, so the caller can't tell
    // them apart.
    return ValueOf(operationPhases, text, Fdt::OperationPhase::NotSupported);
}

Fdt::DataSetState StringToDataSetState(std::u16string_view text)
{
    return ValueOf(dataSetStates, text, Fdt::DataSetState::Default);
}

Fdt::UserLevel StringToUserLevel(std::u16string_view text)
{
    // A missing or misspelt level ends as `Observer`, the same level that `UserLevelToString`
    // falls back to.
    return ValueOf(userLevels, text, Fdt::UserLevel::Observer);
}

Fdt::PressedButton StringToButton(std::u16string_view text)
{
    // `None` stands both for "nobutton" and for any word that isn't in the table.
    return ValueOf(pressedButtons, text, Fdt::PressedButton::None);
}

LogLevel StringToLogLevel(std::u16string_view text)
{
    // The full word is needed: "LOG_LEVEL_INFO" gives `Info`, but "INFO" gives `Error`.
    return ValueOf(logLevels, text, LogLevel::Error);
}

LogFormat StringToLogFormat(std::u16string_view text)
{
    return ValueOf(logFormats, text, LogFormat::Csv);
}

bool IsLog4NetFormat(std::u16string_view text)
{
    // This word has no row in `logFormats`, so `StringToLogFormat` would turn it into `Csv`. A
    // caller that must recognise it has to ask here.
    return text == u"LOG4NET";
}
