#include "ui/common/controls/FloatBarControl.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIController.h"
#include "ui/common/controls/ValueControl.h"

#include <QLabel>
#include <QProgressBar>
#include <algorithm>

CFdtFloatBarControl::CFdtFloatBarControl(const ControlDescription& description, IApplicationView& view,
                                         IUIController* controller)
    : CFdtControlBase(description, view, controller)
{
    constexpr int margin = 5;
    constexpr int left = 16 + margin;
    constexpr int rowHeight = 24;
    const int width = CValueControl::labelWidth;
    const std::u16string_view direction = description.element.GetAttribute(Ui::Attribute::HorizontalBar);
    const bool isHorizontal = direction.empty() ? !description.element.FindAttribute(Ui::Attribute::HorizontalBar)
                                                : CConversions::to_bool(direction);
    m_icon = AddLabel(this, {0, 0, 16, 16}, Qt::AlignTop);
    m_label = AddLabel(this, {left, 0, width, rowHeight}, Qt::AlignTop);
    m_label->setText(ToQt(description.label));
    m_bar = new QProgressBar(this);
    m_bar->setTextVisible(false);
    m_bar->setOrientation(isHorizontal ? Qt::Horizontal : Qt::Vertical);
    if (isHorizontal) {
        const int length = margin + 2 * width;
        const int under = 2 * (margin + rowHeight);
        m_value = AddLabel(this, {left + margin + width, 0, width, rowHeight}, Qt::AlignRight);
        m_bar->setGeometry(left, margin + rowHeight, length, rowHeight);
        m_minimum = AddLabel(this, {left, under, width / 2, 32}, Qt::AlignTop);
        m_maximum = AddLabel(this, {left + length - width / 2, under, width / 2, 32}, Qt::AlignRight);
    } else {
        const int top = 2 * (margin + rowHeight);
        const int height = width * 3 / 2;
        const int beside = left + margin + rowHeight;
        m_value = AddLabel(this, {left, margin + rowHeight, width, rowHeight}, Qt::AlignTop);
        m_bar->setGeometry(left, top, rowHeight, height);
        m_minimum = AddLabel(this, {beside, top + height - 16, width / 2, 32}, Qt::AlignTop);
        m_maximum = AddLabel(this, {beside, top, width / 2, 32}, Qt::AlignTop);
    }
    m_value->setFont(ControlFont(Font::Bold));
    resize(childrenRect().size());
}

std::optional<double> CFdtFloatBarControl::FindShare() const
{
    try {
        const double minimum = CConversions::to_double(m_minimumText);
        const double maximum = CConversions::to_double(m_maximumText);
        const double value = CConversions::to_double(m_valueText);
        return maximum == minimum ? (value - minimum) : (value - minimum) / (maximum - minimum);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

void CFdtFloatBarControl::ApplyData(const ControlData& answer)
{
    const auto take = [&](const ControlAttribute& attribute, std::u16string& text, QLabel& label) {
        if (attribute)
            label.setText(ToQt((text = *attribute) + answer.unit.value_or(u"")));
    };
    ApplyAvailable(answer);
    take(answer.value, m_valueText, *m_value);
    take(answer.minimum, m_minimumText, *m_minimum);
    take(answer.maximum, m_maximumText, *m_maximum);
    if (const std::optional<double> share = FindShare())
        m_bar->setValue(static_cast<int>(std::clamp(*share, 0.0, 1.0) * 100));
    ApplySemanticError(answer);
    if (answer.label)
        m_label->setText(ToQt(*answer.label));
    if (answer.toolTip)
        SetToolTip(*m_label, *answer.toolTip);
    ApplyRefreshing(answer);
    try {
        ApplyVisible(answer);
    } catch (const std::exception&) {
        // The visibility stays as it is.
    }
}

std::optional<std::u16string> CFdtFloatBarControl::FindInvalidValue() const
{
    const std::optional<double> share = FindShare();
    if ((!share || *share < 0 || *share > 1) && GetController())
        return GetController()->GetTextResource().GetText(TextKey{u"FdtFloatBarControl_Value_Out_Of_Range"});
    return std::nullopt;
}

void CFdtFloatBarControl::ShowDataState(DataState state, const std::u16string& toolTip)
{
    m_icon->setPixmap(GetStateIcon(state, *this));
    SetToolTip(*m_icon, toolTip);
}
