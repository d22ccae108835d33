/*
 * Looks for pages in the offline and the online user interface together and prints them as text. A
 * name must match exactly one page across both, because the page found also decides which
 * interface reads the values. If there is no match, the titles are searched again for shared
 * words, and the hits go to the error output as suggestions.
 */
#include "frame/PageBrowser.h"

#include "platform/text/Utf8.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <iterator>
#include <ostream>

namespace {

std::u16string_view GetTitle(const PageLink& page)
{
    // The title is the last part of the path, so "Diagnosis/Valve" gives "Valve".
    return CStringUtilities::GetAfterLast(page.path, u"/");
}

void PrintPaths(const std::vector<PageLink>& pages, std::ostream& output)
{
    for (const PageLink& page : pages)
        output << "  " << ToUtf8(page.path) << '\n';
}

// Looks for each longer word of the name anywhere in the title, regardless of case. "Process data"
// thus finds "Process values" through "process".
bool HaveWordInCommon(std::u16string_view title, std::u16string_view name)
{
    const std::u16string lowerTitle = CStringUtilities::ToLower(title);
    const std::u16string lowerName = CStringUtilities::ToLower(name);
    for (std::u16string_view rest = lowerName; !rest.empty();) {
        const std::u16string_view word = CStringUtilities::GetBeforeFirst(rest, u" /");
        // Shorter words, such as "and", match too much.
        if (word.size() > 3 && CStringUtilities::Contains(lowerTitle, word))
            return true;
        // The extra character is the separator. For "process data", 8 characters go first, then
        // `min` limits the last step to the 4 that are left. An empty word between two separators
        // still removes one character, so the loop ends.
        rest.remove_prefix(std::min(word.size() + 1, rest.size()));
    }
    return false;
}

} // namespace

PageBrowser::PageBrowser(const Instance& instance)
    : m_offline(instance, UserInterface::OfflineFunction), m_online(instance, UserInterface::OnlineFunction)
{
}

void PageBrowser::PrintTree(std::ostream& output) const
{
    for (const UserInterface* userInterface : {&m_offline, &m_online}) {
        output << ToUtf8(userInterface->GetName()) << '\n';
        // Each slash in the path indents the title by two spaces, so "A/B/C" prints "C" after
        // four.
        for (const PageLink& page : userInterface->GetPages())
            output << std::string(2 * std::ranges::count(page.path, u'/'), ' ') << ToUtf8(GetTitle(page)) << '\n';
    }
}

bool PageBrowser::PrintPage(std::u16string_view name, std::ostream& output, std::ostream& errors)
{
    const std::vector<PageLink> offline = m_offline.FindPages(name);
    const std::vector<PageLink> online = m_online.FindPages(name);
    if (offline.empty() && online.empty()) {
        errors << "No page is named \"" << ToUtf8(name) << "\". `./run pages` lists them all.\n";
        PrintSimilar(name, errors);
        return false;
    }
    if (offline.size() + online.size() > 1) {
        errors << "Several pages are named \"" << ToUtf8(name) << "\". Say which one:\n";
        PrintPaths(offline, errors);
        PrintPaths(online, errors);
        return false;
    }

    // Exactly one of the two lists has a page here, and it has just one. The reference points into
    // that local list.
    const PageLink& page = online.empty() ? offline.front() : online.front();
    UserInterface& userInterface = online.empty() ? m_offline : m_online;
    // This isn't fatal: the page is still printed, with whatever values have come.
    if (!userInterface.ReadValues(page.viewId))
        errors << "The device has not sent all values.\n";
    // The call below needs its leading `::`, as the member function of the same name hides the
    // free one.
    output << ToUtf8(page.path) << '\n';
    ::PrintPage(output, userInterface.GetPage(page.viewId));
    return true;
}

void PageBrowser::PrintSimilar(std::u16string_view name, std::ostream& errors) const
{
    std::vector<PageLink> similar;
    for (const UserInterface* userInterface : {&m_offline, &m_online})
        std::ranges::copy_if(userInterface->GetPages(), std::back_inserter(similar),
                             [&](const PageLink& page) { return HaveWordInCommon(GetTitle(page), name); });
    if (similar.empty())
        return;
    errors << "These have similar names:\n";
    PrintPaths(similar, errors);
}
