#include "ui/common/model/ParameterDescription.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/text/LetterCase.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/model/CoreAccess.h"

#include <algorithm>

namespace {

struct ValueType
{
    std::u16string_view name;
    std::int32_t number;
};

constexpr ValueType valueTypes[] = {
    {u"euint8", 10},        {u"euint16", 11},         {u"euint24", 12},      {u"euint32", 13},
    {u"eint8", 18},         {u"eint16", 19},          {u"eint24", 20},       {u"eint32", 21},
    {u"eindex8", 40},       {u"eindex16", 41},        {u"eindex24", 42},     {u"eindex32", 43},
    {u"efloat", 50},        {u"edouble", 51},         {u"eenum8", 60},       {u"eenum16", 61},
    {u"eenum24", 62},       {u"eenum32", 63},         {u"ebitenum8", 70},    {u"ebitenum16", 71},
    {u"ebitenum24", 72},    {u"ebitenum32", 73},      {u"epackedascii", 80}, {u"eascii", 81},
    {u"ebitstring", 82},    {u"edate", 90},           {u"etime", 91},        {u"effvisible", 100},
    {u"efftimevalue", 101}, {u"effdateandtime", 102}, {u"effduration", 103}, {u"effvaluearray", 104},
    {u"eboolean", 110},
};

std::int32_t FindValueType(std::u16string_view name)
{
    const auto found =
        std::ranges::find_if(valueTypes, [&](const ValueType& type) { return EqualsIgnoringCase(type.name, name); });
    return found == std::end(valueTypes) ? 0 : found->number;
}

} // namespace

ParameterDescription::ParameterDescription(const Xml::Node& controlData)
    : shown(controlData)
    , name(controlData.GetAttribute(Ui::Attribute::Name))
    , valueType(FindValueType(controlData.GetAttribute(Ui::Attribute::ValueType)))
{
    if (const Xml::Node index = controlData.FindAttribute(Ui::Attribute::SelectedIndex))
        selectedIndex = CConversions::to_uint(index.Value());
    if (shown.stringLength && !shown.stringLength->empty())
        stringLength = CConversions::to_long(*shown.stringLength);

    const std::u16string_view value = shown.value ? *shown.value : std::u16string_view();
    const std::size_t month = value.find(u'-');
    const std::size_t day = value.find(u'-', month + 1);
    if (valueType == 90 && month != std::u16string_view::npos && day != std::u16string_view::npos) {
        date = {static_cast<int>(TextToULong(value)), static_cast<int>(TextToULong(value.substr(month + 1))),
                static_cast<int>(TextToULong(value.substr(day + 1)))};
    }
}

std::u16string ParameterDescription::GetCaptionOfValue() const
{
    if (!shown.choices || !shown.value)
        return {};
    CChoiceCollection choices = *shown.choices;
    choices.SelectByTag(*shown.value);
    return choices.GetSelectedChoice().caption;
}

const ParameterDescription* CParameterDescriptionFactory::GetParameterDescription(std::int32_t parameterId)
{
    const Xml::Document document = Xml::Parse(m_core.GetParameterDescription(parameterId)).document;
    const Xml::Node element = document ? document.SelectSingleNode(u"//ControlData") : Xml::Node();
    if (!element || element.GetAttribute(Ui::Attribute::Tag).empty())
        return nullptr;
    // Callers hold on to the description: it keeps its place.
    const auto [entry, isNew] = m_descriptions.try_emplace(parameterId, element);
    if (!isNew)
        entry->second = ParameterDescription(element);
    return &entry->second;
}
