#pragma once

#include "ui/common/controls/ControlBase.h"

class QLabel;

/// A heading: bold, followed by a line to the end of the layout.
class CFdtCaptionControl : public CFdtControlBase
{
public:
    CFdtCaptionControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

    void SetLayoutWidth(int width) override;

protected:
    void ApplyData(const ControlData& answer) override;
    void paintEvent(QPaintEvent* event) override;

private:
    std::u16string m_text;
    int m_lineEnd = 0;
};

/// A block of text. Its height follows from the text.
class CFdtStaticTextControl : public CFdtControlBase
{
public:
    CFdtStaticTextControl(const ControlDescription& description, IApplicationView& view, IUIController* controller);

protected:
    void ApplyData(const ControlData& answer) override;

private:
    void SetLabel(std::u16string_view text);

    const int m_smallestHeight;
    QLabel* m_text;
};
