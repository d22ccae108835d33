#pragma once

#include "platform/text/Text.h"

/// Tells the user why a step has failed. Call it inside `catch (...)`.
Text GetReasonOfFailure();
