#pragma once

#include "platform/xml/Node.h"

#include <cstdint>
#include <functional>

class CoreAccess;
class ITextResource;

/// Makes the core print a report of a page. `fill` adds the data. The user is told of every failure.
void RequestReport(const CoreAccess& core, const ITextResource& texts, std::int32_t viewId,
                   const std::function<void(Xml::Node& report)>& fill);
