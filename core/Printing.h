#pragma once

#include "interfaces/UserRoles.h"
#include "platform/text/Text.h"

class CDeviceWorker;

/// Returns the document that is printed for a function call of the frame and a user with these roles. Waits until the
/// worker has built it. Throws a `CBaseException` when the function can't be printed.
Text GetDocumentation(CDeviceWorker& worker, const Text& functionCall, UserRoles roles);
