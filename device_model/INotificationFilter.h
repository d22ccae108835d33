#pragma once

#include "platform/text/Text.h"

#include <cstdint>

/// Holds back notifications of a data set.
class INotificationFilter
{
public:
    virtual ~INotificationFilter() = default;
    virtual bool Accept(std::int32_t parameterId, const Text& controlKey) const = 0;
};
