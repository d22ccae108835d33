/*
 * Turns the controls of a page into lines of text and prints them in two columns. The layout
 * decides the order and the headings, while the instance's answer supplies the values; the two are
 * joined by their `tag` attributes. Raw numbers become readable on the way, as labels of set bits,
 * captions of choices, or yes and no.
 */
#include "frame/PageLine.h"

#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Node.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <ostream>

namespace {

std::uint32_t GetNumber(const Xml::Node& element, std::u16string_view attribute)
{
    return ParseNumber<std::uint32_t>(element.GetAttribute(attribute)).value;
}

// With bits of the values 1, 2 and 4, the value 5 gives the labels of the first and the third,
// separated by a comma.
std::u16string JoinSetBits(const Xml::Node& bits, std::uint32_t value)
{
    std::u16string text;
    for (const Xml::Node& bit : bits.Children()) {
        if (value & GetNumber(bit, u"value"))
            CStringUtilities::AddPart(text, bit.GetAttribute(u"label"), u", ");
    }
    return text.empty() ? u"none" : text;
}

// The order of the checks matters: a parameter that can only be written has no value to show, and
// a list of bits goes before a list of choices. Choices are compared as text. A value without a
// matching choice is shown as it is.
std::u16string GetValue(const Xml::Node& data)
{
    if (data.GetAttribute(u"handling") == u"ParameterHandlingWrite")
        return u"can only be written";

    const std::u16string_view value = CStringUtilities::Trim(data.GetAttribute(u"value"));
    if (const Xml::Node bits = data.SelectSingleNode(u"BitEnumeratorList"))
        return JoinSetBits(bits, GetNumber(data, u"value"));
    const std::vector<Xml::Node> choices = data.SelectNodes(u"ChoiceCollection/Choice");
    const auto choice = std::ranges::find(choices, value, [](const auto& node) { return node.GetAttribute(u"tag"); });
    return std::u16string(choice == choices.end() ? value : choice->GetAttribute(u"caption"));
}

PageLine GetLine(const Xml::Node& control, const Xml::Node& data)
{
    PageLine line;
    line.label = data.GetAttribute(u"label");
    // Only data with a parameter id has a value, so the rest of the function may rely on the id.
    if (!data.FindAttribute(u"parameterID")) {
        line.value = u"button";
        return line;
    }
    line.parameterId = GetNumber(data, u"parameterID");
    line.value = GetValue(data);
    line.unit = data.GetAttribute(u"unit");
    // Only "0" makes a line unavailable; any other content of the attribute leaves it available.
    line.isAvailable = data.GetAttribute(u"available") != u"0";
    line.fault = data.GetAttribute(u"semanticError");
    // Such a control shows a single bit of the parameter, so the bit's label replaces the
    // parameter's. The value 6 gives "yes" with the mask 4 and "no" with the mask 1.
    if (control.Name() == u"FdtBitControl") {
        line.label = control.SelectSingleNode(u"BitEnumeratorList/BitEnumerator").GetAttribute(u"label");
        line.value = GetNumber(data, u"value") & GetNumber(control, u"bitMask") ? u"yes" : u"no";
    }
    return line;
}

// A button has no parameter either, but its value is "button". A parameter with an empty value
// still has its id, so neither is taken for a heading.
bool IsHeading(const PageLine& line)
{
    return !line.parameterId && line.value.empty();
}

} // namespace

std::vector<PageLine> GetPageLines(const std::vector<Xml::Node>& controls, const std::vector<Xml::Node>& values)
{
    std::vector<PageLine> lines;
    for (const Xml::Node& control : controls) {
        if (control.Name() == u"FdtCaptionControl" && !control.GetAttribute(u"label").empty())
            lines.emplace_back().label = control.GetAttribute(u"label");
        const std::u16string_view tag = control.GetAttribute(u"tag");
        const auto data = std::ranges::find(values, tag, [](const auto& node) { return node.GetAttribute(u"tag"); });
        // Controls without a tag, and those for which the instance has sent nothing, leave no
        // line.
        if (control.Name() != u"FdtImageControl" && !tag.empty() && data != values.end())
            lines.push_back(GetLine(control, *data));
    }
    return lines;
}

void PrintPage(std::ostream& output, const std::vector<PageLine>& lines)
{
    // Headings don't count, as they have no second column. The width is counted in UTF-16 units
    // and not in UTF-8 bytes, so that a character such as "ä" doesn't shift the column.
    std::size_t width = 0;
    for (const PageLine& line : lines)
        width = std::max(width, IsHeading(line) ? 0 : line.label.size());

    for (const PageLine& line : lines) {
        if (IsHeading(line)) {
            output << "  " << ToUtf8(line.label) << '\n';
            continue;
        }
        // `width` is at least the size of this label, so the subtraction can't wrap around. With a
        // width of 12, a label of 5 characters gets 9 spaces.
        output << "    " << ToUtf8(line.label) << std::string(width - line.label.size() + 2, ' ');
        if (!line.isAvailable) {
            output << "not available\n";
            continue;
        }
        output << ToUtf8(line.value);
        output << (line.unit.empty() ? "" : " ") << ToUtf8(line.unit);
        output << (line.fault.empty() ? "" : "  ! ") << ToUtf8(line.fault) << '\n';
    }
    // This also holds for a page without any lines.
    if (std::ranges::all_of(lines, IsHeading))
        output << "    (no values)\n";
}
