#pragma once

namespace Xml {
class Node;
}

/// Puts language texts into documents.
class CTranslator
{
public:
    /// Every attribute of the node's document that holds nothing but a key in braces gets the key's text.
    static void TranslateAttributeValues(const Xml::Node& node);
};
