#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/text/Text.h"

#include <QMessageBox>

/// Shows the instance's message to the user and waits for the answer.
Fdt::DefaultButton ShowUserMessage(const Text& message, QWidget* parent);

/// Asks the user a question of the frame.
QMessageBox::StandardButton AskUser(const QString& question, QMessageBox::StandardButtons buttons,
                                    QMessageBox::StandardButton defaultButton, QWidget& window);
