#pragma once

#include "platform/xml/NodeData.h"

#include <string>

namespace Xml {

/// The node as a text that loads on its own.
std::u16string Serialize(const NodeData& node);

/// All text below the node in one, without white space around it; the value of a node that has one.
std::u16string TextBelow(const NodeData& node);

} // namespace Xml
