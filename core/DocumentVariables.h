#pragma once

#include "platform/xml/Node.h"

#include <chrono>
#include <cstdint>

class CDocumentation;
class IVirtualMemory;

// These add what a control shows to the open list of a document. Parameters that are missing or invisible are ignored.
// A failure is logged, and what was added before stays. Values that were read before `since` are marked as earlier
// ones.

/// Adds a variable with value, unit and range, or a picture. Leaves out what can't be read from the device.
void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& dataSet, std::int32_t parameterId,
                            std::chrono::sys_seconds since = {});
/// Adds a variable for each bit of the control. Its value is "ON" or "OFF".
void InsertBitEnumBitToDocumentVariable(CDocumentation& document, const IVirtualMemory& dataSet,
                                        std::int32_t parameterId, const Xml::Node& control,
                                        std::chrono::sys_seconds since = {});
