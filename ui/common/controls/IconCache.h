#pragma once

#include "interfaces/ui/DataState.h"

#include <QIcon>
#include <cstdint>

/// The icons of the user interfaces by their numbers, drawn sharp for any screen. An unknown number is a blank icon.
QIcon GetCachedIcon(std::int32_t id);
/// The icon for the state of a value or a view.
QIcon GetStateIcon(DataState state);
