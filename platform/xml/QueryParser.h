#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// These structures describe a parsed query. Query.h describes the language.

namespace Xml {

struct Condition;
struct Path;

enum class Axis
{
    Self,
    Parent,
    Child,
    Descendant,
    SelfOrDescendant,
    Attribute,
    Alternatives,
};

/// Holds the name of an element or attribute in a query. It is empty for "*".
struct NameTest
{
    std::u16string written;
    std::u16string prefix;
    std::u16string base;
};

struct Step
{
    Axis axis;
    NameTest name = {};
    std::vector<Path> alternatives = {};
    std::vector<Condition> conditions = {};
    bool hasPosition = false;
};

struct Path
{
    bool startsAtTop = false;
    std::vector<Step> steps = {};
};

struct Condition
{
    enum class Kind
    {
        Position,
        Exists,
        Equals,
        Not,
        And,
    };

    Kind kind;
    std::size_t position = 0;
    Path path = {};
    std::variant<std::u16string, double> value = {};
    std::vector<Condition> operands = {};
};

/// Throws a `ComError` that tells what is wrong, and where.
Path ParseQuery(std::u16string_view text);

} // namespace Xml
