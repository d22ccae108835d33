/*
 * Tests the helpers that read, set, insert, copy and remove XML nodes, most of them found by
 * XPath. Each test parses a small document, lets the helpers change it in place and compares the
 * serialized result, so unwanted side effects show up as well. What is not found is mostly passed
 * over quietly; the last test collects the calls that must throw, with their error code and
 * details.
 */
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/XMLUtilities.h"

#include <functional>
#include <gtest/gtest.h>

namespace {

Xml::Document Load(std::u16string_view xml)
{
    return Xml::Parse(xml).document;
}

std::string XmlOf(const Xml::Node& node)
{
    return ToUtf8(node.ToXml());
}

} // namespace

TEST(XMLUtilitiesTests, ReadsAttributes)
{
    const auto document = Load(u"<a xmlns:x='u' x:id='1' name='n'><b/></a>");
    const auto root = document.DocumentElement();
    EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//@name"), u"n");
    EXPECT_EQ(CXMLUtilities::GetNodeValue(document, u"//@nothing"), u"");
    // An empty path means the node itself. The attribute is found by its local name, so id matches
    // x:id.
    EXPECT_EQ(CXMLUtilities::GetAttributeValue(root, u"", u"id"), u"1");
    EXPECT_EQ(CXMLUtilities::GetAttributeValue(document, u"/a", u"x:id"), u"1");
    EXPECT_EQ(CXMLUtilities::GetAttributeValue(document, u"/a/b", u"id"), u"");
    // The path finds an element, and unlike an attribute it has no value of its own to return.
    EXPECT_THROW(CXMLUtilities::GetNodeValue(document, u"//b"), ComError);
}

TEST(XMLUtilitiesTests, SetsAnAttributeOnce)
{
    const auto document = Load(u"<a xmlns:x='u'><b x:id='1'/></a>");
    CXMLUtilities::SetAttributeValue(document, u"//b", u"x:id", u"2");
    CXMLUtilities::SetAttributeValue(document, u"//b", u"new", u"1");
    // The attribute exists since the call before, so this replaces its value and adds no second
    // one.
    CXMLUtilities::SetAttributeValue(document, u"//b", u"new", u"<&'");
    // A target that is not found leaves the document as it is and raises no error, and so does an
    // empty document below.
    CXMLUtilities::SetAttributeValue(document, u"//missing", u"new", u"3");
    CXMLUtilities::SetNodeValue(document, u"//@missing", u"4");
    CXMLUtilities::SetNodeValue({}, u"//@missing", u"4");
    // The apostrophe needs no escape because the values are written in double quotes.
    EXPECT_EQ(XmlOf(document.DocumentElement()), "<a xmlns:x=\"u\"><b x:id=\"2\" new=\"&lt;&amp;'\"/></a>");
}

TEST(XMLUtilitiesTests, InsertsChildrenWhereTheSchemaWantsThem)
{
    // The new element goes before the first child element that is not named a or b, or to the end
    // if there is none. Comments are skipped and prefixes ignored, so x:b counts as b. In the
    // third case c comes first, so the a behind it no longer matters.
    struct
    {
        const char16_t* before;
        const char* after;
    } const cases[] = {
        {u"<p><a/><!--c--><b/><c/></p>", "<p><a/><!--c--><b/><new/><c/></p>"},
        {u"<p xmlns:x='u'><a/><x:b/></p>", "<p xmlns:x=\"u\"><a/><x:b/><new/></p>"},
        {u"<p><c/><a/></p>", "<p><new/><c/><a/></p>"},
        {u"<p/>", "<p><new/></p>"},
    };
    for (const auto& c : cases) {
        const auto document = Load(c.before);
        CXMLUtilities::InsertChildInOrder(document.DocumentElement(), document.CreateElement(u"new"), {u"a", u"b"});
        EXPECT_EQ(XmlOf(document.DocumentElement()), c.after);
    }

    const auto document = Load(u"<p><a/></p>");
    // The path names the parent and not a neighbour: this one goes inside a, the next one in front
    // of it.
    CXMLUtilities::InsertChildAt(document, u"/p/a", document.CreateElement(u"first"), ChildPlace::First);
    CXMLUtilities::InsertChildAt(document, u"/p", document.CreateElement(u"first"), ChildPlace::First);
    CXMLUtilities::InsertChildAt(document, u"/p", document.CreateElement(u"last"));
    EXPECT_EQ(XmlOf(document.DocumentElement()), "<p><first/><a><first/></a><last/></p>");
    // Unlike the setters, an insertion whose parent is not found throws.
    EXPECT_THROW(CXMLUtilities::InsertChildAt(document, u"/q", document.CreateElement(u"last")), ComError);
}

