#pragma once

class IVirtualMemory;

/// Makes ranges, choices and pictures of a data set follow the values that they depend on.
void AttachUpdaters(IVirtualMemory& memory);
