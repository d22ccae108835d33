#pragma once

class IVirtualMemory;

/// Adds the updaters that adapt ranges, choices and pictures of the data set to its values.
void AttachUpdaters(IVirtualMemory& memory);