TEST(XMLUtilitiesTests, CopiesElementsUnderAnotherNameOrNamespace)
{
    const auto document = Load(u"<f xmlns='u' xmlns:x='v'><s x:id='1' k='2'><x:t k='3'>text<e/></x:t></s></f>");
    const auto source = document.SelectSingleNode(u"//s");

    const auto renamed = CXMLUtilities::CloneNodeAs(source, u"Functions");
    // The copy belongs nowhere until it is put in place of its source.
    EXPECT_FALSE(renamed.Parent());
    CXMLUtilities::ReplaceXMLElement(source, renamed);
    // The copy keeps the namespace of its source, as well as the attributes and everything
    // beneath, so no further xmlns is written.
    EXPECT_EQ(XmlOf(document.DocumentElement()),
              "<f xmlns=\"u\" xmlns:x=\"v\"><Functions x:id=\"1\" k=\"2\"><x:t k=\"3\">text<e/></x:t></Functions></f>");

    const auto root = CXMLUtilities::CloneNode(document.DocumentElement(), u"w");
    EXPECT_EQ(root.NamespaceUri(), u"w");
    // Only the top element moves to the new namespace; its children keep theirs.
    EXPECT_EQ(root.FirstChild().NamespaceUri(), u"u");
    EXPECT_EQ(CXMLUtilities::CloneNode(document.DocumentElement()).NamespaceUri(), u"u");
}

TEST(XMLUtilitiesTests, NamesWhatIsWrong)
{
    const auto document = Load(u"<a b='1'>text</a>");
    const auto root = document.DocumentElement();
    // Has no parent, so it can be neither removed nor replaced below.
    const auto loose = document.CreateElement(u"loose");
    // The details name what was looked for: the path if no node matches it, the attribute if the
    // node exists but lacks it. For an unusable argument they stay empty.
    struct
    {
        std::function<void()> call;
        ErrorCode code;
        const char16_t* details;
    } const cases[] = {
        {[&] { CXMLUtilities::GetNodeValue({}, u"@b"); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::GetNodeValue(root, u"@c", Presence::Mandatory); }, ErrorCode::InvalidXPath, u"@c"},
        {[&] { CXMLUtilities::GetAttributeValue({}, u"", u"b"); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::GetAttributeValue(root, u"c", u"b", Presence::Mandatory); }, ErrorCode::InvalidXPath,
         u"c"},
        {[&] { CXMLUtilities::GetAttributeValue(root, u"", u"c", Presence::Mandatory); },
         ErrorCode::MissingXmlAttribute, u"c"},
        {[&] { CXMLUtilities::SetAttributeValue({}, u"", u"b", u""); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::RemoveXMLAttribute({}, u"b"); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::RemoveXMLAttribute(root.FirstChild(), u"b"); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::RemoveXMLElement(loose); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::ReplaceXMLElement(loose, root); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::ReplaceXMLElement(root, {}); }, ErrorCode::InvalidArgument, u""},
        {[&] { CXMLUtilities::CloneNode({}); }, ErrorCode::InvalidArgument, u""},
    };
    for (const auto& c : cases) {
        try {
            c.call();
            // Reached only if the call did not throw.
            ADD_FAILURE() << static_cast<int>(c.code);
        } catch (const CBaseException& error) {
            EXPECT_EQ(error.GetCode(), c.code);
            EXPECT_EQ(error.GetDetails(), c.details);
        }
    }
    CXMLUtilities::RemoveXMLAttribute(root, u"missing");
    // Removing an attribute that is not there is no error. The comparison also shows that none of
    // the failed calls above changed the document.
    EXPECT_EQ(XmlOf(root), "<a b=\"1\">text</a>");
}
