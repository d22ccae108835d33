#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// One entry of an enumerated value: what the user reads, and what the device model calls it.
struct CChoice
{
    std::u16string caption;
    std::u16string tag;
    std::u16string toolTip{};

    friend bool operator==(const CChoice&, const CChoice&) = default;
};

/// The entries of a control, and which of them is selected. Comparing two collections ignores the selection.
class CChoiceCollection
{
public:
    std::int32_t GetCount() const { return static_cast<std::int32_t>(m_choices.size()); }
    const std::vector<CChoice>& GetChoices() const { return m_choices; }
    /// Returns an empty choice when the index is out of range.
    const CChoice& GetChoice(std::int32_t index) const
    {
        static const CChoice none;
        return index >= 0 && index < GetCount() ? m_choices[static_cast<std::size_t>(index)] : none;
    }
    const CChoice& GetSelectedChoice() const { return GetChoice(m_selected); }

    /// Returns the index of the new choice.
    std::int32_t Add(CChoice choice)
    {
        m_choices.push_back(std::move(choice));
        return GetCount() - 1;
    }

    /// Returns the index of the first choice with the tag. Returns -1, and selects nothing, when there is none.
    std::int32_t SelectByTag(std::u16string_view tag)
    {
        const auto found = std::ranges::find(m_choices, tag, &CChoice::tag);
        m_selected = found == m_choices.end() ? -1 : static_cast<std::int32_t>(found - m_choices.begin());
        return m_selected;
    }

    friend bool operator==(const CChoiceCollection& left, const CChoiceCollection& right)
    {
        return left.m_choices == right.m_choices;
    }

private:
    std::vector<CChoice> m_choices;
    std::int32_t m_selected = -1;
};
