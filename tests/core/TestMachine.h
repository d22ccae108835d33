#pragma once

#include "tests/support/FakeHostSystem.h"

/// In force from the first call to the end of the program: the log stays open so long.
inline FakeHostSystem& TestMachine()
{
    static FakeHostSystem machine;
    return machine;
}
