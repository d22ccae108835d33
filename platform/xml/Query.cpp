#include "platform/xml/Query.h"

#include "platform/text/Characters.h"
#include "platform/text/Numbers.h"
#include "platform/xml/QueryParser.h"
#include "platform/xml/Serializer.h"

#include <algorithm>
#include <functional>
#include <mutex>
#include <shared_mutex>
#include <span>
#include <unordered_map>
#include <unordered_set>

namespace Xml {

namespace {

using Nodes = std::vector<NodeData*>;

/// Keeps queries that were parsed before. Their number is limited, as some contain identifiers and so differ each time.
class QueryCache
{
public:
    std::shared_ptr<const Path> Get(std::u16string_view text)
    {
        {
            const std::shared_lock lock(m_lock);
            const auto found = m_queries.find(text);
            if (found != m_queries.end())
                return found->second;
        }
        auto path = std::make_shared<const Path>(ParseQuery(text));
        const std::unique_lock lock(m_lock);
        if (m_queries.size() >= Limit)
            m_queries.clear();
        m_queries.emplace(text, path);
        return path;
    }

private:
    struct Hash : std::hash<std::u16string_view>
    {
        using is_transparent = void;
    };
    static constexpr std::size_t Limit = 1000;

    std::shared_mutex m_lock;
    std::unordered_map<std::u16string, std::shared_ptr<const Path>, Hash, std::equal_to<>> m_queries;
};

auto AddTo(Nodes& nodes)
{
    return [&nodes](NodeData& node) {
        nodes.push_back(&node);
        return true;
    };
}

/// Returns whether any node contains another. In document order, it is enough to compare neighbours.
bool AnyContainsNext(std::span<NodeData* const> nodes)
{
    return std::adjacent_find(nodes.begin(), nodes.end(), [](const NodeData* node, const NodeData* next) {
               return IsWithin(*next, *node);
           }) != nodes.end();
}

/// Returns each node once, in document order.
Nodes InDocumentOrder(const Nodes& nodes)
{
    if (nodes.size() < 2)
        return nodes;
    const std::unordered_set<const NodeData*> wanted(nodes.begin(), nodes.end());
    NodeData* top = nodes.front();
    for (const NodeData* node : nodes) {
        while (!IsWithin(*node, *top))
            top = top->parent;
    }
    Nodes ordered;
    const auto take = [&](NodeData* node) {
        if (wanted.contains(node))
            ordered.push_back(node);
    };
    for (NodeData* node = top; node && ordered.size() < wanted.size(); node = NextBelow(*top, *node)) {
        take(node);
        for (NodeData* attribute = node->attributes.first; attribute; attribute = attribute->next)
            take(attribute);
    }
    return ordered;
}

/// Evaluates a query. Methods that take a function call it for each match until it returns false. They then return
/// false, too.
class Search
{
public:
    explicit Search(NodeData& context)
        : m_prefixes(context.link.Get().DocumentTree().selectionPrefixes), m_top(*context.link.Get().Root())
    {
    }

    template <typename Function>
    bool ForEachMatch(const Path& path, NodeData& context, const Function& function);

private:
    using StepIterator = std::vector<Step>::const_iterator;

    /// Returns the end of the steps that can be followed node by node and still find matches in document order.
    static StepIterator EndOfOrder(StepIterator begin, StepIterator end);

    template <typename Function>
    bool Follow(StepIterator step, StepIterator end, NodeData& context, const Function& function);
    template <typename Function>
    bool ForEachInStep(const Step& step, NodeData& context, const Function& function);

    Nodes FindAlternatives(const std::vector<Path>& paths, NodeData& context);
    bool Matches(const NameTest& test, const NodeData& node) const;
    bool Holds(const Condition& condition, NodeData& node);

