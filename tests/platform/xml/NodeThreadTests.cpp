#include "platform/com/ComError.h"
#include "platform/xml/Document.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

std::u16string ManyElements()
{
    std::u16string text = u"<r>";
    for (int i = 0; i < 100; ++i)
        text += u"<X a='1'><Y b='2'/></X>";
    return text + u"</r>";
}

TEST(NodeThreadTests, ReadOneDocumentTogether)
{
    const Xml::Document document = Xml::Parse(ManyElements()).document;
    const auto read = [&document] {
        for (int i = 0; i < 20; ++i) {
            EXPECT_EQ(document.SelectNodes(u"//X[@a='1']/Y/@b").size(), 100u);
            EXPECT_EQ(document.DocumentElement().Clone(true).Children().size(), 100u);
        }
    };
    std::jthread other(read);
    read();
}

// The last handle to a node, and so to a whole tree, may go while the node is on its way to another document.
TEST(NodeThreadTests, LetGoOfNodesThatAnotherMoves)
{
    for (int round = 0; round < 50; ++round) {
        Xml::Document from = Xml::Parse(ManyElements()).document;
        Xml::Document to = Xml::Parse(u"<t/>").document;
        std::vector<Xml::Node> held = from.SelectNodes(u"//Y|//@b");
        std::jthread other([nodes = std::move(held)]() mutable {
            while (!nodes.empty())
                nodes.pop_back();
        });
        Xml::Node target = to.DocumentElement();
        for (const Xml::Node& node : from.DocumentElement().Children())
            target.AppendChild(node);
        from = {};
        to = {};
        EXPECT_EQ(target.SelectNodes(u"X/Y").size(), 100u);
    }
}

TEST(NodeThreadTests, TransformSideBySide)
{
    const auto transform = [](std::u16string_view function) {
        const Xml::Document stylesheet =
            Xml::Parse(u"<xsl:stylesheet version='1.0' xmlns:xsl='http://www.w3.org/1999/XSL/Transform'>"
                       u"<xsl:template match='/'><xsl:value-of select='" +
                       std::u16string(function) + u"()'/></xsl:template></xsl:stylesheet>")
                .document;
        for (int i = 0; i < 50; ++i) {
            try {
                Xml::TransformToText(stylesheet, stylesheet);
                ADD_FAILURE() << "the function does not exist";
            } catch (const ComError& error) {
                EXPECT_NE(error.Description().View().find(function), std::u16string_view::npos);
            }
        }
    };
    std::jthread other(transform, u"first-unknown");
    transform(u"second-unknown");
}

} // namespace
