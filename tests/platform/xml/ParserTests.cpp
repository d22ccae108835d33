#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

std::u16string Repeat(std::u16string_view text, int count)
{
    std::u16string result;
    for (int i = 0; i < count; ++i)
        result += text;
    return result;
}

TEST(ParserTests, SaysWhatIsWrongAndWhere)
{
    const Xml::ParseResult result = Xml::Parse(u"<a>\n  <b>\u00fc\u00fc</c>\r\n</a>");
    EXPECT_FALSE(result.document);
    EXPECT_EQ(result.error.code, 76);
    EXPECT_EQ(result.error.line, 2);
    EXPECT_EQ(result.error.linePosition, 12);
    EXPECT_EQ(result.error.filePosition, 17);
    EXPECT_EQ(result.error.reason, u"Opening and ending tag mismatch: b line 2 and c");
    EXPECT_EQ(result.error.sourceText, u"  <b>\u00fc\u00fc</c>");
    EXPECT_EQ(result.error.url, u"");
}

TEST(ParserTests, RefusesBadText)
{
    using namespace std::literals;
    // Each entity is ten times the one before: a few lines that would fill all memory.
    std::u16string bomb = u"<!DOCTYPE a [<!ENTITY e0 'boom'>";
    for (char16_t digit = u'1'; digit <= u'9'; ++digit) {
        const std::u16string inner{u'&', u'e', static_cast<char16_t>(digit - 1), u';'};
        bomb += u"<!ENTITY e" + std::u16string(1, digit) + u" '" + Repeat(inner, 10) + u"'>";
    }
    const auto repeatLong = [](std::u16string_view begin, std::u16string_view end) {
        const std::u16string longNode = std::u16string(begin) + Repeat(u"0123456789", 10000) + std::u16string(end);
        return u"<!DOCTYPE a [<!ENTITY e '" + longNode + u"'>]><a>" + Repeat(u"&e;", 1000) + u"</a>";
    };

    std::u16string longNames;
    for (int i = 0; i < 1000; ++i)
        longNames += u"<b" + PrintNumber(i) + std::u16string(100, u'b') + u"/>";

    const std::u16string texts[] = {
        u"",
        u" ",
        u"text",
        u"<a>",
        u"<a",
        u"<a/><b/>",
        u"<a b='1' b='2'/>",
        u"<a b=1/>",
        u"<a b='<'/>",
        u"<p:a/>",
        u"<a p:b='1'/>",
        u"<a>&undefined;</a>",
        u"<a>&#0;</a>",
        u"<a>\x01</a>",
        u"<a>\0</a>"s,
        u"<a/>\0<b/>"s,
        u"<a>\xFFFF</a>",
        Repeat(u"<a>", 100000),
        Repeat(u"<a>", 300) + Repeat(u"</a>", 300),
        u"<a b='" + Repeat(u"0123456789", 1100000) + u"'/>",
        bomb + u"]><a>&e9;</a>",
        bomb + u"]><a b='&e9;'/>",
        repeatLong(u"", u""),
        repeatLong(u"<![CDATA[", u"]]>"),
        repeatLong(u"<!--", u"-->"),
        repeatLong(u"<?p ", u"?>"),
        repeatLong(u"<b xmlns=\"", u"\"/>"),
        u"<a xmlns='" + Repeat(u"0123456789", 2000) + u"'>" + longNames + u"</a>",
        u"<!DOCTYPE a [<!ENTITY e '" + longNames + u"'>]><a>" + Repeat(u"&e;", 300) + u"</a>",
        u"<!DOCTYPE a [<!ENTITY e '&f;'><!ENTITY f '&e;'>]><a>&e;</a>",
        u"<!DOCTYPE a [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><a>&e;</a>",
        u"<!DOCTYPE a [<!ENTITY e SYSTEM 'http://127.0.0.1:9/x'>]><a>&e;</a>",
        u"<!DOCTYPE a [<!ENTITY % p SYSTEM 'file:///etc/passwd'>%p;]><a>&e;</a>",
        u"<!DOCTYPE a SYSTEM 'http://127.0.0.1:9/a.dtd'><a>&e;</a>",
    };
    for (const std::u16string& text : texts) {
        const Xml::ParseResult result = Xml::Parse(text);
        EXPECT_FALSE(result.document) << testing::PrintToString(text.substr(0, 100));
        EXPECT_NE(result.error.code, 0);
        EXPECT_FALSE(result.error.reason.empty());
    }
}

class FileParserTests : public testing::Test
{
protected:
    std::filesystem::path Write(const std::string& name, std::string_view bytes)
    {
        m_folder.Write(name, bytes);
        return m_folder.Path() / name;
    }

    const TemporaryFolder m_folder;
};

TEST_F(FileParserTests, ReadsTheEncodingThatTheFileNames)
{
    using namespace std::literals;
    const std::string_view files[] = {
        "<a>\xC3\xBC</a>"sv,
        "\xEF\xBB\xBF<a>\xC3\xBC</a>"sv,
        "<?xml version='1.0' encoding='ISO-8859-1'?><a>\xFC</a>"sv,
        "\xFF\xFE<\0a\0>\0\xFC\0<\0/\0a\0>\0"sv,
    };
    for (const std::string_view bytes : files)
        EXPECT_EQ(Xml::ParseFile(Write("a.xml", bytes)).document.DocumentElement().InnerText(), u"\u00fc");
}

TEST_F(FileParserTests, NamesTheFileThatFails)
{
    for (const std::filesystem::path& path :
         {Write("a.xml", "<a>"), Write("empty.xml", ""), m_folder.Path() / "none.xml", m_folder.Path()}) {
        const Xml::ParseResult result = Xml::ParseFile(path);
        EXPECT_FALSE(result.document);
        EXPECT_FALSE(result.error.reason.empty());
        EXPECT_EQ(result.error.url, path.u16string());
    }
    EXPECT_EQ(Xml::ParseFile(m_folder.Path() / "\xFC.xml").error.url, m_folder / u"\uFFFD.xml") << "no UTF-8";
}

TEST_F(FileParserTests, ReadsEntitiesOnlyFromItsOwnFolderAndOnlyWhenAllowed)
{
    Write("secret.xml", "<s/>");
    Write("part.xml", "<?xml version='1.0' encoding='UTF-8'?><b>\xC3\xBC</b>");
    Write("more.ent", "<!ENTITY m 'more'>");
    const auto own = Write("sub/own.xml", "<a/>");
    const auto good = Write("good.xml", "<!DOCTYPE a [<!ENTITY % x SYSTEM 'more.ent'>%x;<!ENTITY p SYSTEM 'part.xml'>]>"
                                        "<a>&p;&m;</a>");
    const auto bad = Write("sub/bad.xml", "<!DOCTYPE a [<!ENTITY p SYSTEM '../secret.xml'>]><a>&p;</a>");

    EXPECT_FALSE(Xml::ParseFile(good).document);
    EXPECT_EQ(Xml::ParseFile(good, {.resolveLocalEntities = true}).document.DocumentElement().ToXml(),
              u"<a><b>\u00fc</b>more</a>");
    EXPECT_FALSE(Xml::ParseFile(bad, {.resolveLocalEntities = true}).document);
}

} // namespace
