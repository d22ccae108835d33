#pragma once

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

namespace Xml {
class Node;
}

/// Describes one line of a page: the value of a parameter or of one of its bits, a heading, or a button.
struct PageLine
{
    /// Headings and buttons have no parameter.
    std::optional<std::int32_t> parameterId;
    std::u16string label;
    std::u16string value;
    std::u16string unit;
    /// It is false until the device has sent the value.
    bool isAvailable = true;
    /// Says what is wrong with the value.
    std::u16string fault;

    friend bool operator==(const PageLine&, const PageLine&) = default;
};

/// `controls` come from the layout of a page, and `values` from the instance's answer about them.
std::vector<PageLine> GetPageLines(const std::vector<Xml::Node>& controls, const std::vector<Xml::Node>& values);

/// Prints the second column of a page below the first.
void PrintPage(std::ostream& output, const std::vector<PageLine>& lines);
