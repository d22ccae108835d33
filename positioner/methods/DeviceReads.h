#pragma once

#include <cstdint>

class CHARTBuiltInLibrary;

// Reads for methods whose only purpose they are. A refusal ends the method, or old values would pass for new ones.

void Read(CHARTBuiltInLibrary& library, std::int32_t command);
/// The command sends the index, and the device tells what belongs to it.
void ReadSelected(CHARTBuiltInLibrary& library, std::int32_t command, std::int32_t indexId, int index);
