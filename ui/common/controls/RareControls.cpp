/*
 * Implements a clickable picture, a coloured title bar, a label with a button, a bar that shows
 * where a value lies between two limits, and a field for an IPv4 address. Apart from the title
 * bar, these take new data in ApplyData. User input leaves as an action from the picture and the
 * button, and as a data event from the address field. For the bar, FindShare is the common source
 * of the filled length and of the range error. The address field has to tell the user's typing
 * from its own corrections, which decides when Commit sends.
 */
#include "ui/common/controls/RareControls.h"

#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/window/EntryEnd.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/PushButton.h"
#include "ui/common/shell/TextResource.h"
#include "ui/common/shell/UIController.h"

#include <QBitmap>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QProgressBar>
#include <algorithm>

namespace {

QLabel* AddTopLabel(QWidget* parent, QRect place, Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignTop)
{
    QLabel* const label = AddLabel(parent, place);
    label->setAlignment(alignment);
    return label;
}

// Stands for a missing or unreadable address. FindPicture also uses its location in memory.
constexpr std::u16string_view noAddress = u"0.0.0.0";

/// Returns the address without leading zeros, or "0.0.0.0" when the text isn't an address.
std::u16string ReadAddress(std::u16string_view text)
{
    QStringList parts = ToQt(text).split(u'.');
    for (QString& part : parts) {
        bool isNumber = false;
        const uint number = part.toUInt(&isNumber);
        if (!isNumber || number > 255)
            return std::u16string(noAddress);
        part = QString::number(number);
    }
    // "1.2.3" passes the loop because each part is valid, so the number of parts is tested as
    // well.
    return parts.size() == 4 ? FromQt(parts.join(u'.')) : std::u16string(noAddress);
}

/// Replaces empty parts with 0, and parts that are too large with the largest number.
std::u16string CompleteAddress(const QString& typed)
{
    QStringList parts = typed.split(u'.');
    for (QString& part : parts)
        part = QString::number(std::min(part.toUInt(), 255U));
    return FromQt(parts.join(u'.'));
}

/// Relative paths start at the folder of this library.
QString FindPicture(std::u16string_view path)
{
    // noAddress lives in this library, so its location leads GetModuleDirectory to this library's
    // folder and not to that of the program.
    return ToQt(
        NativePath(IsAbsolutePath(path) ? std::u16string(path) : CombinePath(GetModuleDirectory(&noAddress), path))
            .u16string());
}

/// Makes the background transparent unless the picture has transparent parts. The first corner gives its colour.
QPixmap WithoutBackground(const QImage& picture)
{
    QPixmap shown = QPixmap::fromImage(picture);
    // The null test comes first because an empty picture has no corner pixel to read. Pixels of
    // the corner's colour are masked out everywhere, also inside the picture.
    if (!picture.isNull() && !picture.hasAlphaChannel())
        shown.setMask(QBitmap::fromImage(picture.createMaskFromColor(picture.pixel(0, 0), Qt::MaskOutColor)));
    return shown;
}

} // namespace

CFdtImageControl::CFdtImageControl(const ControlDescription& description, CApplicationViewBase& view,
                                   IUIController* controller)
    : CFdtControlBase(description, view, controller), m_actionId(description.actionId)
{
    Load(description.imagePath, description.imageSize);
}

void CFdtImageControl::UpdateEnableState()
{
    setEnabled(IsEditable());
}

void CFdtImageControl::Load(std::u16string_view path, QSize size)
{
    // The path is stored even if the file can't be loaded. ApplyData compares with it, so the same
    // bad path isn't tried again with each answer, and the earlier picture stays.
    m_path = path;
    m_size = size;
    QPixmap picture = WithoutBackground(QImage(FindPicture(path)));
    if (picture.isNull())
        return;
    m_picture = std::move(picture);
    // A picture must fit on its page.
    constexpr QSize largest{350, 400};
    QSize shown = size.isEmpty() ? m_picture.size() : size;
    // The proportions are kept: 700 x 400 becomes 350 x 200. A picture within both limits isn't
    // enlarged.
    if (shown.width() > largest.width() || shown.height() > largest.height())
        shown.scale(largest, Qt::KeepAspectRatio);
    resize(shown);
    update();
}

void CFdtImageControl::ApplyData(const ControlData& answer)
{
    try {
        ApplyEnabled(answer);
        // A missing width or height counts as 0. This makes the size empty, and Load then uses the
        // picture's own size. If a conversion throws, m_size keeps its old value and a new path in
        // the same answer isn't loaded.
        m_size = {CConversions::to_long(answer.width.value_or(u"0")),
                  CConversions::to_long(answer.height.value_or(u"0"))};
    } catch (const std::exception&) {
        return;
    }
    if (answer.imagePath && *answer.imagePath != m_path)
        Load(*answer.imagePath, m_size);
}

void CFdtImageControl::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // The picture is stretched over the whole control, whose size Load has set.
    painter.drawPixmap(rect(), m_picture);
}

