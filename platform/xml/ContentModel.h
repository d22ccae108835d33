#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace Xml {

/// Refers to a name and its namespace in a document.
struct QualifiedNameView
{
    std::u16string_view namespaceUri;
    std::u16string_view name;
};

/// Holds a copy of a name and its namespace.
struct QualifiedName
{
    std::u16string namespaceUri;
    std::u16string name;

    friend bool operator==(const QualifiedName& left, const QualifiedNameView& right)
    {
        return left.name == right.name && left.namespaceUri == right.namespaceUri;
    }
};

/// Describes which child elements may follow each other. It is an automaton with a state for each place where the
/// schema names an element. So a list is checked in one pass, however deep the groups of the schema are nested.
class ContentModel
{
public:
    /// Describes a part of the model while it is being built, by the states that the part can begin and end with.
    struct Part
    {
        std::vector<std::size_t> first;
        std::vector<std::size_t> last;
        bool isOptional = true;
    };

    Part AddElement(QualifiedName name);
    Part AddSequence(const Part& part, const Part& next);
    Part AddChoice(const Part& part, const Part& other);
    /// Allows the part any number of times in a row, but at least once unless it is optional.
    Part AddRepetition(Part part);
    /// Ends the construction.
    void SetWhole(const Part& part);

    bool Mentions(const QualifiedNameView& name) const;

    /// Checks the children of one element, one after the other.
    class Walk
    {
    public:
        explicit Walk(const ContentModel& model);

        /// Returns false and changes nothing when no such element may come next.
        bool Take(const QualifiedNameView& name);
        bool IsComplete() const;
        /// Returns the names that may come next, for messages.
        std::u16string Expected() const;

    private:
        const ContentModel& m_model;
        std::vector<std::size_t> m_states;
    };

private:
    struct State
    {
        QualifiedName name;
        std::vector<std::size_t> next;
        bool isEnd = false;
    };

    void Connect(const Part& part, const Part& next);

    /// The first state is the one before all children.
    std::vector<State> m_states = std::vector<State>(1);
};

} // namespace Xml
