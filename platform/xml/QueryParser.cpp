/*
 * Reads a query by recursive descent and builds the tree of paths, steps and conditions that
 * describes it. Alternatives hold paths, paths hold steps, and steps hold conditions, which may
 * hold alternatives again. All the methods share one text, one reading position and one nesting
 * depth. The first mistake throws a `ComError` and ends the parse, so a partial tree is never
 * returned.
 */
#include "platform/xml/QueryParser.h"

#include "platform/com/ComError.h"
#include "platform/text/Characters.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Xml {

namespace {

/// These limits keep the parser from using too much stack.
constexpr int maximalDepth = 32;
// Counts for one path. A step such as `//a[0]` takes two, while a bare `.` takes none.
constexpr std::size_t maximalSteps = 256;
// Checked before a position is cast to `std::size_t`. The limit fits into 32 bits, so the cast
// can't overflow.
constexpr double maximalPosition = 1e9;

bool IsNameStart(char16_t unit)
{
    // Units from 0x80 are all accepted, including both halves of a surrogate pair, so names in any
    // script pass without a table of characters.
    return IsAsciiLetter(unit) || unit == u'_' || unit >= 0x80;
}

// A minus or dot inside a name belongs to it: `a-1.b` is one name.
bool IsNameUnit(char16_t unit)
{
    return IsNameStart(unit) || IsDigit(unit) || unit == u'-' || unit == u'.';
}

class QueryParser
{
public:
    explicit QueryParser(std::u16string_view text) : m_text(text) {}

    Path ParseAll()
    {
        Path path = ParseAlternatives();
        // `a b` parses as the path `a` and stops at `b`, which is refused here.
        if (Peek() != End)
            Fail(u"nothing more is expected");
        return path;
    }

private:
    static constexpr char16_t End = u'\0';

    Path ParseAlternatives();
    Path ParsePath();
    void ParseStep(Path& path, bool isDeep);
    Step ParseNode();
    NameTest ParseName();
    std::u16string ParsePlainName();
    Condition ParseConjunction();
    Condition ParseCondition();
    std::variant<std::u16string, double> ParseValue();

    char16_t Peek();
    bool Take(std::u16string_view token);
    bool TakeWord(std::u16string_view word);
    void Expect(std::u16string_view token);
    [[noreturn]] void Fail(std::u16string_view reason) const;

