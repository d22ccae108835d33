#include "device_model/methods/MethodPage.h"

#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/ParameterDescriptionBuilder.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr std::int32_t normalHeight = 100;

Xml::Document CreateEmptyPage()
{
    return GetXMLLoader().LoadFromString(u"<MethodPage><UILayoutDescription/><ControlData/><Response/></MethodPage>");
}

std::int32_t CountLines(std::u16string_view text)
{
    return 1 + static_cast<std::int32_t>(std::ranges::count(text, u'\n'));
}

std::u16string_view WithoutLeadingBreak(std::u16string_view text)
{
    return text.starts_with(u'\n') ? text.substr(1) : text;
}

} // namespace

CMethodPage::CMethodPage(std::u16string_view title, std::uint32_t viewId)
    : m_document(CreateEmptyPage()), m_layout(m_document)
{
    m_layout.AddGenericView(viewId);
    m_layout.AddCaptionControl(1, CStringUtilities::Trim(title));
}

void CMethodPage::AddText(std::u16string_view text, TextSize size)
{
    constexpr std::u16string_view tag = u"static_control";
    m_layout.AddStaticTextControl(2, tag, u"");
    const std::int32_t height = size.lineHeight * CountLines(WithoutLeadingBreak(text));
    m_layout.SetOverwriteSize(size.width, std::max(height, normalHeight));
    GetPart(u"ControlData").SetAttribute(u"tag", tag);
    SetText(text);
}

void CMethodPage::SetText(std::u16string_view text)
{
    GetPart(u"ControlData").SetAttribute(u"label", WithoutLeadingBreak(text));
}

void CMethodPage::AddChoice(std::u16string_view prompt, std::u16string_view options)
{
    constexpr std::u16string_view tag = u"user_selection";
    const std::u16string_view label = WithoutLeadingBreak(prompt);
    m_layout.AddComboBoxControl(2, tag, label);
    m_layout.SetOverwriteLabelLines(2 * CountLines(label));
    std::uint32_t number = 0;
    for (const std::u16string_view option : SplitList(options))
        m_layout.AddChoice(option, CConversions::ulong_to_string(number++));

    Xml::Node data = GetPart(u"ControlData");
    data.SetAttribute(u"tag", tag);
    data.SetAttribute(u"value", 0);
    SetDefaultAnswer(tag, u"0");
}

void CMethodPage::AddParameter(std::u16string_view prompt, const CPrimitiveParameter& parameter)
{
    const std::u16string_view label = WithoutLeadingBreak(prompt);
    m_layout.AddParameterControl(3, parameter, label);
    m_layout.SetOverwriteLabelLines(2 * CountLines(label));

    Xml::Node data = GetPart(u"ControlData");
    CParameterDescriptionBuilder().BuildControlData(data, parameter, WithValidator::No);
    data.SetAttribute(u"modified", 0);
    data.SetAttribute(u"label", label);
    SetDefaultAnswer(CConversions::long_to_string(parameter.GetId()), parameter.GetEngineeringValue());
}

void CMethodPage::AddButton(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label)
{
    m_layout.AddButtonControl(controlId, tag, label);
    m_layout.SetGroupType(1);
    // The first button is the default answer.
    if (Xml::Node response = GetPart(u"Response"); !response.FindAttribute(u"clicked"))
        response.SetAttribute(u"clicked", tag);
}

void CMethodPage::AddOkButton(std::uint32_t controlId)
{
    AddButton(controlId, u"ok", GetLanguageText(TextKey{u"METHOD_LABEL_OK"}));
}

void CMethodPage::AddCancelButton(std::uint32_t controlId)
{
    AddButton(controlId, u"cancel", GetLanguageText(TextKey{u"METHOD_LABEL_CANCEL"}));
}

Xml::Node CMethodPage::GetPart(std::u16string_view name) const
{
    return m_document.SelectSingleNode(u"/MethodPage/" + std::u16string(name));
}

void CMethodPage::SetDefaultAnswer(std::u16string_view tag, std::u16string_view value)
{
    CXMLUtilities::AddElement(GetPart(u"Response"), u"Value", {{u"tag", tag}, {u"value", value}});
}

std::vector<std::u16string_view> SplitList(std::u16string_view list)
{
    std::vector<std::u16string_view> pieces;
    for (const auto piece : std::views::split(list, u';')) {
        if (!piece.empty())
            pieces.emplace_back(piece.begin(), piece.end());
    }
    return pieces;
}
