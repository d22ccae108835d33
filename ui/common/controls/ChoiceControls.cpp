#include "ui/common/controls/ChoiceControls.h"

#include "platform/text/Numbers.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/UIController.h"

#include <QCheckBox>
#include <QRadioButton>

namespace {

constexpr int buttonHeight = 16;
/// Lines up the first button with the label and the status icon.
constexpr int firstTop = 4;
constexpr int rowHeight = 26;
/// The width of the box or ring before a caption, with the gaps around it.
constexpr int markWidth = 25;
constexpr int optionWidth = 100;
constexpr int optionGap = 10;

RowGeometry GeometryOf(const std::vector<BitEnumerator>& bits)
{
    int width = 0;
    for (const BitEnumerator& bit : bits)
        width = std::max(width, TextWidth(bit.label));
    const int height = firstTop + static_cast<int>(bits.size()) * rowHeight - (rowHeight - buttonHeight);
    return {.field = {width + markWidth, std::max(height, buttonHeight)}, .unitWidth = 0};
}

/// Places the options one after the other, and wraps them after a given number.
struct OptionGrid
{
    int perLine;
    bool isHorizontal;

    explicit OptionGrid(const ControlDescription& description)
        : perLine(static_cast<int>(std::clamp<std::uint32_t>(description.itemsEachLine, 0, 1000)))
        , isHorizontal(description.isHorizontal)
    {
        if (perLine == 0)
            perLine = 1000;
    }

    QRect PlaceOf(int index) const
    {
        const int inLine = index % perLine;
        const int line = index / perLine;
        const QPoint cell = isHorizontal ? QPoint(inLine, line) : QPoint(line, inLine);
        return {cell.x() * (optionWidth + optionGap), firstTop + cell.y() * rowHeight, optionWidth, buttonHeight};
    }

    RowGeometry Around(int count) const
    {
        QRect all(0, 0, optionWidth, buttonHeight);
        for (int index = 0; index < count; ++index)
            all |= PlaceOf(index);
        return {.field = all.size(), .unitWidth = 0};
    }
};

/// Keeps the text of a disabled button easy to read.
void KeepInk(QWidget& button)
{
    QPalette palette;
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, Colour::Ink);
    button.setPalette(palette);
}

} // namespace

CFdtBitEnumeratedControl::CFdtBitEnumeratedControl(const ControlDescription& description, IApplicationView& view,
                                                   IUIController* controller)
    : CValueControl(description, view, controller, GeometryOf(description.bits))
{
    auto* const field = new QWidget(this);
    int top = firstTop;
    for (const BitEnumerator& bit : description.bits) {
        auto* const box = new QCheckBox(ToQtLabel(bit.label), field);
        box->setGeometry(0, top, TextWidth(bit.label) + markWidth, buttonHeight);
        KeepInk(*box);
        SetToolTip(*box, bit.toolTip);
        connect(box, &QCheckBox::clicked, this,
                [this, mask = bit.mask](bool isChecked) { OnBitClicked(mask, isChecked); });
        m_bits.push_back({bit.mask, box});
        top += rowHeight;
    }
    SetField(*field);
    if (controller)
        m_validator = CreateValidator(description.validator, controller->GetTextResource());
}

void CFdtBitEnumeratedControl::SetValue(std::uint32_t value)
{
    m_value = value;
    for (const Bit& bit : m_bits)
        bit.box->setChecked((value & bit.mask) == bit.mask);
}

void CFdtBitEnumeratedControl::OnBitClicked(std::uint32_t mask, bool isChecked)
{
    const std::uint32_t value = isChecked ? m_value | mask : m_value & ~mask;
    if (value == m_value)
        return;
    m_value = value;
    BeginEntry();
    CValueEvent event(GetValueSource(), GetShownValue(), !FindInvalidValue());
    Raise(event);
}

void CFdtBitEnumeratedControl::ShowValue(const std::u16string& value)
{
    SetValue(value.empty() ? 0 : CConversions::to_uint(value));
}

std::u16string CFdtBitEnumeratedControl::GetShownValue() const
{
    return PrintNumber(m_value);
}

std::optional<std::u16string> CFdtBitEnumeratedControl::FindInvalidValue() const
{
    return m_validator ? m_validator->FindError(GetShownValue()) : std::nullopt;
}

void CFdtBitEnumeratedControl::ApplyData(const ControlData& answer)
{
    if (GetController())
        m_validator = CreateValidator(answer.validator, GetController()->GetTextResource());
    ApplyToolTip(answer);
    ApplyLabel(answer);
    ApplyRefreshing(answer);
    ApplyAvailable(answer);
    if (answer.value)
        ApplyValue(*answer.value);
    if (!IsAvailable() && !HasEntry())
        SetValue(0);
    SetSemanticError(answer.inconsistentFlag ? answer.inconsistentFlag : answer.semanticError);
    ApplyEnabled(answer);
    ApplyModified(answer);
}

void CFdtBitEnumeratedControl::SetFieldEditable(bool isEditable)
{
    for (const Bit& bit : m_bits)
        bit.box->setEnabled(isEditable);
}

CFdtOptionControl::CFdtOptionControl(const ControlDescription& description, IApplicationView& view,
                                     IUIController* controller)
    : CValueControl(description, view, controller, OptionGrid(description).Around(description.choices.GetCount()))
    , m_choices(description.choices)
{
    // Option buttons exclude all others with the same parent, so each control gives them a parent of their own.
    auto* const field = new QWidget(this);
    const OptionGrid grid(description);
    for (const CChoice& choice : m_choices.GetChoices()) {
        auto* const button = new QRadioButton(ToQtLabel(choice.caption), field);
        KeepInk(*button);
        button->setGeometry(grid.PlaceOf(static_cast<int>(m_buttons.size())));
        connect(button, &QRadioButton::clicked, this, [this, tag = choice.tag] { OnOptionClicked(tag); });
        m_buttons.push_back(button);
    }
    SetField(*field);
    CFdtOptionControl::ShowValue(m_choices.GetChoice(0).tag);
}

void CFdtOptionControl::ShowValue(const std::u16string& tag)
{
    const std::int32_t index = m_choices.SelectByTag(tag);
    for (QRadioButton* button : m_buttons) {
        // An exclusive group doesn't allow its last choice to be cleared.
        button->setAutoExclusive(false);
        button->setChecked(index >= 0 && button == m_buttons[static_cast<std::size_t>(index)]);
        button->setAutoExclusive(true);
    }
}

void CFdtOptionControl::OnOptionClicked(const std::u16string& tag)
{
    if (tag == m_choices.GetSelectedChoice().tag)
        return;
    ShowValue(tag);
    BeginEntry();
    CValueEvent event(GetValueSource(), GetShownValue());
    Raise(event);
}

void CFdtOptionControl::ApplyData(const ControlData& answer)
{
    ApplyToolTip(answer);
    ApplyLabel(answer);
    ApplyAvailable(answer);
    ApplySemanticError(answer);
    ApplyModified(answer);
    ApplyRefreshing(answer);
    ApplyValue(answer.value ? *answer.value : m_choices.GetChoice(0).tag);
    ApplyEnabled(answer);
}

void CFdtOptionControl::SetFieldEditable(bool isEditable)
{
    for (QRadioButton* button : m_buttons)
        button->setEnabled(isEditable);
}
