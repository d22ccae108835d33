#include "ui/common/shell/TextProvider.h"

#include "platform/text/Format.h"

#include <algorithm>
#include <iterator>

namespace {

struct NumberedText
{
    std::uint32_t id;
    std::u16string_view text;
};

constexpr NumberedText englishTexts[] = {
    {0, u"Connected"},
    {1, u"Disconnected"},
    {3, u"ValidModified"},
    {4, u"InvalidModified"},
    {5, u"AllDataLoaded"},
    {6, u"Default"},
    {7, u"Communication with device is in progress"},
    {8, u"Data set"},
    {9, u"Data set locked"},
    {10, u"Device"},
    {11, u"Device locked"},
    {13, u"Failure"},
    {14, u"Functional check"},
    {15, u"Out of specification"},
    {16, u"Maintenance required"},
    {17, u"OK"},
    {18, u"Diagnosis deactivated"},
    {19, u"Unknown validation error"},
    {20, u"Numeric value must be within {min} and {max}"},
    {21, u"String length must be within {min} and {max}"},
    {22, u"Input is not a valid whole number"},
    {23, u"Input is not a valid floating number"},
    {24, u"Input value must be divisible by {step}"},
    {25, u"Data modified in device"},
    {26, u"Direct mode"},
    {27, u"This button is currently disabled!"},
    {28, u"Value is not available!"},
    {29, u"This value is read from device periodically!"},
    {30, u"This value is modified!"},
    {31, u"Collapse"},
    {32, u"Expand"},
    {33, u"Device/Data set"},
    {34, u"Device/Data set locked"},
    {35, u"Invalid modified"},
    {36, u"Data set value"},
    {37, u"Insecure value"},
    {38, u"Cyclic refresh"},
    {39, u"Modified"},
    {40, u"Instance data set not equal device data set"},
    {41, u"Connecting"},
    {42, u"Disconnecting"},
    {43, u"Stand by"},
    {44, u"Disturbed"},
    {45, u"Observer"},
    {46, u"Operator"},
    {47, u"Maintenance personnel"},
    {48, u"Planning Engineer"},
    {49, u"Administrator"},
    {50, u"OEM Service"},
};

} // namespace

std::u16string CTextProvider::GetText(std::u16string_view key) const
{
    if (!m_services)
        return u"##" + std::u16string(key);
    Text text;
    ThrowIfFailed(m_services->GetText(key, &text));
    return text.ToString();
}

std::u16string CTextProvider::GetTextById(std::uint32_t id) const
{
    const std::u16string key = Format(u"UI_TEXT_%u", id);
    std::u16string text = GetText(key);
    if (text != u"##" + key)
        return text;
    const auto english = std::ranges::find(englishTexts, id, &NumberedText::id);
    return english == std::end(englishTexts) ? text : std::u16string(english->text);
}

std::u16string CTextProvider::Translate(std::u16string_view key) const
{
    std::u16string text = GetText(key);
    return text.starts_with(u"##") ? std::u16string(key) : text;
}
