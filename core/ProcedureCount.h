#pragma once

#include <atomic>

/// Counts the procedures of an instance that are running or queued, and may need the user.
class CProcedureCount
{
public:
    void Add()
    {
        ++m_count;
        ++s_countOfAll;
    }
    void Remove()
    {
        --m_count;
        --s_countOfAll;
    }
    bool IsAnyLeft() const { return m_count > 0; }
    /// Returns whether a procedure of any valve is left. All valves share the thread on which users answer.
    static bool IsAnyLeftAnywhere() { return s_countOfAll > 0; }

private:
    std::atomic<int> m_count = 0;
    static inline std::atomic<int> s_countOfAll = 0;
};
