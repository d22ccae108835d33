#include "ui/common/controls/ControlData.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/xml/Document.h"
#include "ui/common/controls/LenientNumber.h"

#include <ranges>

namespace {

ControlAttribute Read(const Xml::Node& element, std::u16string_view name)
{
    if (const Xml::Node attribute = element.FindAttribute(name))
        return std::u16string(attribute.Value());
    return std::nullopt;
}

std::u16string ReadText(const Xml::Node& element, std::u16string_view name)
{
    return std::u16string(element.GetAttribute(name));
}

} // namespace

ControlData::ControlData(const Xml::Node& element)
    : tag(ReadText(element, Ui::Attribute::Tag))
    , parameterId(ReadText(element, Ui::Attribute::ParameterId))
    , handling(ReadText(element, Ui::Attribute::Handling))
    , value(Read(element, Ui::Attribute::Value))
    , deviceValue(Read(element, Ui::Attribute::DeviceValue))
    , label(Read(element, Ui::Attribute::Label))
    , unit(Read(element, Ui::Attribute::Unit))
    , toolTip(Read(element, Ui::Attribute::Tooltip))
    , available(Read(element, Ui::Attribute::Available))
    , modified(Read(element, Ui::Attribute::Modified))
    , refreshing(Read(element, Ui::Attribute::Refreshing))
    , semanticError(Read(element, Ui::Attribute::SemanticError))
    , inconsistentFlag(Read(element, u"inconsistentFlag"))
    , enabled(Read(element, Ui::Attribute::Enabled))
    , visible(Read(element, Ui::Attribute::Visible))
    , stringLength(Read(element, Ui::Attribute::StringLength))
    , helpContextId(Read(element, Ui::Attribute::ControlHelpContextId))
    , minimum(Read(element, Ui::Attribute::Min))
    , maximum(Read(element, Ui::Attribute::Max))
    , editFormat(Read(element, Ui::Attribute::EditFormat))
    , valueType(Read(element, Ui::Attribute::ValueType))
    , caption(Read(element, Ui::Attribute::Caption))
    , buttonText(Read(element, u"buttonText"))
    , status(Read(element, Ui::Attribute::Status))
    , icon(Read(element, u"icon"))
    , imagePath(Read(element, Ui::Attribute::ImagePath))
    , width(Read(element, u"width"))
    , height(Read(element, u"height"))
    , bitMask(Read(element, Ui::Attribute::BitMask))
    , horizontal(Read(element, Ui::Attribute::Horizontal))
    , horizontalBar(Read(element, Ui::Attribute::HorizontalBar))
    , itemsEachLine(Read(element, Ui::Attribute::ItemsEachLine))
    , bits(ReadBitEnumerators(element))
    , validator(ReadValidator(element))
{
    if (element.SelectSingleNode(u".//ChoiceCollection"))
        choices = ReadChoices(element);
}

std::u16string ControlData::FindCaptionOfValue() const
{
    if (!choices || !value)
        return {};
    const auto fromTheEnd = std::views::reverse(choices->GetChoices());
    const auto found = std::ranges::find(fromTheEnd, *value, &CChoice::tag);
    return found == fromTheEnd.end() ? std::u16string() : found->caption;
}

ViewData ReadViewData(std::u16string_view text)
{
    ViewData data;
    if (const Xml::Document document = Xml::Parse(text).document) {
        for (const Xml::Node& element : document.SelectNodes(u"//ControlData"))
            data.emplace_back(element);
    }
    return data;
}

CChoiceCollection ReadChoices(const Xml::Node& element)
{
    CChoiceCollection choices;
    for (const Xml::Node& choice : element.SelectNodes(u".//Choice"))
        choices.Add({ReadText(choice, Ui::Attribute::Caption), ReadText(choice, Ui::Attribute::Tag),
                     ReadText(choice, Ui::Attribute::Tooltip)});
    return choices;
}

std::vector<BitEnumerator> ReadBitEnumerators(const Xml::Node& element)
{
    std::vector<BitEnumerator> bits;
    for (const Xml::Node& bit : element.SelectNodes(u".//BitEnumerator")) {
        bits.push_back({ReadText(bit, Ui::Attribute::Label), ReadText(bit, Ui::Attribute::Tooltip),
                        TextToULong(bit.GetAttribute(Ui::Attribute::Value)), ReadText(bit, Ui::Attribute::Status)});
    }
    return bits;
}

std::optional<ValidatorDescription> ReadValidator(const Xml::Node& element)
{
    const Xml::Node validator = element.SelectSingleNode(u"./Validator");
    if (!validator)
        return std::nullopt;
    return ValidatorDescription{
        ReadText(validator, Ui::Attribute::Type),     ReadText(validator, Ui::Attribute::Min),
        ReadText(validator, Ui::Attribute::Max),      ReadText(validator, u"step"),
        ReadText(element, Ui::Attribute::EditFormat), ReadText(element, Ui::Attribute::ValueType)};
}
