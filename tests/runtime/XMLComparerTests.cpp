/*
 * Compares pairs of small documents from a table and prints both texts when a result is not the
 * expected one.
 */
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/XMLComparer.h"

#include <gtest/gtest.h>

TEST(XMLComparerTests, ComparesAttributesWhateverTheirOrder)
{
    // The order of attributes and siblings does not matter, but repeats and depth do. Elements
    // without attributes do not count, so the root may be r or s until it has one. Texts, comments
    // and namespace declarations are passed over.
    struct
    {
        const char16_t* xml;
        const char16_t* other;
        bool areEqual;
    } const cases[] = {
        {u"<r a='1' b='2'><c d='3'/><e f='4'/></r>", u"<r b='2' a='1'><e f='4'/><c d='3'/></r>", true},
        {u"<r><c d='3'/></r>", u"<r><c d='4'/></r>", false},
        {u"<r><c d='3'/></r>", u"<r><e d='3'/></r>", false},
        {u"<r><c d='3'/></r>", u"<s><c d='3'/></s>", true},
        {u"<r a='1'/>", u"<s a='1'/>", false},
        {u"<r xmlns='u' xmlns:p='v'>text<!-- note --><c/></r>", u"<r/>", true},
        {u"<r><c d='3'/><c d='3'/></r>", u"<r><c d='3'/></r>", false},
        {u"<r><c><e f='1'/></c></r>", u"<r><c/><e f='1'/></r>", false},
    };
    for (const auto& c : cases) {
        const auto document = Xml::Parse(c.xml).document;
        const auto other = Xml::Parse(c.other).document;
        EXPECT_EQ(CXMLComparer::Compare(document.DocumentElement(), other.DocumentElement()), c.areEqual)
            << ToUtf8(c.xml) << ToUtf8(c.other);
    }
}
