#include "ui/common/model/ParameterDescription.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/text/LetterCase.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "ui/common/model/CoreAccess.h"

#include <algorithm>
#include <utility>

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

/// The type of a date, time or duration, and how many numbers its value has.
struct TimeType
{
    std::int32_t valueType;
    std::size_t partCount;
};

/// Its value is a single number, which may be negative.
constexpr std::int32_t timeValue = 101;
constexpr TimeType timeTypes[] = {{90, 3}, {91, 2}, {102, 9}, {103, 2}};

std::vector<std::int64_t> FindNumbers(std::u16string_view text)
{
    constexpr std::u16string_view digits = u"0123456789";
    std::vector<std::int64_t> numbers;
    for (std::size_t end = 0, start = 0; (start = text.find_first_of(digits, end)) != std::u16string_view::npos;) {
        end = std::min(text.find_first_not_of(digits, start), text.size());
        if (const auto number = ParseNumber<std::int64_t>(text.substr(start, end - start)))
            numbers.push_back(number.value);
    }
    return numbers;
}

std::int32_t FindValueType(std::u16string_view name)
{
    const auto found =
        std::ranges::find_if(valueTypes, [&](const ValueType& type) { return EqualsIgnoringCase(type.name, name); });
    return found == std::end(valueTypes) ? 0 : found->number;
}

bool IsDescribed(ParameterTypeClass typeClass, std::int32_t valueType)
{
    switch (typeClass) {
    case ParameterTypeClass::Numeric:
    case ParameterTypeClass::Text:
    case ParameterTypeClass::Choice:
    case ParameterTypeClass::BitEnumeration:
    case ParameterTypeClass::ValueArray:
        return true;
    case ParameterTypeClass::DateAndTime:
        return valueType == timeValue || std::ranges::count(timeTypes, valueType, &TimeType::valueType) != 0;
    default:
        return false;
    }
}

} // namespace

ParameterDescription::ParameterDescription(const Xml::Node& controlData)
    : shown(controlData)
    , name(controlData.GetAttribute(Ui::Attribute::Name))
    , valueType(FindValueType(controlData.GetAttribute(Ui::Attribute::ValueType)))
{
    if (const Xml::Node index = controlData.FindAttribute(Ui::Attribute::SelectedIndex))
        selectedIndex = CConversions::to_uint(index.Value());
    if (const auto length = ParseNumber<std::int32_t>(shown.stringLength.value_or(u"")))
        stringLength = length.value;

    const auto time = std::ranges::find(timeTypes, valueType, &TimeType::valueType);
    if (time != std::end(timeTypes) && shown.value)
        timeParts = FindNumbers(*shown.value);
    if (time != std::end(timeTypes) && timeParts.size() < time->partCount)
        timeParts.clear();
    if (valueType == timeValue)
        timeParts = {ParseNumber<std::int64_t>(shown.value.value_or(u"")).value};

    const Xml::Node array = controlData.SelectSingleNode(u".//FFValueArray");
    if (!array)
        return;
    elementType = array.GetAttribute(u"elementType");
    elementValueType = array.GetAttribute(Ui::Attribute::ValueType);
    for (const Xml::Node& element : array.SelectNodes(u"./ArrayElement"))
        arrayElements.push_back({std::u16string(element.GetAttribute(u"index")),
                                 std::u16string(element.GetAttribute(Ui::Attribute::Value)),
                                 std::u16string(element.GetAttribute(u"description"))});
}

const ParameterDescription* CParameterDescriptionFactory::GetParameterDescription(DataSetCode dataSet,
                                                                                  std::int32_t parameterId)
{
    const auto known = m_descriptions.find(parameterId);
    if (known != m_descriptions.end() && !known->second)
        return nullptr;
    ParameterTypeClass typeClass{};
    const Xml::Document document = Xml::Parse(m_core.GetParameterDescription(dataSet, parameterId, typeClass)).document;
    const Xml::Node element = document ? document.SelectSingleNode(u"//ControlData") : Xml::Node();
    ParameterDescription description = element ? ParameterDescription(element) : ParameterDescription();

    // Callers keep pointers to the description, so it must not move.
    std::optional<ParameterDescription>& kept = m_descriptions[parameterId];
    if (kept && description.timeParts.empty())
        description.timeParts = kept->timeParts;
    if (kept ? bool(element) : IsDescribed(typeClass, description.valueType))
        kept = std::move(description);
    return kept ? &*kept : nullptr;
}