    // This is only a view, so the text must outlive the parser. The finished tree holds copies.
    std::u16string_view m_text;
    std::size_t m_position = 0;
    int m_depth = 0;
};

Path QueryParser::ParseAlternatives()
{
    // Parentheses and the paths in conditions come through here again, so `a[b[c]]` reaches depth
    // 3.
    if (++m_depth > maximalDepth)
        Fail(u"it is nested too deeply");
    std::vector<Path> paths;
    do {
        paths.push_back(ParsePath());
    } while (Take(u"|"));
    --m_depth;
    if (paths.size() == 1)
        return std::move(paths.front());
    // `a | b` becomes a path with a single step that holds both paths. Each of them keeps its own
    // `startsAtTop`, as in `/a | b`.
    return {.steps = {{.axis = Axis::Alternatives, .alternatives = std::move(paths)}}};
}

Path QueryParser::ParsePath()
{
    Path path;
    // `//` must be tried first, because `/` also matches its beginning.
    bool isDeep = Take(u"//");
    path.startsAtTop = isDeep || Take(u"/");
    // A lone `/` is a full path only before the end, `|` or `)`. After `//` a step must follow.
    const bool isTopAlone = path.startsAtTop && !isDeep && (Peek() == End || Peek() == u'|' || Peek() == u')');
    if (isTopAlone)
        return path;
    while (true) {
        ParseStep(path, isDeep);
        if (path.steps.size() > maximalSteps)
            Fail(u"it has too many steps");
        // The separator decides how the next step searches, so it is carried into the next round.
        isDeep = Take(u"//");
        if (!isDeep && !Take(u"/"))
            return path;
    }
}

void QueryParser::ParseStep(Path& path, bool isDeep)
{
    Step step = ParseNode();
    while (Take(u"[")) {
        step.conditions.push_back(ParseConjunction());
        Expect(u"]");
    }
    // Must be known before the axis is chosen: `//a` becomes one descendant step, but `//a[0]`
    // becomes a self-or-descendant step and a child step, which finds the first `a` in each
    // parent.
    step.hasPosition = std::any_of(step.conditions.begin(), step.conditions.end(), [](const Condition& condition) {
        return condition.kind == Condition::Kind::Position;
    });
    // A position counts within one parent, so such a step must be evaluated for each parent.
    if (isDeep && step.axis == Axis::Child && !step.hasPosition)
        step.axis = Axis::Descendant;
    else if (isDeep)
        path.steps.push_back({.axis = Axis::SelfOrDescendant});

    // A bare `.` changes nothing, so `a/./b` yields the same steps as `a/b`. With a condition it
    // filters and must stay.
    const bool staysWhereItIs = step.axis == Axis::Self && step.conditions.empty();
    if (!staysWhereItIs)
        path.steps.push_back(std::move(step));
}

Step QueryParser::ParseNode()
{
    // Tried before `.`, which would take only the first of the two dots.
    if (Take(u".."))
        return {.axis = Axis::Parent};
    if (Take(u"."))
        return {.axis = Axis::Self};
    if (Take(u"@"))
        return {.axis = Axis::Attribute, .name = ParseName()};
    if (Take(u"(")) {
        Step step{.axis = Axis::Alternatives};
        // Conditions after the closing parenthesis belong to this outer step, so they apply to
        // what the whole group finds and not just to its last path.
        step.alternatives.push_back(ParseAlternatives());
        Expect(u")");
        return step;
    }
    return {.axis = Axis::Child, .name = ParseName()};
}

NameTest QueryParser::ParseName()
{
    if (Take(u"*"))
        return {};
    // `ParsePlainName` doesn't skip white space. It may thus stand before a name, but not around
    // the colon.
    Peek();
    std::u16string name = ParsePlainName();
    const bool hasPrefix = m_text.substr(m_position).starts_with(u':');
    if (!hasPrefix)
        return {.written = name, .prefix = {}, .base = name};
    ++m_position;
    std::u16string base = ParsePlainName();
    return {.written = name + u':' + base, .prefix = name, .base = base};
}

std::u16string QueryParser::ParsePlainName()
{
    const std::u16string_view rest = m_text.substr(m_position);
    if (rest.empty() || !IsNameStart(rest.front()))
        Fail(u"a name is expected");
    const auto length = std::find_if_not(rest.begin(), rest.end(), IsNameUnit) - rest.begin();
    m_position += length;
    return std::u16string(rest.substr(0, length));
}

Condition QueryParser::ParseConjunction()
{
    Condition first = ParseCondition();
    if (!TakeWord(u"and"))
        return first;
    Condition all{.kind = Condition::Kind::And};
    all.operands.push_back(std::move(first));
    do {
        all.operands.push_back(ParseCondition());
    } while (TakeWord(u"and"));
    return all;
}

Condition QueryParser::ParseCondition()
{
    // A name can't begin with a digit, so this must be a position. `[1.5]` and `[1 = 2]` are
    // refused.
    if (IsDigit(Peek())) {
        const double position = std::get<double>(ParseValue());
        if (Peek() != u']' || position != std::floor(position) || position > maximalPosition)
            Fail(u"a position is a whole number alone");
        return {.kind = Condition::Kind::Position, .position = static_cast<std::size_t>(position)};
    }
    // An element may be called `not`. When no parenthesis follows, reading resumes here and takes
    // the word as a name.
    const std::size_t begin = m_position;
    if (TakeWord(u"not") && Take(u"(")) {
        // Directly nested negations don't pass through `ParseAlternatives`, so they must count
        // their depth themselves.
        if (++m_depth > maximalDepth)
            Fail(u"it is nested too deeply");
        Condition negation{.kind = Condition::Kind::Not};
        negation.operands.push_back(ParseConjunction());
        Expect(u")");
        --m_depth;
        return negation;
    }
    m_position = begin;
    Condition condition{.kind = Condition::Kind::Exists, .path = ParseAlternatives()};
    if (Take(u"=")) {
        condition.kind = Condition::Kind::Equals;
        condition.value = ParseValue();
    }
    return condition;
}

std::variant<std::u16string, double> QueryParser::ParseValue()
{
    const char16_t first = Peek();
    const std::u16string_view rest = m_text.substr(m_position);
    if (first == u'\'' || first == u'"') {
        // There are no escapes: the text ends at the next quote of the same kind. For `'ab'` the
        // end is 3, the position advances by 4, and the value has 2 characters.
        const std::size_t end = rest.find(first, 1);
        if (end == rest.npos)
            Fail(u"the text has no end");
        m_position += end + 1;
        return std::u16string(rest.substr(1, end - 1));
    }
    const std::size_t end = std::min(rest.find_first_not_of(u"-.0123456789"), rest.size());
    const auto number = ParseNumber<double>(rest.substr(0, end));
    if (!number)
        Fail(u"a text in quotes or a number is expected");
    m_position += end;
    return number.value;
}

/// Skips white space and returns the next character.
char16_t QueryParser::Peek()
{
    while (m_position < m_text.size() && IsWhiteSpace(m_text[m_position]))
        ++m_position;
    return m_position < m_text.size() ? m_text[m_position] : End;
}

bool QueryParser::Take(std::u16string_view token)
{
    Peek();
    if (!m_text.substr(m_position).starts_with(token))
        return false;
    m_position += token.size();
    return true;
}

bool QueryParser::TakeWord(std::u16string_view word)
{
    Peek();
    const std::u16string_view rest = m_text.substr(m_position);
    // Prevents `notes` from being read as `not` followed by `es`.
    const bool isWhole = rest.size() <= word.size() || !IsNameUnit(rest[word.size()]);
    return isWhole && Take(word);
}

void QueryParser::Expect(std::u16string_view token)
{
    if (!Take(token))
        Fail(Format(u"\"%s\" is expected", token));
}

void QueryParser::Fail(std::u16string_view reason) const
{
    // The position counts UTF-16 units from 0 and marks where reading stopped, such as the opening
    // quote of a text without end.
    throw ComError(E_FAIL, Format(u"The query \"%s\" is malformed at position %u: %s.", m_text, m_position, reason));
}

} // namespace

Path ParseQuery(std::u16string_view text)
{
    return QueryParser(text).ParseAll();
}

} // namespace Xml
