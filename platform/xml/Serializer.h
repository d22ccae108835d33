#pragma once

#include "platform/xml/NodeData.h"

#include <string>

namespace Xml {

/// Returns the node as a text that can be loaded on its own.
std::u16string Serialize(const NodeData& node);

/// Returns all text below the node as one text, without white space around it. For a node with a value, returns that.
std::u16string TextBelow(const NodeData& node);

} // namespace Xml
