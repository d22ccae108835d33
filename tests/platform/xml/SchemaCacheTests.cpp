#include "platform/com/ComError.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "platform/xml/SchemaCache.h"

#include <gtest/gtest.h>

namespace {

constexpr std::u16string_view dataTypes = u"x-schema:Types.xml";
constexpr std::u16string_view valves = u"x-schema:Valves.xml";

Xml::Document Schema(std::u16string_view declarations)
{
    return Xml::Parse(Format(u"<Schema name='test' xmlns='x' xmlns:dt='datatypes' xmlns:t='%s'>%s</Schema>", dataTypes,
                             declarations))
        .document;
}

/// A schema to refer to, and one with the declarations of a test.
class TwoSchemas : public Xml::SchemaCache
{
public:
    explicit TwoSchemas(std::u16string_view valveDeclarations)
    {
        Add(dataTypes, Schema(u"<AttributeType name='tag' dt:type='nmtoken' required='yes'/>"
                              u"<AttributeType name='unit' dt:type='string' default='%'/>"
                              u"<ElementType name='Range' content='empty' model='closed'>"
                              u"<AttributeType name='low' dt:type='r4'/><attribute type='low' required='yes'/>"
                              u"</ElementType>"));
        Add(valves, Schema(valveDeclarations));
    }
};

/// What the schema says against the content of a document element "v".
std::string Verdict(std::u16string_view declarations, std::u16string_view attributes, std::u16string_view content)
{
    const auto document =
        Xml::Parse(Format(u"<v xmlns='%s' xmlns:t='%s' %s>%s</v>", valves, dataTypes, attributes, content));
    EXPECT_TRUE(document.document) << ToUtf8(document.error.reason);
    return ToUtf8(TwoSchemas(declarations).Validate(document.document).reason);
}

} // namespace

TEST(SchemaCacheTests, ChecksTheOrderAndNumberOfChildren)
{
    const std::u16string_view elements = u"<ElementType name='a'/><ElementType name='b'/><ElementType name='c'/>";
    struct
    {
        const char16_t* model;
        std::vector<const char16_t*> valid;
        std::vector<const char16_t*> invalid;
    } const cases[] = {
        {u"<element type='a'/><element type='b'/>",
         {u"<a/><b/>", u"<a/><!-- note --><b/>"},
         {u"", u"<a/>", u"<b/><a/>", u"<a/><b/><b/>", u"<a/><b/><c/>", u"<a/>text<b/>"}},
        {u"<element type='a' minOccurs='0'/><element type='b' maxOccurs='*'/><element type='c' minOccurs='0' "
         u"maxOccurs='*'/>",
         {u"<b/>", u"<a/><b/><b/>", u"<b/><c/><c/>"},
         {u"<a/>", u"<a/><a/><b/>", u"<b/><c/><b/>"}},
        {u"<element type='a'/><group order='one' minOccurs='0' maxOccurs='*'><element type='b'/><element "
         u"type='c'/></group>",
         {u"<a/>", u"<a/><c/><b/><c/>"},
         {u"<a/><a/>", u"<b/>"}},
        {u"<group order='one'><group><element type='a'/><element type='b'/></group><group><element type='a'/><element "
         u"type='c'/></group></group>",
         {u"<a/><b/>", u"<a/><c/>"},
         {u"<a/>", u"<a/><b/><c/>"}},
        {u"<group order='many'><element type='a'/><element type='b'/></group><element type='c'/>",
         {u"<c/>", u"<b/><a/><b/><c/>"},
         {u"<a/><b/>", u"<c/><a/>"}},
        {u"<element type='t:Range'/>", {u"<t:Range low='4'/>"}, {u"<Range low='4'/>", u"<t:Range low='four'/>"}},
    };

    for (const auto& c : cases) {
        const auto declarations =
            Format(u"%s<ElementType name='v' content='eltOnly' model='closed'>%s</ElementType>", elements, c.model);
        for (const auto* content : c.valid)
            EXPECT_EQ(Verdict(declarations, u"", content), "") << ToUtf8(c.model) << ToUtf8(content);
        for (const auto* content : c.invalid)
            EXPECT_NE(Verdict(declarations, u"", content), "") << ToUtf8(c.model) << ToUtf8(content);
    }
}

