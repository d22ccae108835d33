#include "platform/com/ComError.h"
#include "platform/xml/Document.h"

#include <gtest/gtest.h>

namespace {

Xml::Document Load(std::u16string_view text)
{
    return Xml::Parse(text).document;
}

TEST(NodeTests, KeepsItsDocument)
{
    Xml::Node node = Load(u"<a><b c='1'/></a>").SelectSingleNode(u"//@c");
    EXPECT_EQ(node.Parent().Parent().ToXml(), u"<a><b c=\"1\"/></a>");
    node = node.OwnerDocument();
    EXPECT_EQ(node, node.OwnerDocument());
    EXPECT_EQ(node.ToXml(), u"<a><b c=\"1\"/></a>\r\n");
}

TEST(NodeTests, LivesOnWhenRemoved)
{
    Xml::Node inner;
    {
        Xml::Node root = Load(u"<p:a xmlns:p='u'><p:b><p:c/></p:b><d/></p:a>").DocumentElement();
        const Xml::Node removed = root.RemoveChild(root.FirstChild());
        EXPECT_EQ(root.ToXml(), u"<p:a xmlns:p=\"u\"><d/></p:a>");
        EXPECT_FALSE(root.RemoveChild(removed));
        EXPECT_FALSE(removed.Parent());
        EXPECT_FALSE(removed.NextSibling());
        inner = removed.FirstChild();
    }
    EXPECT_EQ(inner.Parent().ToXml(), u"<p:b xmlns:p=\"u\"><p:c/></p:b>");
    EXPECT_EQ(inner.OwnerDocument().DocumentElement().ToXml(), u"<p:a xmlns:p=\"u\"><d/></p:a>");
}

TEST(NodeTests, MovesBetweenDocuments)
{
    Xml::Node moved;
    Xml::Node left;
    {
        const Xml::Document from = Load(u"<F xmlns:p='u'><p:x><y/></p:x><z/></F>");
        const Xml::Document to = Load(u"<T><first/></T>");
        moved = from.SelectSingleNode(u"//y");
        left = from.SelectSingleNode(u"//z");
        to.DocumentElement().InsertBefore(moved.Parent(), to.DocumentElement().FirstChild());
        EXPECT_EQ(moved.OwnerDocument(), to);
    }
    EXPECT_EQ(left.OwnerDocument().ToXml(), u"<F xmlns:p=\"u\"><z/></F>\r\n");
    EXPECT_EQ(moved.OwnerDocument().ToXml(), u"<T><p:x xmlns:p=\"u\"><y/></p:x><first/></T>\r\n");
}

TEST(NodeTests, ChangesItsChildren)
{
    Xml::Document document = Load(u"<a><b/>text<c/></a>");
    Xml::Node root = document.DocumentElement();
    Xml::Node b = root.FirstChild();
    const Xml::Node c = root.LastChild();
    const Xml::Node added = document.CreateElement(u"new");

    root.InsertBefore(added, b);
    root.InsertBefore(c, added);
    EXPECT_EQ(root.ToXml(), u"<a><c/><new/><b/>text</a>");
    root.InsertBefore(c, c);
    root.AppendChild(c);
    EXPECT_EQ(root.ToXml(), u"<a><new/><b/>text<c/></a>");
    EXPECT_EQ(root.ReplaceChild(c, added), added);
    EXPECT_EQ(root.ToXml(), u"<a><c/><b/>text</a>");
    EXPECT_EQ(root.ReplaceChild(b, c), c);
    EXPECT_EQ(root.ToXml(), u"<a><b/>text</a>");
    root.SetInnerText(u"<");
    EXPECT_EQ(root.ToXml(), u"<a>&lt;</a>");
    EXPECT_FALSE(b.Parent());
    EXPECT_FALSE(root.ReplaceChild(c, b));

    EXPECT_THROW(root.AppendChild(root), ComError);
    EXPECT_THROW(root.AppendChild(document), ComError);
    EXPECT_THROW(root.AppendChild(Xml::Node()), ComError);
    EXPECT_THROW(root.AppendChild(document.CreateAttribute(u"x")), ComError);
    EXPECT_THROW(root.InsertBefore(b, c), ComError);
    EXPECT_THROW(document.AppendChild(b), ComError);
    EXPECT_EQ(document.ReplaceChild(b, root), root);
    b.Parent().ReplaceChild(root, b);
    root.FirstChild().Parent().AppendChild(b);
    EXPECT_THROW(b.AppendChild(root), ComError);
    EXPECT_EQ(document.ToXml(), u"<a>&lt;<b/></a>\r\n");
}

TEST(NodeTests, ChangesItsAttributes)
{
    const Xml::Document document = Load(u"<a x='1' p:y='2' z='3' xmlns:p='u'><b/></a>");
    Xml::Node root = document.DocumentElement();
    root.SetAttribute(u"p:y", u"&");
    root.SetAttribute(u"new", -5);
    EXPECT_EQ(root.ToXml(), u"<a x=\"1\" p:y=\"&amp;\" z=\"3\" xmlns:p=\"u\" new=\"-5\"><b/></a>");

    Xml::Node replacement = document.CreateAttribute(u"x");
    replacement.SetValue(u"first");
    const Xml::Node replaced = root.AttributeAt(0);
    root.SetAttributeNode(replacement);
    EXPECT_TRUE(root.RemoveAttribute(u"z"));
    EXPECT_FALSE(root.RemoveAttribute(u"z"));
    EXPECT_TRUE(root.RemoveAttribute(u"new"));
    EXPECT_EQ(root.ToXml(), u"<a x=\"first\" p:y=\"&amp;\" xmlns:p=\"u\"><b/></a>");
    EXPECT_EQ(replaced.Value(), u"1");
    EXPECT_FALSE(replaced.Parent());

    EXPECT_EQ(root.AttributeCount(), 3u);
    EXPECT_EQ(root.FindAttribute(u"p:y").NamespaceUri(), u"u");
    EXPECT_EQ(root.FindAttribute(u"p:y").BaseName(), u"y");
    EXPECT_EQ(root.FindAttribute(u"p:y").Prefix(), u"p");
    EXPECT_FALSE(root.AttributeAt(3));
    root.FirstChild().SetAttributeNode(root.AttributeAt(1));
    EXPECT_EQ(root.ToXml(), u"<a x=\"first\" xmlns:p=\"u\"><b p:y=\"&amp;\"/></a>");
    EXPECT_THROW(root.Value(), ComError);
    EXPECT_THROW(replacement.SetAttribute(u"x", u""), ComError);
    EXPECT_THROW(Xml::Node().Name(), ComError);
}

TEST(NodeTests, AnswersItsText)
{
    const Xml::Document document = Load(u"<a> one <b>two<!--no--></b><![CDATA[ three ]]></a>");
    EXPECT_EQ(document.DocumentElement().InnerText(), u"one two three");
    EXPECT_EQ(document.NamespaceUris(), std::vector<std::u16string>());
    EXPECT_EQ(Load(u"<a xmlns='u' xmlns:p='v'><b xmlns='u' xmlns:q='w'/></a>").NamespaceUris(),
              (std::vector<std::u16string>{u"u", u"v", u"w"}));
}

// Deeper than any stack could follow node by node.
TEST(NodeTests, MayStandAsDeepAsMemoryAllows)
{
    constexpr int depth = 300000;
    Xml::Document document = Xml::Document::Create();
    Xml::Node node = document;
    for (int i = 0; i < depth; ++i)
        node = node.AppendChild(document.CreateElement(u"a"));
    node.SetAttribute(u"last", u"1");

    const Xml::Node clone = document.DocumentElement().Clone(true);
    EXPECT_EQ(document.SelectNodes(u"//a").size(), static_cast<std::size_t>(depth));
    EXPECT_TRUE(clone.SelectSingleNode(u"//@last"));
    EXPECT_EQ(clone.ToXml(), document.DocumentElement().ToXml());
    const Xml::ParseResult result = Xml::Parse(document.ToXml());
    EXPECT_FALSE(result.document);
    EXPECT_NE(result.error.reason.find(u"depth"), std::u16string::npos);
}

} // namespace
