/*
 * Checks the nesting, attributes, escaping and misuse errors of CXmlBuilder by comparing the XML
 * that results.
 */
#include "platform/com/ComError.h"
#include "runtime/XmlBuilder.h"

#include <gtest/gtest.h>

TEST(XmlBuilderTests, GrowsADocument)
{
    CXmlBuilder builder;
    // No element is open yet, so there is nothing to carry the attribute.
    EXPECT_THROW(builder.SetAttribute(u"a", u"1"), ComError);
    builder.AddElement(u"x");
    builder.AddElementNS(u"y", u"u");
    builder.SetAttribute(u"id", -7);
    builder.CloseElement();
    builder.AddElement(u"z");
    builder.SetText(u"a < b");

    const auto root = Xml::Parse(builder.GetXml()).document.DocumentElement();
    EXPECT_EQ(root.ToXml(), u"<x><y xmlns=\"u\" id=\"-7\"/><z>a &lt; b</z></x>");

    // Only z and x are still open, so the third call is one too many; it must not throw.
    for (int i = 0; i < 3; ++i)
        builder.CloseElement();
    EXPECT_THROW(builder.SetText(u"outside"), ComError);
}

TEST(XmlBuilderTests, GoesOnInAnExistingDocument)
{
    const auto document = Xml::Parse(u"<a><b/></a>").document;
    // The builder starts at b, so c becomes its child, and the change shows in the caller's
    // document.
    CXmlBuilder builder(document, document.SelectSingleNode(u"//b"));
    builder.AddElement(u"c");
    EXPECT_EQ(document.DocumentElement().ToXml(), u"<a><b><c/></b></a>");
}
