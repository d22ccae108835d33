/*
 * Times parsing, serialising and XPath queries, each once with the project's own tree and once
 * with libxml2. Both sides of a pair get the same generated text, either a document of about a
 * million characters or a flat list of ten thousand elements. The library's side gets it as UTF-8,
 * converted before the timed loop. What libxml2 allocates is freed by hand, in the loop for
 * results of a pass and after it for what all passes share.
 */
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"

#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <libxml/xpath.h>

// Each pair does the same work with our tree and with that of libxml2.

namespace {

/// A document like those that a device description holds: elements with a handful of short attributes.
const std::u16string& MegabyteText()
{
    // Built on the first call and then shared, so the parsing and serialising benchmarks work on
    // identical text.
    static const std::u16string text = [] {
        std::u16string result = u"<FDT xmlns=\"x-schema:P.xml\" xmlns:fdt=\"x-schema:T.xml\">\n";
        // The size is checked before each record, so the text ends with the first whole record
        // that reaches the million, and stays well-formed.
        for (int i = 0; result.size() < 1'000'000; ++i) {
            const std::u16string number = FromUtf8(std::to_string(i));
            result += u"  <fdt:DtmVariable name=\"variable" + number + u"\" fdt:descriptor=\"Travel deviation " +
                      number +
                      u"\">\n    <fdt:Value><fdt:Display string=\"12.5\"/></fdt:Value>\n"
                      u"    <Unit code=\"57\">percent &amp; more</Unit>\n  </fdt:DtmVariable>\n";
        }
        return result + u"</FDT>";
    }();
    return text;
}

// The values of `a` run from 0 to 9999, so the query for '9999' matches the last element alone.
std::u16string TenThousandElements()
{
    std::u16string text = u"<r>";
    for (int i = 0; i < 10'000; ++i)
        text += u"<X a='" + FromUtf8(std::to_string(i)) + u"' b='1'/>";
    return text + u"</r>";
}

// The caller owns the result and must release it with `xmlFreeDoc`. `XML_PARSE_NONET` forbids
// network access while parsing.
xmlDocPtr ReadWithLibrary(const std::string& text)
{
    return xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, "UTF-8", XML_PARSE_NONET);
}

void ParseTree(benchmark::State& state)
{
    const std::u16string& text = MegabyteText();
    for (auto _ : state)
        benchmark::DoNotOptimize(Xml::Parse(text));
}
BENCHMARK(ParseTree)->Unit(benchmark::kMillisecond);

void ParseLibrary(benchmark::State& state)
{
    const std::string text = ToUtf8(MegabyteText());
    // Freeing belongs in the loop: the other benchmark also destroys its tree within each pass.
    for (auto _ : state)
        xmlFreeDoc(ReadWithLibrary(text));
}
BENCHMARK(ParseLibrary)->Unit(benchmark::kMillisecond);

void SerializeTree(benchmark::State& state)
{
    const Xml::Document document = Xml::Parse(MegabyteText()).document;
    for (auto _ : state)
        benchmark::DoNotOptimize(document.ToXml());
}
BENCHMARK(SerializeTree)->Unit(benchmark::kMillisecond);

void SerializeLibrary(benchmark::State& state)
{
    const xmlDocPtr document = ReadWithLibrary(ToUtf8(MegabyteText()));
    for (auto _ : state) {
        xmlChar* text = nullptr;
        int size = 0;
        // The library allocates a new buffer for each dump, so it has to be freed in the same pass
        // or memory would grow with the iterations.
        xmlDocDumpMemory(document, &text, &size);
        xmlFree(text);
    }
    xmlFreeDoc(document);
}
BENCHMARK(SerializeLibrary)->Unit(benchmark::kMillisecond);

void Select(benchmark::State& state, std::u16string_view context, std::u16string_view query)
{
    const Xml::Document document = Xml::Parse(TenThousandElements()).document;
    // The context is looked up before the loop, so only the second query is timed.
    const Xml::Node node = document.SelectSingleNode(context);
    for (auto _ : state)
        benchmark::DoNotOptimize(node.SelectSingleNode(query));
}

void SelectWithLibrary(benchmark::State& state, const char* contextPath, const char* query)
{
    const auto toPath = [](const char* text) { return reinterpret_cast<const xmlChar*>(text); };
    const xmlDocPtr document = ReadWithLibrary(ToUtf8(TenThousandElements()));
    const xmlXPathContextPtr context = xmlXPathNewContext(document);
    const xmlXPathObjectPtr start = xmlXPathEval(toPath(contextPath), context);
    // Compiled once, so the loop times the evaluation alone, whereas `Select` hands over the text
    // of its query in each pass.
    const xmlXPathCompExprPtr compiled = xmlXPathCompile(toPath(query));
    // A relative query such as `./@b` starts at this node. `contextPath` must therefore match at
    // least one element.
    context->node = start->nodesetval->nodeTab[0];
    for (auto _ : state)
        xmlXPathFreeObject(xmlXPathCompiledEval(compiled, context));
    // The document goes last, as the node set in `start` and the context point into it.
    xmlXPathFreeCompExpr(compiled);
    xmlXPathFreeObject(start);
    xmlXPathFreeContext(context);
    xmlFreeDoc(document);
}

BENCHMARK_CAPTURE(Select, OwnAttribute, u"//X", u"./@b");
BENCHMARK_CAPTURE(SelectWithLibrary, OwnAttribute, "//X", "./@b");
BENCHMARK_CAPTURE(Select, AmongTenThousand, u"/", u"//X[@a='9999']")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(SelectWithLibrary, AmongTenThousand, "/*", "//X[@a='9999']")->Unit(benchmark::kMicrosecond);

} // namespace
