#include "ui/common/controls/ControlDescription.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/LenientNumber.h"

namespace {

/// Returns the value that the query selects, even an empty one, or the default when there is none.
std::u16string Select(const Xml::Node& node, std::u16string_view query, std::u16string_view defaultText = {})
{
    const Xml::Node found = node.SelectSingleNode(query);
    return std::u16string(found ? found.Value() : defaultText);
}

std::int32_t ReadLenient(const Xml::Node& node, std::u16string_view query, std::u16string_view defaultText = u"0")
{
    return static_cast<std::int32_t>(TextToULong(Select(node, query, defaultText)));
}

std::int32_t ReadNumber(const Xml::Node& node, std::u16string_view query, std::u16string_view defaultText)
{
    return CConversions::to_long(Select(node, query, defaultText));
}

std::int32_t ReadControlId(const Xml::Node& control)
{
    static std::int32_t nextId = 20000;
    const std::int32_t id = ReadLenient(control, u"./@controlId");
    return id != 0 ? id : nextId++;
}

std::int32_t ReadColumn(const Xml::Node& control)
{
    try {
        return ReadNumber(control, u".//Location/@column", u"0");
    } catch (const std::exception&) {
        return 1;
    }
}

} // namespace

ControlDescription::ControlDescription(const Xml::Node& control)
    : controlId(ReadControlId(control))
    , type(control.Name())
    , label(Select(control, u"./@label"))
    , unit(Select(control, u"./@unit"))
    , tag(Select(control, u"./@tag"))
    , isEnabled(Select(control, u"./@enabled", u"1") == u"1")
    , isPassword(Select(control, u"./@isPassword") == u"1")
    , isAutoSize(Select(control, u"./@autoSize") == u"1")
    , isHorizontal(CConversions::to_bool(Select(control, u"./@horizontal")))
    , showInstanceDatasetIcon(CConversions::to_bool(Select(control, u"./@showInstanceDatasetIcon")))
    , enableIconTooltip(Select(control.OwnerDocument(), u"//ApplicationArea/@enableIconTooltip") == u"1")
    , actionId(ReadLenient(control, u"./@actionId", u"-1"))
    , helpContextId(CConversions::to_ulong(Select(control, u"./@helpContextID", u"0")))
    , stringLength(ReadNumber(control, u"./@stringLength", u"-1"))
    , groupType(ReadNumber(control, u"./@groupType", u"0"))
    , itemsEachLine(CConversions::to_ulong(Select(control, u"./@itemsEachLine", u"4294967295")))
    , overwriteSize(ReadNumber(control, u"./OverwriteSize/@controlWidth", u"-1"),
                    ReadNumber(control, u"./OverwriteSize/@controlHeight", u"-1"))
    , labelLines(ReadNumber(control, u"./OverwriteLabelLines/@labelLines", u"1"))
    , location(ReadLenient(control, u".//Location/@x"), ReadLenient(control, u".//Location/@y"))
    , isNewRow(Select(control, u".//Location/@newRow", u"1") != u"0")
    , column(ReadColumn(control))
    , imagePath(Select(control, u"./@imagePath"))
    , resourceId(static_cast<std::uint32_t>(ReadLenient(control, u"./@resourceId")))
    , imageSize(ReadLenient(control, u"./@width"), ReadLenient(control, u"./@height"))
    , choices(ReadChoices(control))
    , bits(ReadBitEnumerators(control))
    , validator(ReadValidator(control))
    , element(control)
{
}

QSize ControlDescription::ChooseSize(QSize usual, int smallest) const
{
    return {overwriteSize.width() >= smallest ? overwriteSize.width() : usual.width(),
            overwriteSize.height() >= smallest ? overwriteSize.height() : usual.height()};
}

ControlDescription ControlDescription::WithId(std::int32_t controlId)
{
    const Xml::Document document = Xml::Document::Create();
    return ControlDescription(
        CXMLUtilities::AddElement(document, Ui::Element::Control, {{Ui::Attribute::ControlId, controlId}}));
}
