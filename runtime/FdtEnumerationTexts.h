#pragma once

#include "interfaces/FdtEnumerations.h"
#include "runtime/Logger.h"

#include <string_view>

// These return the words that FDT documents and settings use for enumerated values. Their letter case matters.

// A value outside its enumeration has an empty text, unless its row in the source file says otherwise.
std::u16string_view CommunicationErrorToString(Fdt::CommunicationError value);
std::u16string_view MessageTypeToString(Fdt::MessageType value);
std::u16string_view MessageButtonsToString(Fdt::MessageButtons value);
std::u16string_view ButtonToString(Fdt::DefaultButton value);
std::u16string_view OperationPhaseToString(Fdt::OperationPhase value);
std::u16string_view UserLevelToString(Fdt::UserLevel value);
std::u16string_view DataSetStateToString(Fdt::DataSetState value);
std::u16string_view FdtVersionToString(Fdt::Version value);
std::u16string_view DeviceGraphicStateToString(Fdt::DeviceGraphicState value);
std::u16string_view DocumentClassificationToString(Fdt::DocumentClassification value);
std::u16string_view CommunicationTypeToString(Fdt::CommunicationType value);
std::u16string_view LevelOfSupportToString(Fdt::LevelOfSupport value);
std::u16string_view ApplicationIdToString(Fdt::ApplicationId value);
std::u16string_view DataTypeToString(Fdt::DataType value);
std::u16string_view StatusFlagToString(Fdt::StatusFlag value);
std::u16string_view LogKindToString(LogKind value);

// These return the value 0 for an unknown word, except that the log gets Error and Csv.
Fdt::OperationPhase StringToOperationPhase(std::u16string_view text);
Fdt::DataSetState StringToDataSetState(std::u16string_view text);
Fdt::UserLevel StringToUserLevel(std::u16string_view text);
Fdt::PressedButton StringToButton(std::u16string_view text);
LogLevel StringToLogLevel(std::u16string_view text);
LogFormat StringToLogFormat(std::u16string_view text);
bool IsLog4NetFormat(std::u16string_view text);
