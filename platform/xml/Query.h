#pragma once

#include "platform/xml/NodeData.h"

#include <string_view>
#include <vector>

// The query language of `Node::SelectSingleNode` and `Node::SelectNodes`.
//
// A query is a path of steps from the node that it is asked of, and yields nodes in document order, each once:
//
//     /                 from the document, whatever node is asked; from the topmost node where it stands in none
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
// A name without a prefix matches what is written without one, whatever the default namespace. A prefix that the
// document's selection namespaces declare matches by namespace, however the document writes it; any other matches
// as it is written.
//
// There are no functions, no axes by name and no further operators. A query is trusted text of the program: put no
// outside text into one, but compare values in code.

namespace Xml {

/// The first match in document order, or none. Throws a `ComError` that describes what is wrong with the query.
NodeData* SelectFirst(NodeData& context, std::u16string_view query);

/// All matches in document order.
std::vector<NodeData*> SelectAll(NodeData& context, std::u16string_view query);

} // namespace Xml
