#pragma once

#include "platform/com/Unknown.h"

class QWidget;

/// Lets a frame put the window of a user interface into its own. Both must use the same Qt library.
class IHostedWindow : public IUnknown
{
public:
    static constexpr Guid Iid = u"5C3E0B52-8E0A-4B2F-9B0D-6C5D1E7A4F31"_guid;

    /// The parent owns the window and may delete it at any time. Call it once, before `Init`, on the thread of the
    /// `QApplication`.
    virtual HRESULT CreateIn(QWidget* parent, QWidget** window) = 0;
};
