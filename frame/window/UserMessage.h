#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/text/Text.h"

class QWidget;

/// Shows the message that an instance has for the user, and waits for the answer.
Fdt::DefaultButton ShowUserMessage(const Text& message, QWidget* parent);