    const SelectionPrefixes& m_prefixes;
    NodeData& m_top;
};

template <typename Function>
bool Search::ForEachMatch(const Path& path, NodeData& context, const Function& function)
{
    NodeData* const start = path.startsAtTop ? &m_top : &context;
    std::span<NodeData* const> nodes(&start, 1);
    Nodes found;
    for (StepIterator step = path.steps.begin(); step != path.steps.end();) {
        const StepIterator end = EndOfOrder(step, path.steps.end());
        const bool isOrdered = nodes.size() < 2 || (step->axis != Axis::Parent && !AnyContainsNext(nodes));
        if (isOrdered && end == path.steps.end())
            return std::ranges::all_of(nodes, [&](NodeData* node) { return Follow(step, end, *node, function); });

        Nodes next;
        for (NodeData* node : nodes)
            Follow(step, end, *node, AddTo(next));
        found = isOrdered ? std::move(next) : InDocumentOrder(next);
        nodes = found;
        step = end;
    }
    return std::ranges::all_of(nodes, [&](NodeData* node) { return function(*node); });
}

Search::StepIterator Search::EndOfOrder(StepIterator begin, StepIterator end)
{
    const auto breaksOrder = [](const Step& step, const Step& next) {
        if (next.axis == Axis::Attribute)
            return false;
        return step.axis != Axis::Child || next.axis == Axis::Parent;
    };
    const StepIterator last = std::adjacent_find(begin, end, breaksOrder);
    return last == end ? end : last + 1;
}

template <typename Function>
bool Search::Follow(StepIterator step, StepIterator end, NodeData& context, const Function& function)
{
    if (step == end)
        return function(context);
    std::vector<std::size_t> positions(step->hasPosition ? step->conditions.size() : 0);
    return ForEachInStep(*step, context, [&](NodeData& node) {
        for (std::size_t i = 0; i < step->conditions.size(); ++i) {
            const Condition& condition = step->conditions[i];
            const bool holds = condition.kind == Condition::Kind::Position ? positions[i]++ == condition.position
                                                                           : Holds(condition, node);
            if (!holds)
                return true;
        }
        return Follow(step + 1, end, node, function);
    });
}

template <typename Function>
bool Search::ForEachInStep(const Step& step, NodeData& context, const Function& function)
{
    const auto isFound = [&](const NodeData& node) {
        return node.type == NodeType::Element && Matches(step.name, node);
    };
    switch (step.axis) {
    case Axis::Self:
        return function(context);
    case Axis::Parent:
        return !context.parent || function(*context.parent);
    case Axis::Child:
        for (NodeData* child = context.children.first; child; child = child->next) {
            if (isFound(*child) && !function(*child))
                return false;
        }
        return true;
    case Axis::SelfOrDescendant:
        if (!function(context))
            return false;
        [[fallthrough]];
    case Axis::Descendant:
        for (NodeData* node = NextBelow(context, context); node; node = NextBelow(context, *node)) {
            if (isFound(*node) && !function(*node))
                return false;
        }
        return true;
    case Axis::Attribute:
        for (NodeData* attribute = context.attributes.first; attribute; attribute = attribute->next) {
            if (Matches(step.name, *attribute) && !function(*attribute))
                return false;
        }
        return true;
    case Axis::Alternatives:
        break;
    }
    const Nodes found = FindAlternatives(step.alternatives, context);
    return std::all_of(found.begin(), found.end(), [&](NodeData* node) { return function(*node); });
}

Nodes Search::FindAlternatives(const std::vector<Path>& paths, NodeData& context)
{
    Nodes found;
    for (const Path& path : paths)
        ForEachMatch(path, context, AddTo(found));
    return paths.size() == 1 ? found : InDocumentOrder(found);
}

bool Search::Matches(const NameTest& test, const NodeData& node) const
{
    const NodeName& name = *node.name;
    if (test.written.empty())
        return node.type == NodeType::Element || name.Uri() != DeclarationUri;
    if (test.prefix.empty())
        return name.Qualified() == test.written;
    if (name.Base() != test.base)
        return false;

    const auto& uris = m_prefixes.uris;
    const auto declared =
        std::find_if(uris.begin(), uris.end(), [&test](const auto& prefix) { return prefix.first == test.prefix; });
    if (declared == uris.end())
        return name.Qualified() == test.written;
    const std::u16string_view uri = NamespaceOf(node);
    return uri.empty() ? name.Qualified() == test.written : uri == declared->second;
}

bool IsEqual(const NodeData& node, const std::variant<std::u16string, double>& value)
{
    const std::u16string below = HasValue(node.type) ? std::u16string() : TextBelow(node);
    const std::u16string_view text = HasValue(node.type) ? node.value : below;
    if (const auto* const expected = std::get_if<std::u16string>(&value))
        return text == *expected;
    const auto number = ParseNumber<double>(text);
    return number && number.value == std::get<double>(value);
}

bool Search::Holds(const Condition& condition, NodeData& node)
{
    const auto holds = [&](const Condition& operand) { return Holds(operand, node); };
    switch (condition.kind) {
    case Condition::Kind::Position:
        return false;
    case Condition::Kind::Exists:
        return !ForEachMatch(condition.path, node, [](const NodeData&) { return false; });
    case Condition::Kind::Not:
        return !holds(condition.operands.front());
    case Condition::Kind::And:
        return std::all_of(condition.operands.begin(), condition.operands.end(), holds);
    case Condition::Kind::Equals:
        break;
    }
    return !ForEachMatch(condition.path, node,
                         [&condition](const NodeData& found) { return !IsEqual(found, condition.value); });
}

template <typename Function>
void ForEachMatch(NodeData& context, std::u16string_view query, const Function& function)
{
    static QueryCache& cache = *new QueryCache;
    Search(context).ForEachMatch(*cache.Get(query), context, function);
}

/// Returns the name in "./@name" or "@name", which are by far the most frequent queries. It is empty for others.
std::u16string_view PlainAttributeName(std::u16string_view query)
{
    if (query.starts_with(u"./"))
        query.remove_prefix(2);
    if (!query.starts_with(u'@'))
        return {};
    const std::u16string_view name = query.substr(1);
    return std::ranges::all_of(name, IsAsciiLetter) ? name : std::u16string_view();
}

} // namespace

NodeData* SelectFirst(NodeData& context, std::u16string_view query)
{
    const std::u16string_view name = PlainAttributeName(query);
    if (!name.empty())
        return FindAttribute(context, name);
    NodeData* first = nullptr;
    ForEachMatch(context, query, [&first](NodeData& node) {
        first = &node;
        return false;
    });
    return first;
}

std::vector<NodeData*> SelectAll(NodeData& context, std::u16string_view query)
{
    Nodes all;
    ForEachMatch(context, query, AddTo(all));
    return all;
}

} // namespace Xml
