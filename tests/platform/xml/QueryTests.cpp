#include "platform/com/ComError.h"
#include "platform/xml/Document.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

// The letters tell the nodes apart: each element's attribute "i" is its place in the document.
constexpr std::u16string_view Plain = uR"(
    <a i="0"><b i="1" k="v" n="07"><b i="2"><c i="3">text</c></b><c i="4" k="w"/></b>
    <d i="5"><b i="6"/><b i="7" k="v"/><b i="8" k=""/></d>
    <d i="9" k="v"><e i="10" x='it"s'> 12 </e></d></a>)";

constexpr std::u16string_view Named = uR"(
    <FDT xmlns="x-schema:Parameter.xml" xmlns:fdt="x-schema:Types.xml" i="0">
    <Device i="1" fdt:tag="T"><fdt:Value i="2"/><Value i="3" tag="U"/></Device>
    <other:Device xmlns:other="x-schema:Parameter.xml" i="4"/></FDT>)";

constexpr std::u16string_view Prefixes = u"xmlns:par='x-schema:Parameter.xml' xmlns:t='x-schema:Types.xml' ";

struct QueryCase
{
    std::u16string_view document;
    std::u16string_view context;
    std::u16string_view query;
    /// The places of the elements found, or the values of the attributes.
    std::u16string_view expected;
};

constexpr QueryCase Cases[] = {
    // Steps
    {Plain, u"/", u"/a", u"0"},
    {Plain, u"/", u"/b", u""},
    {Plain, u"//d", u"/a/d", u"5 9"},
    {Plain, u"/", u"//b", u"1 2 6 7 8"},
    {Plain, u"//d", u"b", u"6 7 8"},
    {Plain, u"//d", u"./b", u"6 7 8"},
    {Plain, u"//d", u".//b", u"6 7 8"},
    {Plain, u"/a", u".", u"0"},
    {Plain, u"//c", u"..", u"2"},
    {Plain, u"//c", u"../../@k", u"v"},
    {Plain, u"/a", u"./*", u"1 5 9"},
    {Plain, u"/a", u"*/*", u"2 4 6 7 8 10"},
    {Plain, u"/", u"/..", u""},
    {Plain, u"/", u" // d / b ", u"6 7 8"},
    // Document order and no repetition where steps overlap
    {Plain, u"/", u"//b//c", u"3 4"},
    {Plain, u"/", u"//b/c", u"3 4"},
    {Plain, u"/", u"//b/..", u"0 1 5"},
    {Plain, u"/", u"//c/../@i", u"1 2"},
    // Attributes
    {Plain, u"//e", u"./@i", u"10"},
    {Plain, u"//e", u"@missing", u""},
    {Plain, u"//b", u"@*", u"1 v 07"},
    {Plain, u"//b", u"*/@k", u"w"},
    {Plain, u"//b", u".//@i", u"1 2 3 4"},
    {Plain, u"/", u"//@k", u"v w v  v"},
    {Named, u"/FDT", u"@*", u"0"},
    {Named, u"/FDT", u"@xmlns", u"x-schema:Parameter.xml"},
    {Named, u"/FDT", u"@xmlns:fdt", u"x-schema:Types.xml"},
    // Conditions
    {Plain, u"/", u"//b[@k='v']", u"1 7"},
    {Plain, u"/", u"//b[@k=\"v\"]/@i", u"1 7"},
    {Plain, u"/", u"//b[@n=7]", u"1"},
    {Plain, u"/", u"//b[@n='7']", u""},
    {Plain, u"/", u"//b[@k]", u"1 7 8"},
    {Plain, u"/", u"//b[not(@k)]", u"2 6"},
    {Plain, u"/", u"//*[not(*)]", u"3 4 6 7 8 10"},
    {Plain, u"/", u"//d[b/@k='v']", u"5"},
    {Plain, u"/", u"//d[b and @k]", u""},
    {Plain, u"/", u"//d[b and not(@k) and b/@i=6]", u"5"},
    {Plain, u"/", u"//d[e=12]", u"9"},
    {Plain, u"/", u"//d[e='12']/e", u"10"},
    {Plain, u"/", u"//*[@x='it\"s']", u"10"},
    {Plain, u"/", u"//*[c = 'text']", u"2"},
    {Plain, u"/", u"//*[.='text']", u"1 2 3"},
    {Plain, u"//c", u".[@i=3]", u"3"},
    // Positions count from 0 in each parent
    {Plain, u"/", u"/a/d[0]", u"5"},
    {Plain, u"/", u"/a/d[1]", u"9"},
    {Plain, u"/", u"/a/d[2]", u""},
    {Plain, u"/", u"//b[0]", u"1 2 6"},
    {Plain, u"/", u"//b[@k][1]", u"8"},
    {Plain, u"/", u"(//b)[1]", u"2"},
    // Unions
    {Plain, u"/", u"//e|//c", u"3 4 10"},
    {Plain, u"/", u"/a/(d|b)/@i", u"1 5 9"},
    {Plain, u"/a", u"(d | b | d)[@k]", u"1 9"},
    {Plain, u"/", u"//(e|c)", u"3 4 10"},
    // Names without a prefix match as written; declared prefixes by namespace, others as written
    {Named, u"/", u"/FDT/Device", u"1"},
    {Named, u"/", u"//Value", u"3"},
    {Named, u"/", u"//t:Value", u"2"},
    {Named, u"/", u"//fdt:Value", u"2"},
    {Named, u"/", u"/par:FDT/par:Device", u"1 4"},
    {Named, u"/", u"//other:Device", u"4"},
    {Named, u"/", u"//unknown:Device", u""},
    {Named, u"/", u"//@t:tag", u"T"},
    {Named, u"/", u"//@fdt:tag", u"T"},
    {Named, u"/", u"//@tag", u"U"},
    {Named, u"/", u"/FDT/Thing|/par:FDT/par:Device", u"1 4"},
};

