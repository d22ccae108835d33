#pragma once

#include "platform/xml/NodeData.h"

#include <string_view>
#include <vector>

// `Node::SelectSingleNode` and `Node::SelectNodes` use this query language.
//
// A query is a path of steps that starts at a node. It returns each match once, in document order:
//
//     /                 starts at the document, or at the topmost node when that is in no document
//     //                at any depth below; at the beginning of a query, anywhere in the document
//     .   ..            the node itself, its parent
//     Name   *          children that are elements
//     @name   @*        attributes; declarations of namespaces are found by name only
//     (a | b)           what either path finds, anywhere in a path; without parentheses at the top of a query
//     [...]             keeps the nodes for which the condition holds
//
// A condition is a path that finds something, `path = 'text'`, `path = "text"` or `path = 12` (true when one of the
// nodes found has that value), `not(condition)`, or several joined by `and`. A number alone is a position, and
// positions count from 0 among the nodes that the step finds in one parent.
//
// A name without a prefix matches names that are written without one, whatever the default namespace is. A prefix that
// the document's selection namespaces declare matches by namespace, whatever prefix the document uses. Any other prefix
// must match as it is written.
//
// There are no functions, no named axes and no further operators. Never put text from outside into a query. Compare
// such values in code.

namespace Xml {

/// Returns the first match in document order, or null. Throws a `ComError` that describes what is wrong with the query.
NodeData* SelectFirst(NodeData& context, std::u16string_view query);

/// Returns all matches in document order.
std::vector<NodeData*> SelectAll(NodeData& context, std::u16string_view query);

} // namespace Xml
