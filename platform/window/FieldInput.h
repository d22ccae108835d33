#pragma once

#include <functional>

class QKeyEvent;
class QWidget;

/// Returns whether the key is one of the two Enter keys.
bool IsEnter(const QKeyEvent& event);

/// Runs the handler when the user releases Enter in the field, or leaves it. Opening the field's own menu or list
/// doesn't count. Enter isn't passed on, as it would press the default button of a dialog around the field.
void OnInputEnd(QWidget& field, std::function<void()> handler);

/// Returns whether the user has gone on to another field. He may also look at another tab, message or program, and come
/// back.
bool IsLeftByUser(const QWidget& field);

/// Without this, scrolling a page would change the values under the pointer. A list keeps the focus after a choice.
void LeaveWheelToPage(QWidget& field);
