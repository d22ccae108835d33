#pragma once

#include <cstdint>

class CHARTBuiltInLibrary;

// Use these in methods that only read values. If the device refuses, the method ends, so that nobody takes old values
// for new ones.

void Read(CHARTBuiltInLibrary& library, std::int32_t command);
/// Sends the index with the command. The device answers with the values for this index.
void ReadSelected(CHARTBuiltInLibrary& library, std::int32_t command, std::int32_t indexId, int index);
