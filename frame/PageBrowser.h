#pragma once

#include "frame/UserInterface.h"

#include <iosfwd>
#include <string_view>

/// Shows the pages of both user interfaces of an instance as text.
class PageBrowser
{
public:
    explicit PageBrowser(const Instance& instance);

    void PrintTree(std::ostream& output) const;
    /// Prints a page with the current values of the device. If the name doesn't match exactly one page, returns false
    /// and lists the pages in `errors`.
    bool PrintPage(std::u16string_view name, std::ostream& output, std::ostream& errors);

private:
    void PrintSimilar(std::u16string_view name, std::ostream& errors) const;

    UserInterface m_offline;
    UserInterface m_online;
};
