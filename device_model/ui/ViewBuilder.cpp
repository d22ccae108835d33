/*
 * Collects the values for a list of controls or for one page of a layout. Both ways loop over the
 * controls and let AddControlData append to one answer: a numeric tag goes to the description
 * builder, another one is looked up as a method. Only the list can ask for offline values and gets
 * the pre-edit flag; only the page can forbid editing. An exception discards what was gathered so
 * far and leads to an empty document.
 */
#include "device_model/ui/ViewBuilder.h"

#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/IMethod.h"
#include "device_model/methods/IOperations.h"
#include "device_model/ui/ParameterDescriptionBuilder.h"
#include "interfaces/ui/DocumentNames.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

using namespace Ui;

namespace {

// A tag that isn't a number, such as the name of a method, counts as having no action.
bool HasPreEditAction(const IVirtualMemory& dataSet, std::u16string_view tag)
{
    const auto id = ParseNumber<std::int32_t>(tag);
    const CPrimitiveParameter* const parameter = id ? dataSet.FindPrimitiveParameter(id.value) : nullptr;
    return parameter && parameter->GetAttributes().actions.preEdit != 0;
}

/// Returns null when there is no such method. Not every control has one.
const IMethod* FindMethod(const IOperations& operations, std::u16string_view name)
try {
    return operations.GetMethodByName(name);
} catch (const CBaseException&) {
    return nullptr;
}

// Call it only while an exception is being handled, as it logs the current one.
std::u16string AnswerFailure()
{
    LogCurrentException(u"", SourceLocation(u"CViewBuilder::GetViewData"));
    return u"<ViewData />";
}

} // namespace

std::u16string CViewBuilder::GetViewData(const IVirtualMemory& dataSet, std::u16string_view controls) const
try {
    const Xml::Document request = GetXMLLoader().LoadFromString(controls, Validation::On);
    const IVirtualMemory& offline = m_parameters.GetVirtualMemory(DataSetId::Offline);
    Xml::Node answer = CXMLUtilities::AddElement(Xml::Document::Create(), Element::ViewData);
    bool hasPreEditAction = false;
    for (const Xml::Node& control : request.SelectNodes(u"/ListOfControls/Control")) {
        const std::u16string_view tag = control.GetAttribute(Attribute::Tag);
        const bool isOffline = CConversions::to_bool(control.GetAttribute(Attribute::ShowInstanceDatasetIcon));
        // One control with an action is enough for the whole answer, so once the flag is set, no
        // further parameter is looked up for it.
        hasPreEditAction = hasPreEditAction || HasPreEditAction(dataSet, tag);
        // The data set is chosen for each control, so one answer can mix offline values with those
        // of the requested set.
        AddControlData(answer, isOffline ? offline : dataSet, tag, Editing::Allowed);
    }
    answer.SetAttribute(Attribute::PreEditActionFlag, hasPreEditAction);
    return answer.ToXml();
} catch (...) {
    return AnswerFailure();
}

std::u16string CViewBuilder::GetViewData(const IVirtualMemory& dataSet, std::u16string_view layout,
                                         std::int32_t viewId) const
try {
    const Xml::Node answer = CXMLUtilities::AddElement(Xml::Document::Create(), Element::ViewData);
    for (const Xml::Node& control : SelectControls(GetXMLLoader().LoadFromString(layout), viewId)) {
        // A control without the attribute can be edited; only an explicit false forbids it.
        const Xml::Node enabled = control.FindAttribute(Attribute::Enabled);
        const bool isEditable = !enabled || CConversions::to_bool(enabled.Value());
        AddControlData(answer, dataSet, control.GetAttribute(Attribute::Tag),
                       isEditable ? Editing::Allowed : Editing::Forbidden);
    }
    return answer.ToXml();
} catch (...) {
    return AnswerFailure();
}

std::vector<Xml::Node> CViewBuilder::SelectControls(const Xml::Document& layout, std::int32_t viewId)
{
    return layout.SelectNodes(
        Format(u"/UILayoutDescription/ApplicationArea/GenericView[@viewId='%d']/*[@tag]", viewId));
}

void CViewBuilder::AddControlData(const Xml::Node& answer, const IVirtualMemory& dataSet, std::u16string_view tag,
                                  Editing editing) const
{
    // The tag is read as unsigned and then cast, so 4294967295 becomes the id -1. A numeric tag
    // never gets to the search for a method, even if no parameter has this id.
    if (const auto id = ParseNumber<std::uint32_t>(tag))
        return m_descriptions->AddParameterDescription(answer, dataSet, static_cast<std::int32_t>(id.value), editing);

    const IMethod* const method = FindMethod(m_operations, tag);
    if (!method)
        return;
    // The text of an empty key would be "##", so a method without help gets an empty tooltip
    // instead.
    const std::u16string_view help = method->GetHelp();
    CXMLUtilities::AddElement(answer, Element::ControlData,
                              {{Attribute::Tag, tag},
                               {Attribute::Label, GetLanguageText(method->GetLabel())},
                               {Attribute::Name, u""},
                               {Attribute::Tooltip, help.empty() ? Text(u"") : GetLanguageText(help)},
                               {Attribute::OnlineMethod, 1}});
}
