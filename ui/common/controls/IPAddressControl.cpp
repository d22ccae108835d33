#include "ui/common/controls/IPAddressControl.h"

#include "platform/window/FieldInput.h"
#include "platform/window/QtText.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <algorithm>

namespace {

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

/// The user types the four numbers. Nothing can be pasted or dropped.
class AddressField : public QLineEdit
{
public:
    explicit AddressField(QWidget* parent) : QLineEdit(parent)
    {
        setInputMask(QStringLiteral("000.000.000.000; "));
        setAcceptDrops(false);
        setContextMenuPolicy(Qt::NoContextMenu);
    }

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (!event->matches(QKeySequence::Paste))
            QLineEdit::keyPressEvent(event);
    }
    void mouseReleaseEvent(QMouseEvent* event) override
    {
        if (event->button() != Qt::MiddleButton)
            QLineEdit::mouseReleaseEvent(event);
    }
};

} // namespace

CFdtIPAddressControl::CFdtIPAddressControl(const ControlDescription& description, IApplicationView& view,
                                           IUIController* controller)
    : CValueControl(description, view, controller), m_field(new AddressField(this))
{
    OnInputEnd(*m_field, [this] { Commit(); });
    connect(m_field, &QLineEdit::textEdited, this, [this] { BeginEntry(); });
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
    ApplyValue(answer.value.value_or(std::u16string(noAddress)));
    ApplyEnabled(answer);
    ApplyVisible(answer);
}

void CFdtIPAddressControl::ShowValue(const std::u16string& address)
{
    m_field->setText(ToQt(ReadAddress(address)));
}

std::u16string CFdtIPAddressControl::GetShownValue() const
{
    return CompleteAddress(m_field->text());
}

bool CFdtIPAddressControl::IsRespelled() const
{
    // A text that isn't an address isn't written back.
    const std::u16string address = ReadAddress(GetToldValue());
    return address != GetToldValue() && address != noAddress;
}

void CFdtIPAddressControl::SetFieldEditable(bool isEditable)
{
    m_field->setReadOnly(!isEditable);
}

void CFdtIPAddressControl::Commit()
{
    // Enter always sends the address. Leaving the field sends it only when it is new.
    if (!IsEntering() && !IsRespelled() && !m_field->hasFocus())
        return;
    ShowValue(GetShownValue());
    CValueEvent event(GetValueSource(), GetShownValue(), true);
    Raise(event);
}
