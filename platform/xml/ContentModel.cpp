#include "platform/xml/ContentModel.h"

#include <algorithm>
#include <utility>

namespace Xml {

namespace {

void AddMissing(std::vector<std::size_t>& states, std::size_t state)
{
    if (std::ranges::find(states, state) == states.end())
        states.push_back(state);
}

void AddMissing(std::vector<std::size_t>& states, const std::vector<std::size_t>& others)
{
    for (const std::size_t state : others)
        AddMissing(states, state);
}

} // namespace

ContentModel::Part ContentModel::AddElement(QualifiedName name)
{
    const std::size_t state = m_states.size();
    m_states.push_back({.name = std::move(name), .next = {}});
    return {.first = {state}, .last = {state}, .isOptional = false};
}

ContentModel::Part ContentModel::AddSequence(const Part& part, const Part& next)
{
    Connect(part, next);
    Part sequence{.first = part.first, .last = next.last, .isOptional = part.isOptional && next.isOptional};
    if (part.isOptional)
        AddMissing(sequence.first, next.first);
    if (next.isOptional)
        AddMissing(sequence.last, part.last);
    return sequence;
}

ContentModel::Part ContentModel::AddChoice(const Part& part, const Part& other)
{
    Part choice = part;
    AddMissing(choice.first, other.first);
    AddMissing(choice.last, other.last);
    choice.isOptional = part.isOptional || other.isOptional;
    return choice;
}

ContentModel::Part ContentModel::AddRepetition(Part part)
{
    Connect(part, part);
    return part;
}

void ContentModel::SetWhole(const Part& part)
{
    m_states.front().next = part.first;
    m_states.front().isEnd = part.isOptional;
    for (const std::size_t state : part.last)
        m_states[state].isEnd = true;
}

void ContentModel::Connect(const Part& part, const Part& next)
{
    for (const std::size_t state : part.last)
        AddMissing(m_states[state].next, next.first);
}

bool ContentModel::Mentions(const QualifiedNameView& name) const
{
    return std::ranges::any_of(m_states, [&](const State& state) { return state.name == name; });
}

ContentModel::Walk::Walk(const ContentModel& model) : m_model(model), m_states{0} {}

bool ContentModel::Walk::Take(const QualifiedNameView& name)
{
    std::vector<std::size_t> reached;
    for (const std::size_t state : m_states)
        for (const std::size_t next : m_model.m_states[state].next)
            if (m_model.m_states[next].name == name)
                AddMissing(reached, next);
    if (reached.empty())
        return false;
    m_states = std::move(reached);
    return true;
}

bool ContentModel::Walk::IsComplete() const
{
    return std::ranges::any_of(m_states, [&](std::size_t state) { return m_model.m_states[state].isEnd; });
}

std::u16string ContentModel::Walk::Expected() const
{
    std::u16string names;
    for (const std::size_t state : m_states)
        for (const std::size_t next : m_model.m_states[state].next)
            names.append(names.empty() ? u"" : u", ").append(m_model.m_states[next].name.name);
    return names.empty() ? u"nothing" : names;
}

} // namespace Xml