void CFdtImageControl::mouseReleaseEvent(QMouseEvent* event)
{
    // An action number of -1 makes the picture a plain image. An ignored event goes on to the
    // parent widget.
    if (m_actionId == -1 || !GetController() || event->button() != Qt::LeftButton || AreEventsBlocked())
        return event->ignore();
    CActionEvent action(m_actionId);
    GetController()->HandleEvent(action);
}

CFdtStaticControl::CFdtStaticControl(const ControlDescription& description, CApplicationViewBase& view,
                                     IUIController* controller)
    : CFdtControlBase(description, view, controller), m_text(description.label)
{
    resize(400, 20);
}

void CFdtStaticControl::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    // The gradient ends at the current width, so it is built anew for each paint and spans the bar
    // at any size.
    QLinearGradient bar(0, 0, width(), 0);
    bar.setColorAt(0, QColor(32, 151, 64));
    bar.setColorAt(1, QColor(140, 200, 90));
    painter.fillRect(rect(), bar);
    painter.setFont(ControlFont(Font::Bold));
    painter.setPen(Qt::white);
    painter.drawText(rect().adjusted(10, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine, ToQt(m_text));
}

CFdtLabelButtonControl::CFdtLabelButtonControl(const ControlDescription& description, CApplicationViewBase& view,
                                               IUIController* controller)
    : CFdtControlBase(description, view, controller)
    , m_actionId(description.actionId)
    , m_label(AddTopLabel(this, {0, 0, CValueControl::labelWidth, 32}))
    , m_button(new PushButton(this))
{
    m_label->setWordWrap(true);
    m_label->setText(ToQt(description.label));
    m_button->setGeometry(CValueControl::labelWidth + 26, 0, 150, 24);
    if (const std::u16string icon(description.element.GetAttribute(u"icon")); !icon.empty())
        m_button->setIcon(QIcon(FindPicture(icon)));
    connect(m_button, &QPushButton::clicked, this, [this] { RaiseAction(m_actionId); });
    SetControlData(ControlData(description.element));
    // childrenRect covers the label and the button, so the control is sized only after both have
    // their places.
    resize(childrenRect().size());
}

void CFdtLabelButtonControl::UpdateEnableState()
{
    m_button->setEnabled(IsEditable());
}

void CFdtLabelButtonControl::SetButtonText(std::u16string_view text)
{
    const int needed = TextWidth(text) * 13 / 10;
    int width = m_button->width();
    // Widths grow by 75 at a time from the current one. If 180 pixels are needed, 150 becomes 225,
    // and later texts that need up to 225 leave the width alone.
    while (width < needed)
        width += 75;
    m_button->resize(width, m_button->height());
    m_button->setText(ToQtLabel(text));
}

void CFdtLabelButtonControl::ApplyData(const ControlData& answer)
{
    if (answer.toolTip)
        SetToolTip(*m_button, *answer.toolTip);
    ApplyEnabled(answer);
    if (answer.label)
        m_label->setText(ToQt(*answer.label));
    if (answer.buttonText)
        SetButtonText(*answer.buttonText);
}

CFdtFloatBarControl::CFdtFloatBarControl(const ControlDescription& description, CApplicationViewBase& view,
                                         IUIController* controller)
    : CFdtControlBase(description, view, controller)
{
    constexpr int margin = 5;
    constexpr int left = 16 + margin;
    constexpr int rowHeight = 24;
    const int width = CValueControl::labelWidth;
    const std::u16string_view direction = description.element.GetAttribute(Ui::Attribute::HorizontalBar);
    // Without the attribute the bar is horizontal. An attribute that is present but empty makes it
    // vertical, and any other text is read as a boolean.
    const bool isHorizontal = direction.empty() ? !description.element.FindAttribute(Ui::Attribute::HorizontalBar)
                                                : CConversions::to_bool(direction);
    m_icon = AddTopLabel(this, {0, 0, 16, 16});
    m_label = AddTopLabel(this, {left, 0, width, rowHeight});
    m_label->setText(ToQt(description.label));
    m_bar = new QProgressBar(this);
    m_bar->setTextVisible(false);
    m_bar->setOrientation(isHorizontal ? Qt::Horizontal : Qt::Vertical);
    if (isHorizontal) {
        // The label and the value share the top row with a margin between them, so this length
        // ends the bar exactly below the value's right edge. The bar starts at 29 and the limits
        // at 58.
        const int length = margin + 2 * width;
        const int under = 2 * (margin + rowHeight);
        m_value = AddTopLabel(this, {left + margin + width, 0, width, rowHeight}, Qt::AlignRight);
        m_bar->setGeometry(left, margin + rowHeight, length, rowHeight);
        m_minimum = AddTopLabel(this, {left, under, width / 2, 32});
        m_maximum = AddTopLabel(this, {left + length - width / 2, under, width / 2, 32}, Qt::AlignRight);
    } else {
        const int top = 2 * (margin + rowHeight);
        const int height = width * 3 / 2;
        // The limits stand to the right of the bar, a margin away from it: the maximum at its top,
        // and the minimum 16 pixels above its lower end.
        const int beside = left + margin + rowHeight;
        m_value = AddTopLabel(this, {left, margin + rowHeight, width, rowHeight});
        m_bar->setGeometry(left, top, rowHeight, height);
        m_minimum = AddTopLabel(this, {beside, top + height - 16, width / 2, 32});
        m_maximum = AddTopLabel(this, {beside, top, width / 2, 32});
    }
    m_value->setFont(ControlFont(Font::Bold));
    resize(childrenRect().size());
}

