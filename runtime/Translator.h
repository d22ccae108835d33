#pragma once

namespace Xml {
class Node;
}

/// Inserts language texts into documents.
class CTranslator
{
public:
    /// Replaces every attribute of the node's document that consists of a key in braces by the text for the key.
    static void TranslateAttributeValues(const Xml::Node& node);
};
