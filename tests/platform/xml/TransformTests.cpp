#include "platform/com/ComError.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

Xml::Document Load(std::u16string_view text)
{
    return Xml::Parse(text).document;
}

Xml::Document Stylesheet(std::u16string_view content)
{
    return Load(u"<xsl:stylesheet version='1.0' xmlns:xsl='http://www.w3.org/1999/XSL/Transform'>" +
                std::u16string(content) + u"</xsl:stylesheet>");
}

TEST(TransformTests, MakesADocument)
{
    const Xml::Document stylesheet = Stylesheet(u"<xsl:output method='xml' indent='yes'/>"
                                                u"<xsl:template match='@*|node()'><xsl:copy><xsl:apply-templates "
                                                u"select='@*|node()'/></xsl:copy></xsl:template>");
    const Xml::Document source = Load(u"<a><entry n='\u00fc'><text>1 &lt; 2</text><none/></entry></a>");
    EXPECT_EQ(Xml::Transform(source.DocumentElement().FirstChild(), stylesheet).ToXml(),
              u"<entry n=\"\u00fc\">\n  <text>1 &lt; 2</text>\n  <none/>\n</entry>\r\n");
}

TEST(TransformTests, MakesAText)
{
    const Xml::Document stylesheet = Stylesheet(
        u"<xsl:output method='html' encoding='UTF-16' indent='no'/><xsl:template match='/'>"
        u"<html><body><xsl:value-of select='//@n'/><xsl:text> </xsl:text><br/></body></html></xsl:template>");
    EXPECT_EQ(Xml::TransformToText(Load(u"<a n='\u00fc'/>"), stylesheet), "<html><body>\xC3\xBC <br></body></html>\n");
}

TEST(Transform, ParametersAreTexts)
{
    const Xml::Document stylesheet =
        Stylesheet(u"<xsl:output method='text'/><xsl:param name='tag'/>"
                   u"<xsl:template match='/'><xsl:value-of select='$tag'/></xsl:template>");
    for (const std::u16string_view tag : {u"FV-101", u"//a", u"\"'&<"})
        EXPECT_EQ(Xml::TransformToText(Load(u"<a>no</a>"), stylesheet, {{u"tag", std::u16string(tag)}}), ToUtf8(tag));
}

std::u16string FailureOf(const Xml::Document& stylesheet)
{
    try {
        Xml::TransformToText(Load(u"<a/>"), stylesheet);
    } catch (const ComError& error) {
        return error.Description().ToString();
    }
    return {};
}

TEST(TransformTests, SaysWhyItFails)
{
    const auto withTemplate = [](std::u16string_view body) {
        return Stylesheet(u"<xsl:template match='/' name='t'>" + std::u16string(body) + u"</xsl:template>");
    };
    const std::pair<Xml::Document, std::u16string_view> cases[] = {
        {Load(u"<a/>"), u"document is not a stylesheet"},
        {Stylesheet(u"<xsl:template/>"), u"need to specify match or name"},
        {withTemplate(u"<xsl:value-of select='1+'/>"), u"'1+'"},
        {withTemplate(u"<xsl:message terminate='yes'>stop here</xsl:message>"), u"stop here"},
        {withTemplate(u"<xsl:call-template name='t'/>"), u"infinite template recursion"},
    };
    for (const auto& [stylesheet, reason] : cases)
        EXPECT_NE(FailureOf(stylesheet).find(reason), std::u16string::npos) << testing::PrintToString(reason);
    EXPECT_THROW(Xml::Transform(Load(u"<a/>"), withTemplate(u"text")), ComError);
    EXPECT_THROW(Xml::Transform(Load(u"<a/>"), Xml::Document()), ComError);
}

TEST(TransformTests, TouchesNoFile)
{
    const TemporaryFolder folder;
    const std::u16string secret = folder / u"secret.xml";
    const std::u16string output = folder / u"output.xml";
    folder.Write("secret.xml", "<secret>42</secret>");

    const std::u16string attempts[] = {
        u"<xsl:include href='" + secret + u"'/>",
        u"<xsl:import href='" + secret + u"'/>",
        u"<xsl:template match='/'><xsl:value-of select=\"document('" + secret + u"')\"/></xsl:template>",
        u"<xsl:template match='/'><xsl:document href='" + output + u"'>x</xsl:document></xsl:template>",
        u"<xsl:template match='/'><xsl:value-of select=\"document('http://127.0.0.1:9/x')\"/></xsl:template>",
    };
    for (const std::u16string& attempt : attempts)
        EXPECT_NE(FailureOf(Stylesheet(attempt)), u"") << testing::PrintToString(attempt);
    EXPECT_FALSE(FileExists(output));
}

} // namespace
