/*
 * Turns the stored value of a parameter into the text and unit for documents and reports.
 * Enumerations and bit enumerations are printed as descriptions in the user's language, other
 * parameters as their engineering value. An unknown value is replaced by a fixed text.
 */
#include "core/ValueText.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/EnumParameter.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ui/ParameterState.h"
#include "runtime/LanguageSupport.h"

namespace {

std::u16string PrintBits(const CBitEnumParameter& parameter)
{
    const std::uint32_t value = parameter.GetCurrentValue(ImageView::Stored);
    std::u16string text;
    for (const CPossibleEnumValue& bit : parameter.GetEnumValues()) {
        // An entry that covers several bits is printed if at least one of them is set. With
        // entries 1, 2 and 4, a value of 5 gives the texts of 1 and 4, joined by a bar. A value of
        // 0 gives an empty text.
        if ((bit.value & value) == 0)
            continue;
        if (!text.empty())
            text += u" | ";
        text += GetLanguageText(ExpandKey(bit.description, parameter.GetName())).View();
    }
    return text;
}

std::u16string PrintValue(const CPrimitiveParameter& parameter)
{
    if (const auto* const enumeration = dynamic_cast<const CEnumParameter*>(&parameter))
        return GetLanguageText(enumeration->GetCurrentValueDescription(ImageView::Stored)).ToString();
    if (const auto* const bits = dynamic_cast<const CBitEnumParameter*>(&parameter))
        return PrintBits(*bits);
    return parameter.GetEngineeringValue(ImageView::Stored);
}

} // namespace

ValueText GetValueText(const CPrimitiveParameter& parameter, std::chrono::sys_seconds since)
{
    // This is checked first, so an earlier value is printed with its unit and marked as earlier,
    // even where `IsValueKnown` would deny it.
    const bool isEarlier = IsValueEarlier(parameter, since);
    if (!isEarlier && !IsValueKnown(parameter))
        return {.value = GetUnreadText(), .unit = {}, .isKnown = false};
    return {.value = PrintValue(parameter),
            .unit = parameter.GetUnit(ImageView::Stored),
            .isKnown = true,
            .isEarlier = isEarlier};
}

std::u16string GetUnreadText()
{
    return GetLanguageText(TextKey{u"VALUE_NOT_READ"}).ToString();
}
