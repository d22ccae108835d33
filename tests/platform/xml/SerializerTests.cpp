#include "platform/com/ComError.h"
#include "platform/xml/Document.h"

#include <gtest/gtest.h>

namespace {

struct TextCase
{
    std::u16string_view input;
    std::u16string_view expected;
};

TEST(SerializerTests, WritesDocuments)
{
    constexpr TextCase cases[] = {
        {u"<a/>", u"<a/>\r\n"},
        {u"<a></a>", u"<a/>\r\n"},
        {u"<?xml version='1.0' encoding='UTF-16'?><a/>", u"<?xml version=\"1.0\"?>\r\n<a/>\r\n"},
        {u"\uFEFF<?xml version='1.0' standalone='yes'?><a/>",
         u"<?xml version=\"1.0\" standalone=\"yes\"?>\r\n<a/>\r\n"},
        {u"<a z='1' b=\"2\" y = '3'/>", u"<a z=\"1\" b=\"2\" y=\"3\"/>\r\n"},
        {u"<a b='1' xmlns='u' c=' \" xmlns=' xmlns:p='v' p:d='2'/>",
         u"<a b=\"1\" xmlns=\"u\" c=\" &quot; xmlns=\" xmlns:p=\"v\" p:d=\"2\"/>\r\n"},
        {u"<a>\n  <b> </b>\n  <c> x </c></a>", u"<a><b/><c> x </c></a>\r\n"},
        {u"<a xml:space='preserve'> <b/></a>", u"<a xml:space=\"preserve\"> <b/></a>\r\n"},
        {u"<a b='&lt;&amp;&gt;&quot;&apos;&#10;&#9;&#13;'>&lt;&amp;&gt;&quot;&apos;&#13;</a>",
         u"<a b=\"&lt;&amp;&gt;&quot;'&#10;&#9;&#13;\">&lt;&amp;&gt;\"'&#13;</a>\r\n"},
        {u"<a b='\u00fc\u20ac'>\u00fc\u20ac\U0001F600</a>", u"<a b=\"\u00fc\u20ac\">\u00fc\u20ac\U0001F600</a>\r\n"},
        {u"<!-- 1 --><a><![CDATA[<x>]]><!--2--><?do it?></a><?end?>",
         u"<!-- 1 -->\r\n<a><![CDATA[<x>]]><!--2--><?do it?></a>\r\n<?end?>\r\n"},
        {u"<!DOCTYPE a [<!ENTITY e 'x<b/>&#33;'>]><a c='&e;'>&e;&e;</a>", u""},
        {u"<!DOCTYPE a [<!ENTITY e 'x&#33;'><!ENTITY f '<b y=\"1\" xmlns=\"u\"/>&e;'>]><a c='&e;'>&e;&f;</a>",
         u"<a c=\"x!\">x!<b y=\"1\" xmlns=\"u\"/>x!</a>\r\n"},
    };
    for (const TextCase& one : cases) {
        const Xml::ParseResult result = Xml::Parse(one.input);
        EXPECT_EQ(result.document ? result.document.ToXml() : u"", one.expected)
            << testing::PrintToString(one.input) << testing::PrintToString(result.error.reason);
    }
}

TEST(SerializerTests, GivesASingleNodeTheNamespacesItNeeds)
{
    const Xml::Document document = Xml::Parse(uR"(<F xmlns="d" xmlns:p="v" xmlns:q="w" xmlns:r="r">
        <A q:x="1"><p:B/><B/></A><C xmlns=""><p:D/><E/></C><p:G><H/></p:G><I xmlns:p="other"><p:J/></I></F>)")
                                       .document;
    constexpr TextCase cases[] = {
        {u"//A", u"<A xmlns=\"d\" xmlns:p=\"v\" xmlns:q=\"w\" q:x=\"1\"><p:B/><B/></A>"},
        {u"//p:B", u"<p:B xmlns:p=\"v\"/>"},
        {u"//C", u"<C xmlns:p=\"v\" xmlns=\"\"><p:D/><E/></C>"},
        {u"//E", u"<E/>"},
        {u"//p:G", u"<p:G xmlns=\"d\" xmlns:p=\"v\"><H/></p:G>"},
        {u"//p:J", u"<p:J xmlns:p=\"other\"/>"},
        {u"//@q:x", u"q:x=\"1\""},
    };
    for (const TextCase& one : cases) {
        const Xml::Node node = document.SelectSingleNode(one.input);
        EXPECT_EQ(node.ToXml(), one.expected);
        EXPECT_EQ(!node.IsElement(), !Xml::Parse(node.Clone(true).ToXml()).document);
    }
}

TEST(SerializerTests, DeclaresTheNamespacesOfCreatedNodes)
{
    const Xml::Document document = Xml::Document::Create();
    Xml::Node root = document.CreateElement(u"FDT", u"x-schema:P.xml");
    root.SetAttribute(u"xmlns:fdt", u"x-schema:T.xml");
    root.SetAttribute(u"version", 12);
    Xml::Document(document).AppendChild(root);
    Xml::Node same = root.AppendChild(document.CreateElement(u"Same", u"x-schema:P.xml"));
    same.SetAttribute(u"fdt:tag", u"x");
    same.AppendChild(document.CreateElement(u"fdt:Value")).SetInnerText(u" 1 < 2 ");
    root.AppendChild(document.CreateElement(u"None"));
    EXPECT_EQ(document.ToXml(), u"<FDT xmlns=\"x-schema:P.xml\" xmlns:fdt=\"x-schema:T.xml\" version=\"12\">"
                                u"<Same fdt:tag=\"x\"><fdt:Value> 1 &lt; 2 </fdt:Value></Same>"
                                u"<None xmlns=\"\"/></FDT>\r\n");
    EXPECT_EQ(Xml::Parse(document.ToXml()).document.ToXml(), document.ToXml());
}

TEST(SerializerTests, ReplacesWhatXmlCannotHold)
{
    const Xml::Document document = Xml::Document::Create();
    Xml::Node element = document.CreateElement(u"a");
    using namespace std::literals;
    element.SetAttribute(u"b", u"x\x01\x1F\xFFFF\xD800y\xDC00"sv);
    element.SetAttribute(u"c", u"tag\0\x17rubbish"sv);
    element.SetInnerText(u"\U0001F600\xD83D"sv);
    EXPECT_EQ(element.ToXml(), u"<a b=\"x\uFFFD\uFFFD\uFFFD\uFFFDy\uFFFD\" c=\"tag\">\U0001F600\uFFFD</a>");
    EXPECT_TRUE(Xml::Parse(element.ToXml()).document);

    EXPECT_THROW(document.CreateElement(u"a b"), ComError);
    EXPECT_THROW(document.CreateElement(u"#text"), ComError);
    EXPECT_THROW(element.SetAttribute(u"1", u""), ComError);
    EXPECT_EQ(Xml::Parse(u"<a><![CDATA[x]]></a>").document.ToXml(), u"<a><![CDATA[x]]></a>\r\n");
    Xml::Document data = Xml::Parse(u"<a><![CDATA[x]]></a>").document;
    data.DocumentElement().FirstChild().SetValue(u"1]]>2]]>");
    EXPECT_EQ(Xml::Parse(data.ToXml()).document.DocumentElement().InnerText(), u"1]]>2]]>");
}

} // namespace