TEST(SchemaCacheTests, ChecksContentAttributesAndOpenness)
{
    struct
    {
        const char16_t* declarations;
        const char16_t* attributes;
        const char16_t* content;
        const char* verdict;
    } const cases[] = {
        {u"<ElementType name='v' content='empty' model='closed'/>", u"", u"", ""},
        {u"<ElementType name='v' content='empty'/>", u"", u"open", "The element 'v' must not hold text."},
        {u"<ElementType name='v' content='empty'/>", u"", u"<v/>",
         "The element 'v' must not hold 'v' here. Expected: nothing."},
        {u"<ElementType name='v' content='eltOnly'/>", u"", u"open", "The element 'v' must not hold text."},
        {u"<ElementType name='v' content='textOnly' dt:type='ui1'/>", u"", u" 255 ", ""},
        {u"<ElementType name='v' content='textOnly'><datatype dt:type='ui1'/></ElementType>", u"", u"256",
         "The element 'v' must not hold the text '256'."},

        {u"<ElementType name='v' model='closed'/>", u"x='1'", u"", "The element 'v' must not have the attribute 'x'."},
        {u"<ElementType name='v'/>", u"x='1'", u"", ""},
        {u"<ElementType name='v'/>", u"", u"<v/><t:Range low='1'/><n:any xmlns:n='unknown'><n:thing/></n:any>", ""},
        {u"<ElementType name='v'/>", u"", u"<n:any xmlns:n='unknown'><w/></n:any>",
         "The schema 'x-schema:Valves.xml' doesn't declare the element 'w'."},

        {u"<ElementType name='v'><attribute type='t:tag'/></ElementType>", u"t:tag='FV-1'", u"", ""},
        {u"<ElementType name='v'><attribute type='t:tag'/></ElementType>", u"tag='FV-1'", u"",
         "The element 'v' lacks the attribute 'tag'."},
        {u"<ElementType name='v'><attribute type='t:tag' required='no'/></ElementType>", u"", u"", ""},
        {u"<ElementType name='v'><attribute type='t:tag'/></ElementType>", u"t:tag='FV 1'", u"",
         "The attribute 't:tag' of the element 'v' must not have the value 'FV 1'."},
        {u"<ElementType name='v'><attribute type='t:nothing'/></ElementType>", u"", u"",
         "The schema 'x-schema:Types.xml' doesn't declare the attribute 'nothing'."},
        {u"<AttributeType name='mode' dt:type='enumeration' dt:values='open shut'/><ElementType name='v'><attribute "
         u"type='mode'/></ElementType>",
         u"mode='shut'", u"", ""},
        {u"<AttributeType name='mode' dt:type='enumeration' dt:values='open shut'/><ElementType name='v'><attribute "
         u"type='mode'/></ElementType>",
         u"mode='Shut'", u"", "The attribute 'mode' of the element 'v' must not have the value 'Shut'."},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Verdict(c.declarations, c.attributes, c.content), c.verdict) << ToUtf8(c.declarations);
}

TEST(SchemaCacheTests, KnowsTheDataTypes)
{
    struct
    {
        const char16_t* type;
        std::vector<const char16_t*> valid;
        std::vector<const char16_t*> invalid;
    } const cases[] = {
        {u"string", {u"", u"a b"}, {}},
        {u"boolean", {u"0", u"1"}, {u"", u"2", u"yes"}},
        {u"int", {u"-5", u"+5"}, {u"", u"5.0", u"+-5"}},
        {u"i1", {u"-128"}, {u"128"}},
        {u"ui2", {u"65535"}, {u"65536", u"-1"}},
        {u"ui8", {u"18446744073709551615"}, {u"18446744073709551616"}},
        {u"r4", {u"1.5", u"-2e3"}, {u"1,5", u"1e99", u"NaN"}},
        {u"number", {u"1e99"}, {u"x"}},
        {u"char", {u"a", u"\U0001F600"}, {u"ab"}},
        {u"date", {u"2024-02-29"}, {u"2023-02-29", u"2024-2-9", u"2024-02-29T10:00:00"}},
        {u"time", {u"23:59:59", u"08:00:00.25"}, {u"24:00:00", u"8:00:00", u"08:00:00Z"}},
        {u"dateTime", {u"2024-02-29", u"2024-02-29T10:00:00"}, {u"2024-02-29 10:00:00"}},
        {u"dateTime.tz", {u"2024-02-29T10:00:00Z", u"2024-02-29T10:00:00+01:00"}, {u"2024-02-29T10:00:00+1"}},
        {u"uuid", {u"784AD341-6D8D-40BE-8D35-60954412B711"}, {u"784AD341-6D8D-40BE-8D35", u"x"}},
        {u"bin.hex", {u"", u"00fF"}, {u"0x00"}},
        {u"bin.base64", {u"Zm9v\nYg=="}, {u"Zm9v!"}},
        {u"nmtoken", {u"FV-1"}, {u"", u"FV 1"}},
    };
    for (const auto& c : cases) {
        const auto declarations = Format(u"<AttributeType name='a' dt:type='%s'/><ElementType name='v'><attribute "
                                         u"type='a'/></ElementType>",
                                         c.type);
        for (const auto* value : c.valid)
            EXPECT_EQ(Verdict(declarations, Format(u"a='%s'", value), u""), "") << ToUtf8(c.type);
        for (const auto* value : c.invalid)
            EXPECT_NE(Verdict(declarations, Format(u"a='%s'", value), u""), "") << ToUtf8(c.type) << ToUtf8(value);
    }
}