std::u16string Describe(const std::vector<Xml::Node>& nodes)
{
    std::u16string text;
    for (const Xml::Node& node : nodes) {
        text += &node == nodes.data() ? u"" : u" ";
        text += node.IsElement() ? node.GetAttribute(u"i") : node.Value();
    }
    return text;
}

TEST(QueryTests, FindsWhatTheLanguageSays)
{
    for (const QueryCase& one : Cases) {
        Xml::Document document = Xml::Parse(one.document).document;
        ASSERT_TRUE(document);
        document.SetSelectionNamespaces(Prefixes);
        const Xml::Node context = document.SelectSingleNode(one.context);
        ASSERT_TRUE(context);

        const std::vector<Xml::Node> found = context.SelectNodes(one.query);
        EXPECT_EQ(Describe(found), one.expected) << testing::PrintToString(one.query);
        EXPECT_EQ(context.SelectSingleNode(one.query), found.empty() ? Xml::Node() : found.front())
            << testing::PrintToString(one.query);
    }
}

TEST(QueryTests, SaysWhatIsMalformed)
{
    constexpr std::u16string_view malformed[] = {
        u"",       u"//",     u"a/",     u"a[",        u"a[]",        u"a[@b='c]",
        u"a]",     u"a b",    u"a[1.5]", u"a[-1]",     u"a[0 and b]", u"a[b='c' or d]",
        u"a[b=c]", u"(a|b",   u"a|",     u"@",         u"text()",     u"a[not(b]",
        u"./@1",   u"./@a b", u"x:",     u"a[b!='c']",
    };
    const Xml::Document document = Xml::Parse(Plain).document;
    for (const std::u16string_view query : malformed) {
        try {
            document.SelectSingleNode(query);
            ADD_FAILURE() << testing::PrintToString(query);
        } catch (const ComError& error) {
            EXPECT_NE(error.Description().View().find(u"malformed at position"), std::u16string_view::npos);
        }
    }
    const std::u16string deep(100000, u'(');
    EXPECT_THROW(document.SelectNodes(deep), ComError);
    std::u16string longPath = u"a";
    for (int i = 0; i < 100000; ++i)
        longPath += u"/a";
    EXPECT_THROW(document.SelectNodes(longPath), ComError);
}

TEST(QueryTests, FindsWhatWasCreatedByItsWrittenNameAlone)
{
    Xml::Document document = Xml::Parse(Named).document;
    Xml::Node root = document.DocumentElement();
    Xml::Node added = document.CreateElement(u"fdt:Value");
    added.SetAttribute(u"fdt:tag", u"N");
    root.AppendChild(added);

    EXPECT_EQ(root.SelectSingleNode(u"fdt:Value/@fdt:tag").Value(), u"N");
    document.SetSelectionNamespaces(Prefixes);
    EXPECT_EQ(root.SelectSingleNode(u"t:Value/@t:tag").Value(), u"N");
}

TEST(QueryTests, StartsAtTheTopmostNodeOfWhatStandsAlone)
{
    const Xml::Document document = Xml::Parse(Plain).document;
    const Xml::Node part = document.SelectSingleNode(u"//d").Clone(true);
    EXPECT_EQ(Describe(part.FirstChild().SelectNodes(u"//@i")), u"5 6 7 8");
}

} // namespace
