#include "ui/common/controls/Indicators.h"

#include "platform/window/Indicators.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/TextLabels.h"
#include "ui/common/controls/UIController.h"

#include <QLabel>
#include <algorithm>

namespace {

constexpr int iconSize = 16;
constexpr int lampSize = 20;
constexpr int lampRow = 25;
/// Leaves room for the status icon.
constexpr QPoint lampOffset{iconSize + 10, 0};

QRgb ColourOf(std::u16string_view bitClass)
{
    constexpr std::pair<std::u16string_view, QRgb> colours[] = {{u"warning", 0xffffff00},
                                                                {u"error", 0xffff0000},
                                                                {u"maintenance_required", 0xff0000ff},
                                                                {u"out_of_specification", 0xffffff00},
                                                                {u"function_check", 0xffff8000},
                                                                {u"failure", 0xffff0000}};
    const auto found = std::ranges::find(colours, bitClass, &std::pair<std::u16string_view, QRgb>::first);
    return found == std::end(colours) ? 0xff00ff00 : found->second;
}

std::optional<double> ReadNumber(std::u16string_view text)
{
    try {
        return CConversions::to_double(text);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

} // namespace

CFdtAnalogDisplayControl::CFdtAnalogDisplayControl(const ControlDescription& description, IApplicationView& view,
                                                   IUIController* controller)
    : CValueControl(description, view, controller), m_gauge(new Gauge(this))
{
    SetField(*m_gauge);
    SetControlData(ControlData(description.element));
}

std::optional<double> CFdtAnalogDisplayControl::GetCurrentValue() const
{
    return IsAvailable() ? ReadNumber(m_value) : std::nullopt;
}

void CFdtAnalogDisplayControl::ApplyData(const ControlData& answer)
{
    m_validator = GetController() ? CreateValidator(answer.validator, GetController()->GetTextResource()) : nullptr;
    ApplyAvailable(answer);
    if (answer.editFormat)
        m_shape.SetEditFormat(*answer.editFormat);
    // What the user has entered for the valve is not yet what it does.
    if (const ControlAttribute& value = answer.deviceValue ? answer.deviceValue : answer.value)
        m_value = *value;
    // Keep the last number when the value isn't one.
    if (m_value.empty())
        m_gauge->Clear();
    else if (const std::optional<double> number = ReadNumber(m_value))
        m_gauge->SetValue(*number, static_cast<int>(m_shape.GetFractionDigits() & 0xFF));
    ApplySemanticError(answer);
    ApplyUnit(answer);
    ApplyLabel(answer);
    ApplyToolTip(answer);
    ApplyRefreshing(answer);
    ApplyVisible(answer);
    ApplyHelpContextId(answer);
}

std::optional<std::u16string> CFdtAnalogDisplayControl::FindInvalidValue() const
{
    return m_validator && !m_value.empty() ? m_validator->FindError(m_value) : std::nullopt;
}

void CFdtAnalogDisplayControl::ShowDataState(DataState state, const std::u16string& toolTip)
{
    CValueControl::ShowDataState(state, toolTip);
    m_gauge->SetCurrent(state != DataState::NotAvailable);
}

CLampControl::CLampControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                           QPoint firstLamp, std::optional<std::uint32_t> onlyMask)
    : CFdtControlBase(description, view, controller)
    , m_firstLamp(firstLamp)
    , m_onlyMask(onlyMask)
    , m_icon(AddLabel(this, QRect(firstLamp - lampOffset, QSize(iconSize, lampSize))))
{
    m_icon->setAlignment(Qt::AlignCenter);
}

void CLampControl::UpdateEnableState()
{
    const bool isEditable = IsEditable();
    // Only the labels turn grey. The lamps keep their colours, which tell the state of the device.
    for (const Lamp& lamp : m_lamps)
        lamp.label->setEnabled(isEditable);
}

void CLampControl::SetBits(const std::vector<BitEnumerator>& bits)
{
    const auto isSame = [](const Lamp& lamp, const BitEnumerator& bit) { return lamp.mask == bit.mask; };
    if (!std::ranges::equal(m_lamps, bits, isSame)) {
        for (const Lamp& lamp : m_lamps) {
            delete lamp.led;
            delete lamp.label;
        }
        m_lamps.clear();
        for (const BitEnumerator& bit : bits) {
            const Lamp lamp{bit.mask, new Led(this), AddLabel(this, {})};
            const QPoint place = m_firstLamp + QPoint(0, static_cast<int>(m_lamps.size()) * lampRow);
            lamp.led->move(place);
            lamp.label->move(place + QPoint(lampRow, 0));
            lamp.led->show();
            lamp.label->show();
            m_lamps.push_back(lamp);
        }
    }
    QSize needed(m_firstLamp.x(), m_firstLamp.y() + lampSize);
    for (std::size_t index = 0; index < m_lamps.size(); ++index) {
        QLabel& label = *m_lamps[index].label;
        label.setText(ToQt(bits[index].label));
        label.resize(TextWidth(bits[index].label) + 2, lampSize);
        SetToolTip(*m_lamps[index].led, bits[index].toolTip);
        SetToolTip(label, bits[index].toolTip);
        needed = needed.expandedTo({label.geometry().right() + 1, label.geometry().bottom() + 1});
    }
    resize(needed.expandedTo({width(), 0}));
}

void CLampControl::ApplyData(const ControlData& answer)
{
    ApplyAvailable(answer);
    ApplyRefreshing(answer);
    ApplyModified(answer);
    SetSemanticError(answer.inconsistentFlag ? answer.inconsistentFlag : answer.semanticError);
    try {
        const std::u16string value = answer.value.value_or(u"0");
        ShowBits(answer.bits, value.empty() ? std::nullopt : std::optional(CConversions::to_ulong(value)));
    } catch (const std::exception&) {
        // Keep the lamps as they are when the value isn't a number.
    }
    UpdateEnableState();
}

void CLampControl::ShowBits(std::vector<BitEnumerator> bits, std::optional<std::uint32_t> value)
{
    if (m_onlyMask)
        std::erase_if(bits, [this](const BitEnumerator& bit) { return bit.mask != *m_onlyMask; });
    if (m_onlyMask && bits.empty())
        return; // nothing was said of this one
    SetBits(bits);
    for (std::size_t index = 0; index < m_lamps.size(); ++index) {
        const Lamp& lamp = m_lamps[index];
        lamp.led->SetOn((value.value_or(0) & lamp.mask) != 0 || (value == 0 && lamp.mask == 0));
        lamp.led->SetColour(ColourOf(bits[index].bitClass));
    }
}

void CLampControl::ShowDataState(DataState state, const std::u16string& toolTip)
{
    m_icon->setPixmap(GetStateIcon(state, *this));
    SetToolTip(*m_icon, toolTip);
}

CFdtBitControl::CFdtBitControl(const ControlDescription& description, IApplicationView& view, IUIController* controller)
    : CLampControl(description, view, controller, lampOffset,
                   TextToULong(description.element.GetAttribute(Ui::Attribute::BitMask)))
{
    SetControlData(ControlData(description.element));
}

CFdtLEDControl::CFdtLEDControl(const ControlDescription& description, IApplicationView& view, IUIController* controller)
    : CLampControl(description, view, controller, lampOffset + QPoint(CValueControl::labelWidth, 0))
    , m_label(AddLabel(this, {0, 0, CValueControl::labelWidth, 32}))
{
    m_label->setWordWrap(true);
    m_label->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    m_label->setContentsMargins(0, 3, 0, 0); // beside the first lamp
    SetControlData(ControlData(description.element));
}

void CFdtLEDControl::ApplyData(const ControlData& answer)
{
    CLampControl::ApplyData(answer);
    if (answer.label)
        m_label->setText(ToQt(*answer.label));
    if (answer.toolTip)
        SetToolTip(*m_label, *answer.toolTip);
}

CFdtLEDControl2::CFdtLEDControl2(const ControlDescription& description, IApplicationView& view,
                                 IUIController* controller)
    : CLampControl(description, view, controller, lampOffset + QPoint(0, 20))
    , m_caption(new CFdtCaptionControl(description, view, controller))
{
    m_caption->setParent(this);
    m_caption->move(0, 0);
    SetControlData(ControlData(description.element));
}

void CFdtLEDControl2::SetLayoutWidth(int width)
{
    m_caption->SetLayoutWidth(width);
    resize(std::max(width, this->width()), height());
}

void CFdtLEDControl2::ApplyData(const ControlData& answer)
{
    CLampControl::ApplyData(answer);
    m_caption->SetControlData(answer);
}
