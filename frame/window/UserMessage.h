#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/text/Text.h"

class QWidget;

/// Shows the instance's message to the user and waits for the answer.
Fdt::DefaultButton ShowUserMessage(const Text& message, QWidget* parent);
