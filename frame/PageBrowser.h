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
    /// With the values that the device has at this moment. When not exactly one page has the name, the answer is false
    /// and the errors say which ones there are.
    bool PrintPage(std::u16string_view name, std::ostream& output, std::ostream& errors);

private:
    void PrintSimilar(std::u16string_view name, std::ostream& errors) const;

    UserInterface m_offline;
    UserInterface m_online;
};
