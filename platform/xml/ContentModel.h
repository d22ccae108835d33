#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace Xml {

/// A name and the namespace that gives it its meaning, as they stand in a document.
struct QualifiedNameView
{
    std::u16string_view namespaceUri;
    std::u16string_view name;
};

/// The same, kept.
struct QualifiedName
{
    std::u16string namespaceUri;
    std::u16string name;

    friend bool operator==(const QualifiedName& left, const QualifiedNameView& right)
    {
        return left.name == right.name && left.namespaceUri == right.namespaceUri;
    }
};

/// Which child elements may follow each other. It is an automaton with a state for each place where the schema names
/// an element, so that a list is checked in one pass, however the groups of the schema nest.
class ContentModel
{
public:
    /// A piece of the model under construction: the states that it can begin and end with.
    struct Part
    {
        std::vector<std::size_t> first;
        std::vector<std::size_t> last;
        bool isOptional = true;
    };

    Part AddElement(QualifiedName name);
    Part AddSequence(const Part& part, const Part& next);
    Part AddChoice(const Part& part, const Part& other);
    /// The part any number of times in a row, but at least once unless it is optional.
    Part AddRepetition(Part part);
    /// Ends the construction.
    void SetWhole(const Part& part);

    bool Mentions(const QualifiedNameView& name) const;

    /// Walks along the children of one element.
    class Walk
    {
    public:
        explicit Walk(const ContentModel& model);

        /// Returns false, and stays where it is, when no such element may come next.
        bool Take(const QualifiedNameView& name);
        bool IsComplete() const;
        /// The names that may come next, for messages.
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

    /// The first one stands before all children.
    std::vector<State> m_states = std::vector<State>(1);
};

} // namespace Xml