// Gives the value's place between the limits: 30 between 20 and 60 gives 0.25. The result isn't
// clamped, so that FindError can see a value outside the limits. Nothing is returned when one of
// the texts isn't a number, as before the first values arrive.
std::optional<double> CFdtFloatBarControl::FindShare() const
{
    try {
        const double minimum = CConversions::to_double(m_minimumText);
        const double maximum = CConversions::to_double(m_maximumText);
        const double value = CConversions::to_double(m_valueText);
        // Equal limits would divide by zero. The plain difference is used instead, which is 0 for
        // a value that equals them.
        return maximum == minimum ? (value - minimum) : (value - minimum) / (maximum - minimum);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

void CFdtFloatBarControl::ApplyData(const ControlData& answer)
{
    const auto take = [&](const ControlAttribute& attribute, std::u16string& text, QLabel& label) {
        // Only the number is stored, and the unit is added just for the label, because FindShare
        // has to convert the stored text.
        if (attribute)
            label.setText(ToQt((text = *attribute) + answer.unit.value_or(u"")));
    };
    ApplyAvailable(answer);
    take(answer.value, m_valueText, *m_value);
    take(answer.minimum, m_minimumText, *m_minimum);
    take(answer.maximum, m_maximumText, *m_maximum);
    // All three texts are taken before this, so the bar doesn't mix new and old ones. A share of
    // 1.2 fills the bar to 100, and without a share the bar stays as it is.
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

std::optional<std::u16string> CFdtFloatBarControl::FindError() const
{
    const std::optional<double> share = FindShare();
    // A value that can't be placed counts as out of range too. This error goes before those of the
    // base class, which are asked only if the range is fine or no controller can supply the text.
    if ((!share || *share < 0 || *share > 1) && GetController())
        return GetController()->GetTextResource().GetText(TextKey{u"FdtFloatBarControl_Value_Out_Of_Range"});
    return CFdtControlBase::FindError();
}

void CFdtFloatBarControl::ShowDataState(DataState state, const std::u16string& toolTip)
{
    m_icon->setPixmap(GetStateIcon(state, *this));
    SetToolTip(*m_icon, toolTip);
}

CFdtIPAddressControl::CFdtIPAddressControl(const ControlDescription& description, CApplicationViewBase& view,
                                           IUIController* controller)
    : CValueControl(description, view, controller), m_field(new QLineEdit(this))
{
    // The mask lets each part hold up to three digits but requires none, so parts can be empty or
    // as large as 999. CompleteAddress corrects both.
    m_field->setInputMask(QStringLiteral("000.000.000.000; "));
    OnEntryEnd(*m_field, [this] { Commit(); });
    SetField(*m_field);
    SetControlData(ControlData(description.element));
}

void CFdtIPAddressControl::ApplyData(const ControlData& answer)
{
    ApplyAvailable(answer);
    ApplySemanticError(answer);
    ApplyLabel(answer);
    ApplyToolTip(answer);
    ApplyRefreshing(answer);
    ApplyModified(answer);
    // An entry that was refused, or that the user is still typing, must not be overwritten by an
    // answer that arrives meanwhile.
    if (!HasRefusedEntry() && !(m_field->hasFocus() && m_field->isModified())) {
        const std::u16string value = answer.value.value_or(std::u16string(noAddress));
        const std::u16string address = ReadAddress(value);
        m_field->setText(ToQt(address));
        // An address in another spelling is written back. A text that isn't an address is not.
        m_isRespelled = address != value && address != noAddress;
    }
    ApplyEnabled(answer);
    ApplyVisible(answer);
}

void CFdtIPAddressControl::SetFieldEditable(bool isEditable)
{
    m_field->setReadOnly(!isEditable);
}

void CFdtIPAddressControl::Commit()
{
    // Enter always sends the address. Leaving the field sends it only when it is new.
    const bool isNew = m_field->isModified() || m_isRespelled;
    // The field still has the focus on Enter, but no longer when the user has left it, which tells
    // the two cases apart.
    if (!IsFieldEditable() || !(isNew || m_field->hasFocus()))
        return;
    const std::u16string address = CompleteAddress(m_field->text());
    // The user sees the completed address that is sent. Setting it also clears the modified flag,
    // so leaving the field after Enter doesn't send it a second time.
    m_field->setText(ToQt(address));
    m_isRespelled = false;
    CTextDataSetEvent event(GetValueSource(), address, true);
    Raise(event);
}