TEST(SchemaCacheTests, FillsInDefaults)
{
    const TwoSchemas schemas(u"<AttributeType name='version' default='1.2'/>"
                             u"<ElementType name='v'><attribute type='version'/><attribute type='t:unit'/>"
                             u"<attribute type='t:tag' default='none'/></ElementType>");
    struct
    {
        const char16_t* document;
        const char16_t* filled;
    } const cases[] = {
        {u"<v xmlns='x-schema:Valves.xml' xmlns:fdt='x-schema:Types.xml' fdt:unit='mA' version='2' fdt:tag='a'/>",
         u"<v xmlns='x-schema:Valves.xml' xmlns:fdt='x-schema:Types.xml' fdt:unit='mA' version='2' fdt:tag='a'/>"},
        {u"<a:v xmlns:a='x-schema:Valves.xml' xmlns:t='x-schema:Types.xml'/>",
         u"<a:v xmlns:a='x-schema:Valves.xml' xmlns:t='x-schema:Types.xml' version='1.2' t:unit='%' t:tag='none'/>"},
        {u"<v xmlns='x-schema:Valves.xml' xmlns:t='other'/>",
         u"<v xmlns='x-schema:Valves.xml' xmlns:t='other' version='1.2' xmlns:t_='x-schema:Types.xml' t_:unit='%' "
         u"t_:tag='none'/>"},
    };
    for (const auto& c : cases) {
        const Xml::Document document = Xml::Parse(c.document, {.schemas = &schemas}).document;
        ASSERT_TRUE(document);
        EXPECT_EQ(document.ToXml(), Xml::Parse(c.filled).document.ToXml());
    }
}

TEST(SchemaCacheTests, RefusesSchemasThatMakeNoSense)
{
    struct
    {
        const char16_t* declarations;
        const char16_t* error;
    } const cases[] = {
        {u"<ElementType/>", u"'ElementType' lacks the attribute 'name'."},
        {u"<ElementType name='a'/><ElementType name='a'/>", u"'a' is declared twice."},
        {u"<ElementType name='a' content='some'/>",
         u"'some' is no value for the attribute 'content' of 'ElementType'."},
        {u"<ElementType name='a'><element type='b'/></ElementType>", u"The element type 'b' is not declared."},
        {u"<ElementType name='a'><attribute type='b'/></ElementType>", u"The attribute type 'b' is not declared."},
        {u"<ElementType name='a'><element type='q:b'/></ElementType>", u"The prefix of 'q:b' is not declared."},
        {u"<ElementType name='a'><elemnt type='a'/></ElementType>", u"A 'elemnt' must not stand in a 'ElementType'."},
        {u"<AttributeType name='a' dt:type='i3'/>", u"There is no data type 'i3'."},
        {u"<AttributeType name='a' dt:type='enumeration'/>", u"An enumeration has no values."},
    };
    Xml::SchemaCache schemas;
    for (const auto& c : cases) {
        try {
            schemas.Add(valves, Schema(c.declarations));
            ADD_FAILURE() << ToUtf8(c.declarations);
        } catch (const ComError& error) {
            EXPECT_EQ(ToUtf8(error.Description()), ToUtf8(c.error));
        }
    }
    EXPECT_FALSE(schemas.Contains(valves));
    EXPECT_THROW(schemas.Add(valves, Xml::Parse(u"<Language/>").document), ComError);
    EXPECT_THROW(schemas.Add(valves, "/nowhere/Valves.xml"), ComError);
}

TEST(SchemaCacheTests, FollowsElementsThatHoldThemselves)
{
    const std::u16string_view declarations = u"<ElementType name='v' content='eltOnly' model='closed'>"
                                             u"<element type='w' minOccurs='0'/></ElementType>"
                                             u"<ElementType name='w' content='eltOnly' model='closed'>"
                                             u"<element type='v' minOccurs='0'/></ElementType>";
    EXPECT_EQ(Verdict(declarations, u"", u"<w><v><w/></v></w>"), "");
    EXPECT_NE(Verdict(declarations, u"", u"<w><v><v/></v></w>"), "");
}
