#include "ui/common/controls/ControlData.h"

#include "ui/common/controls/LenientNumber.h"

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
    : value(Read(element, u"value"))
    , label(Read(element, u"label"))
    , unit(Read(element, u"unit"))
    , toolTip(Read(element, u"tooltip"))
    , available(Read(element, u"available"))
    , modified(Read(element, u"modified"))
    , refreshing(Read(element, u"refreshing"))
    , semanticError(Read(element, u"semanticError"))
    , inconsistentFlag(Read(element, u"inconsistentFlag"))
    , enabled(Read(element, u"enabled"))
    , visible(Read(element, u"visible"))
    , stringLength(Read(element, u"stringLength"))
    , helpContextId(Read(element, u"helpContextID"))
    , minimum(Read(element, u"min"))
    , maximum(Read(element, u"max"))
    , editFormat(Read(element, u"editFormat"))
    , valueType(Read(element, u"valueType"))
    , caption(Read(element, u"caption"))
    , buttonText(Read(element, u"buttonText"))
    , status(Read(element, u"status"))
    , icon(Read(element, u"icon"))
    , imagePath(Read(element, u"imagePath"))
    , bitMask(Read(element, u"bitMask"))
    , horizontal(Read(element, u"horizontal"))
    , horizontalBar(Read(element, u"horizontalBar"))
    , itemsEachLine(Read(element, u"itemsEachLine"))
    , bits(ReadBitEnumerators(element))
    , validator(ReadValidator(element))
{
    if (element.SelectSingleNode(u".//ChoiceCollection"))
        choices = ReadChoices(element);
}

CChoiceCollection ReadChoices(const Xml::Node& element)
{
    CChoiceCollection choices;
    for (const Xml::Node& choice : element.SelectNodes(u".//Choice"))
        choices.Add({ReadText(choice, u"caption"), ReadText(choice, u"tag")});
    return choices;
}

std::vector<BitEnumerator> ReadBitEnumerators(const Xml::Node& element)
{
    std::vector<BitEnumerator> bits;
    for (const Xml::Node& bit : element.SelectNodes(u".//BitEnumerator")) {
        bits.push_back({ReadText(bit, u"label"), ReadText(bit, u"tooltip"), TextToULong(bit.GetAttribute(u"value")),
                        ReadText(bit, u"status")});
    }
    return bits;
}

std::optional<ValidatorDescription> ReadValidator(const Xml::Node& element)
{
    const Xml::Node validator = element.SelectSingleNode(u"./Validator");
    if (!validator)
        return std::nullopt;
    return ValidatorDescription{ReadText(validator, u"type"),     ReadText(validator, u"min"),
                                ReadText(validator, u"max"),      ReadText(validator, u"step"),
                                ReadText(element, u"editFormat"), ReadText(element, u"valueType")};
}
