#pragma once

#include "runtime/BaseException.h"

#include <concepts>
#include <utility>

/// Runs the function at the end of the scope, even when an exception ends it. Use it to undo changes in the device.
template <std::invocable Undo>
class CWayBack
{
public:
    explicit CWayBack(Undo undo) : m_undo(std::move(undo)) {}
    ~CWayBack()
    {
        try {
            m_undo();
        } catch (...) {
            LogCurrentException(u"");
        }
    }
    CWayBack(const CWayBack&) = delete;
    CWayBack& operator=(const CWayBack&) = delete;

private:
    Undo m_undo;
};
