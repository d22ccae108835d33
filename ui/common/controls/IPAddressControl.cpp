#include "ui/common/controls/IPAddressControl.h"

#include "platform/window/EntryEnd.h"
#include "platform/window/QtText.h"

#include <QLineEdit>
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

} // namespace

CFdtIPAddressControl::CFdtIPAddressControl(const ControlDescription& description, IApplicationView& view,
                                           IUIController* controller)
    : CValueControl(description, view, controller), m_field(new QLineEdit(this))
{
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
    if (!IsFieldEditable() || !(isNew || m_field->hasFocus()))
        return;
    const std::u16string address = CompleteAddress(m_field->text());
    m_field->setText(ToQt(address));
    m_isRespelled = false;
    CTextDataSetEvent event(GetValueSource(), address, true);
    Raise(event);
}
