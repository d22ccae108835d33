#pragma once

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <vector>

namespace Xml {
class Node;
}

/// What a user reads in one line of a page: the value of a parameter or of one of its bits, a heading, or a button.
struct PageLine
{
    /// A heading and a button have none.
    std::optional<std::int32_t> parameterId;
    std::u16string label;
    std::u16string value;
    std::u16string unit;
    /// False while the device has not told the value.
    bool isAvailable = true;
    /// What is wrong with the value.
    std::u16string fault;

    friend bool operator==(const PageLine&, const PageLine&) = default;
};

/// The controls are those of a page's layout, and the values what the instance answers for them.
std::vector<PageLine> GetPageLines(const std::vector<Xml::Node>& controls, const std::vector<Xml::Node>& values);

/// The second column of a page follows below the first.
void PrintPage(std::ostream& output, const std::vector<PageLine>& lines);
