#include "ui/common/controls/TextControl.h"

#include "platform/text/Characters.h"
#include "platform/window/FieldInput.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "platform/window/TextSelection.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/UIController.h"

namespace {

/// Gives the field the described size, or makes it wide enough for the longest text.
RowGeometry FitField(const ControlDescription& description, RowGeometry geometry)
{
    geometry.field = description.ChooseSize(geometry.field, 0);
    if (description.isAutoSize && description.stringLength > 0) {
        const int wanted = TextWidth(u"W") * description.stringLength + 6;
        geometry.field.setWidth(std::max(geometry.field.width(), wanted));
    }
    return geometry;
}

bool IsSameValue(std::u16string_view first, std::u16string_view second)
try {
    first = Trim(first);
    second = Trim(second);
    return first == second || CConversions::to_double(first) == CConversions::to_double(second);
} catch (const std::exception&) {
    return false; // They aren't both numbers.
}

} // namespace

CFdtTextControl::CFdtTextControl(const ControlDescription& description, IApplicationView& view,
                                 IUIController* controller, const RowGeometry& geometry)
    : CValueControl(description, view, controller, FitField(description, geometry))
    , m_field(new EditField(this))
    , m_stringLength(description.stringLength)
{
    if (controller)
        m_validator = CreateValidator(description.validator, controller->GetTextResource());
    if (description.isPassword)
        m_field->setEchoMode(QLineEdit::Password);
    if (m_stringLength > 0)
        m_field->SetLengthLimit(m_stringLength);
    OnInputEnd(*m_field, [this] {
        const bool isLookingAway = !m_field->hasFocus() && !IsLeftByUser(*m_field);
        m_isInterrupted = isLookingAway && (m_isInterrupted || IsEntering());
        Commit();
        if (!m_isInterrupted && !HasEntry())
            ShowValue(GetToldValue()); // as the core writes it
    });
    connect(m_field, &QLineEdit::textEdited, this, [this] { BeginEntry(); });
    if (!description.isPassword)
        connect(m_field, &QLineEdit::textChanged, this, [this](const QString& text) { ExplainCutText(text); });
    SetField(*m_field);
}

std::u16string CFdtTextControl::GetShownValue() const
{
    return FromQt(m_field->text());
}

void CFdtTextControl::ApplyData(const ControlData& answer)
{
    try {
        Apply(answer);
    } catch (const std::exception&) {
        // Attributes after one that can't be read stay as they are.
    }
}

void CFdtTextControl::Apply(const ControlData& answer)
{
    if (GetController())
        m_validator = CreateValidator(answer.validator, GetController()->GetTextResource());
    ApplyAvailable(answer);
    if (answer.value)
        ApplyValue(*answer.value);
    ApplySemanticError(answer);
    ApplyUnit(answer);
    ApplyLabel(answer);
    ApplyToolTip(answer);
    ApplyRefreshing(answer);
    ApplyEnabled(answer);
    ApplyModified(answer);
    if (answer.stringLength)
        SetStringLength(CConversions::to_long(*answer.stringLength));
    ApplyVisible(answer);
    ApplyHelpContextId(answer);
}

void CFdtTextControl::ShowValue(const std::u16string& text)
{
    // Setting the same text again would clear the user's selection. And whoever looks away in the middle of a number
    // goes on with it later: "4" may become "42", but not "4.0".
    if (text == GetShownValue() || (m_isInterrupted && IsSameValue(text, GetShownValue())))
        return;
    const bool isInUse = m_isInterrupted || window()->focusWidget() == m_field || m_field->hasSelectedText();
    const TextSelection selection(*m_field);
    m_field->setText(ToQt(text));
    if (isInUse)
        selection.Restore(*m_field);
}

void CFdtTextControl::SetStringLength(std::int32_t length)
{
    if (length < 0)
        return;
    m_stringLength = length;
    m_field->SetLengthLimit(length > 0 ? length : -1); // 0 empties the field once
    if (m_field->text().size() > length)
        m_field->setText(m_field->text().left(length));
}

std::optional<std::u16string> CFdtTextControl::FindInvalidValue() const
{
    return m_validator ? m_validator->FindError(GetShownValue()) : std::nullopt;
}

void CFdtTextControl::SetFieldEditable(bool isEditable)
{
    // The field is read-only rather than disabled, so that its text can be copied.
    m_field->setReadOnly(!isEditable);
}

void CFdtTextControl::Commit()
{
    if (!IsEntering())
        return;
    CValueEvent event(GetValueSource(), GetEnteredValue(), !FindInvalidValue());
    Raise(event);
}

CFdtPackedAsciiControl::CFdtPackedAsciiControl(const ControlDescription& description, IApplicationView& view,
                                               IUIController* controller)
    : CFdtTextControl(description, view, controller)
{
    GetField().TurnToUpperCase();
    GetField().CheckPastedText();
    GetField().SetCharacterRule([](const QString&, qsizetype, QChar character) {
        const char16_t code = character.unicode();
        return (code >= 0x20 && code <= 0x5F) || (code >= u'a' && code <= u'z');
    });
}

void CFdtEnumTextControl::ApplyData(const ControlData& answer)
{
    ControlData captioned = answer;
    captioned.value = answer.FindCaptionOfValue();
    CFdtTextControl::ApplyData(captioned);
}
