#pragma once

#include "interfaces/UserRoles.h"
#include "platform/text/Text.h"

class CDeviceWorker;

/// What the user with these roles prints for a function call of the frame. The worker builds it; this waits for it.
/// Throws a `CBaseException` when the function can't be printed.
Text GetDocumentation(CDeviceWorker& worker, const Text& functionCall, UserRoles roles);
