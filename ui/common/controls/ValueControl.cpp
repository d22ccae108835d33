/*
 * Lays out a row of label, status icon, field and unit, and keeps it in step with the answers it
 * is given. The constructor makes the labels, but the row is complete only once a derived class
 * has handed over its field through SetField, as the fitting and colouring methods dereference
 * m_field. Later answers go through the Apply methods, which change nothing when the answer lacks
 * their item. Changes of state or of the right to edit end in ShowFieldState.
 */
#include "ui/common/controls/ValueControl.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/IconCache.h"

#include <QLabel>
#include <utility>

namespace {

constexpr int iconSize = 16;
constexpr int gap = 10;
/// The height of the first line, which holds the icon and the unit. Some fields are higher.
constexpr int rowHeight = 24;
/// Centres a single line of text beside the field.
constexpr int singleLineTop = 5;

/// Shows the state of the field by its colours. Call it only when the state or the right to edit changes.
void ShowFieldState(QWidget& field, DataState state, bool isEditable)
{
    // An error hides a modification, and both hide the right to edit. A value that is NotAvailable
    // gets the same fill as a normal one and differs by its text colour.
    const QRgb fill = state == DataState::SemanticError ? Colour::WrongField
                      : state == DataState::Modified    ? Colour::ChangedField
                      : isEditable                      ? Colour::Field
                                                        : Colour::Page;
    QPalette palette; // only what is set here goes before the root's
    palette.setColor(QPalette::Base, fill == Colour::Page ? QColor(Qt::transparent) : QColor(fill));
    palette.setColor(QPalette::Button, fill); // a transparent one turns black
    if (state == DataState::NotAvailable)
        for (const auto role : {QPalette::Text, QPalette::ButtonText})
            palette.setColor(role, Colour::Quiet);
    field.setPalette(palette);
    field.setProperty("frame", fill != Colour::Page); // text fields, lists and dates have it
}

} // namespace

QPixmap GetStateIcon(DataState state, const QWidget& widget)
{
    return GetStateIcon(state).pixmap(QSize(iconSize, iconSize), widget.devicePixelRatioF());
}

QLabel* AddLabel(QWidget* parent, QRect place, Qt::Alignment alignment)
{
    auto* const label = new QLabel(parent);
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(alignment);
    label->setGeometry(place);
    return label;
}

int CValueControl::labelWidth = 160;

CValueControl::CValueControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                             const RowGeometry& geometry)
    : CFdtControlBase(description, view, controller)
    , m_geometry(geometry)
    , m_label(AddLabel(this, QRect(0, 0, labelWidth, geometry.labelHeight)))
    , m_icon(AddLabel(this, QRect(labelWidth, 0, iconSize, rowHeight)))
    , m_unit(AddLabel(this, QRect(0, 0, geometry.unitWidth, geometry.field.height())))
{
    if (description.labelLines > 1)
        m_geometry.labelHeight = description.labelLines * m_label->fontMetrics().height();
    m_label->setWordWrap(true);
    m_icon->setAlignment(Qt::AlignCenter);
    SetLabel(description.label);
    m_unit->setText(ToQt(description.unit));
}

// Needs a derived object whose SetFieldEditable can already run, because UpdateEnableState calls
// it. Field and unit are placed first, since FitToUnit and FitToLabel work from their positions.
void CValueControl::SetField(QWidget& field)
{
    m_field = &field;
    if (m_geometry.isLabelAbove) {
        // The label also covers the unit's column, as many texts are longer than the field.
        m_label->setGeometry(iconSize + gap, 0, m_geometry.field.width() + gap + m_geometry.unitWidth,
                             m_geometry.labelHeight);
        m_icon->setGeometry(0, m_geometry.labelHeight, iconSize, m_geometry.field.height());
    }
    // QRect::right() is x + width - 1, hence the 1. With a label of 160 beside the field, the icon
    // covers 160 to 175 and the field starts at 186. With the label above, the field starts at 26,
    // in line with the label.
    const QPoint place(m_icon->geometry().right() + 1 + gap, m_icon->y());
    field.setGeometry(QRect(place, m_geometry.field));
    m_unit->move(place.x() + m_geometry.field.width() + gap, place.y());
    FitToUnit();
    FitToLabel();
    UpdateEnableState();
}

void CValueControl::FitToUnit()
{
    const int unitWidth = std::max(m_geometry.unitWidth, TextWidth(FromQt(m_unit->text())));
    m_unit->resize(unitWidth, m_unit->height());
    // Without any unit width, the control ends at the field. With the usual sizes and a label of
    // 160 beside the field, the unit starts at 346 and the control is 386 wide.
    resize(unitWidth > 0 ? m_unit->x() + unitWidth : m_field->x() + m_field->width(), height());
}

void CValueControl::FitToLabel()
{
    // Starts from the height in the geometry, so that the label shrinks again when a short text
    // follows a long one. A label above the field keeps its height, because the field is right
    // below it.
    if (!m_geometry.isLabelAbove)
        m_label->resize(m_label->width(), std::max(m_geometry.labelHeight, m_label->heightForWidth(m_label->width())));
    resize(width(), std::max(m_label->height(), m_field->geometry().bottom() + 1));
}

void CValueControl::SetLabel(std::u16string_view text)
{
    m_label->setText(ToQt(text));
    const int roundingError = 2; // the label breaks lines by the exact widths of its words
    const bool isSingleLine =
        TextWidth(text) <= m_label->width() - roundingError && text.find(u'\n') == std::u16string_view::npos;
    m_label->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    m_label->setContentsMargins(0, isSingleLine && !m_geometry.isLabelAbove ? singleLineTop : 0, 0, 0);
}

void CValueControl::UpdateEnableState()
{
    const bool isEditable = IsFieldEditable();
    // The empty optional differs from both values, so the first call goes through.
    if (std::exchange(m_isShownEditable, isEditable) == isEditable)
        return;
    SetFieldEditable(isEditable);
    ShowFieldState(*m_field, GetDataState(), isEditable);
}

void CValueControl::ShowDataState(DataState state, const std::u16string& toolTip)
{
    m_icon->setPixmap(GetStateIcon(state, *this));
    SetToolTip(*m_icon, toolTip);
    ShowFieldState(*m_field, state, IsFieldEditable());
}

void CValueControl::ApplyLabel(const ControlData& answer)
{
    if (!answer.label || ToQt(*answer.label) == m_label->text())
        return;
    SetLabel(*answer.label);
    FitToLabel();
}

void CValueControl::ApplyToolTip(const ControlData& answer)
{
    if (answer.toolTip)
        SetToolTip(*m_label, *answer.toolTip);
}

// With a field 150 wide, a text wider than 140 goes into the tooltip. Otherwise an empty one is
// passed, as an earlier, longer text may still be there.
void CValueControl::ExplainCutText(const QString& text)
{
    constexpr int textMargin = 10;
    const std::u16string shown = FromQt(text);
    SetToolTip(*m_field, TextWidth(shown) > m_geometry.field.width() - textMargin ? shown : std::u16string());
}

// Only the widths of the unit and the control change. The field stays where it is.
void CValueControl::ApplyUnit(const ControlData& answer)
{
    if (!answer.unit || ToQt(*answer.unit) == m_unit->text())
        return;
    m_unit->setText(ToQt(*answer.unit));
    FitToUnit();
}
