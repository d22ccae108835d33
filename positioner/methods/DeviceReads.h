#pragma once

#include <cstdint>

class CHARTBuiltInLibrary;

// For methods that only read values. A refusal ends the method, as old values must not be taken for new ones.

void Read(CHARTBuiltInLibrary& library, std::int32_t command);
/// Sends the index with the command. The device answers with the values for this index.
void ReadSelected(CHARTBuiltInLibrary& library, std::int32_t command, std::int32_t indexId, int index);
