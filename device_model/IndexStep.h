#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <stdexcept>

/// Describes one step on the way through arrays and collections. It is the number of an element or member, or the id of
/// the parameter whose current value is that number.
struct IndexStep
{
    std::int32_t value;
    bool isReference = false;

    constexpr IndexStep(std::int32_t number, bool isParameterId = false) : value(number), isReference(isParameterId) {}
    friend constexpr bool operator==(IndexStep, IndexStep) = default;
};

/// Makes a step that depends on the current value of a parameter.
constexpr IndexStep ValueOf(std::int32_t parameterId)
{
    return {parameterId, true};
}

/// Means that the path ends at the array or collection itself.
inline constexpr IndexStep NoStep = -1;

/// Lists the steps from an array or collection to a parameter, such as `{0, 36, 1}` or `{ValueOf(721), 0}`.
class IndexPath
{
public:
    constexpr IndexPath() = default;
    constexpr IndexPath(std::initializer_list<IndexStep> steps) : m_count(steps.size())
    {
        if (steps.size() > m_steps.size())
            throw std::length_error("An index path has too many steps");
        std::copy(steps.begin(), steps.end(), m_steps.begin());
    }

    constexpr operator std::span<const IndexStep>() const { return {m_steps.data(), m_count}; }
    constexpr bool IsEmpty() const { return m_count == 0; }

private:
    std::array<IndexStep, 4> m_steps{NoStep, NoStep, NoStep, NoStep};
    std::size_t m_count = 0;
};
