#pragma once

#include "platform/text/Text.h"

#include <cstdint>

/// Decides which notifications of a data set a control gets.
class INotificationFilter
{
public:
    virtual ~INotificationFilter() = default;
    virtual bool Accept(std::int32_t parameterId, const Text& controlKey) const = 0;
};
