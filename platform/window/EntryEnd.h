#pragma once

#include <functional>

class QWidget;

/// Runs the handler when the user lets go of Enter in the field, or goes on to another one; a menu or list of the field
/// is no other. Enter is kept from the dialog that the field may stand in, whose default button it would press.
void OnEntryEnd(QWidget& field, std::function<void()> handler);

/// Whoever scrolls a page would otherwise change the values under the pointer.
void TakeWheelOnlyWithFocus(QWidget& field);
