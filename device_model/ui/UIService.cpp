/*
 * Serves the user interface, mostly by passing requests on: layouts come from the layout builder,
 * values and descriptions from the view and description builders, which get the memory of the
 * requested data set. Entering a value and running edit actions happen here, as they work on the
 * parameter itself. Exceptions while a value is entered or pre-edit actions run are caught and
 * logged; they don't reach the caller.
 */
#include "device_model/ui/UIService.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/ILayoutBuilder.h"
#include "interfaces/ui/DocumentNames.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

using namespace Ui;

namespace {

/// The user must learn that his value was refused, even if the parameter doesn't say why.
std::u16string EnterValue(const IParameters& parameters, DataSetId dataSet, std::int32_t parameterId,
                          std::u16string_view text)
try {
    CPrimitiveParameter* const parameter = parameters.GetVirtualMemory(dataSet).FindPrimitiveParameter(parameterId);
    if (!parameter)
        return GetLanguageText(TextKey{u"UISERVICE_NONEXISTENT_PARAM"}).ToString();
    // The user may still see texts that belong to another device.
    if (!parameter->FindUnknownMeanings().empty())
        return Format(GetLanguageText(TextKey{u"VALUE_NOT_UNDERSTOOD"}), GetLanguageText(parameter->GetLabelKey()));
    // No value means that the parameter accepted the text; a text, even an empty one, means that
    // it refused. The check above returns first, so a parameter with unknown meanings keeps its
    // value.
    const std::optional<std::u16string> refusal = parameter->SetFromEngineeringValue(text);
    // Only an accepted value is marked as entered.
    if (!refusal)
        parameter->MarkAsEntered();
    // An empty answer means success to the caller, so a refusal without a reason must be given a
    // text here.
    if (refusal && refusal->empty())
        return GetLanguageText(TextKey{u"UISERVICE_UNKNOWN_FAIL"}).ToString();
    return refusal.value_or(u"");
} catch (...) {
    // The location names the public method, as this helper is only a step of it.
    LogCurrentException(u"", SourceLocation(u"CUIService::SetEngineeringValue"));
    return GetLanguageText(TextKey{u"UISERVICE_UNKNOWN_ERROR"}).ToString();
}

} // namespace

// The views get a reference to the default description builder, which its member initializer has
// already made. This works only because m_descriptions is declared before m_views.
CUIService::CUIService(ICommonServices& services, IParameters& parameters, IOperations& operations,
                       ILayoutBuilder& layouts)
    : m_services(services)
    , m_parameters(parameters)
    , m_operations(operations)
    , m_layouts(layouts)
    , m_views(parameters, operations, *m_descriptions)
{
}

std::u16string CUIService::GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet)
{
    return m_layouts.GetLayoutDescription(roles, progId, dataSet);
}

std::u16string CUIService::GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                                    std::int32_t viewId)
{
    return m_layouts.GetViewLayoutDescription(roles, progId, dataSet, viewId);
}

std::u16string CUIService::GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet)
{
    return m_layouts.GetNavigationLayoutDescription(progId, dataSet);
}

std::u16string CUIService::GetViewData(DataSetId dataSet, std::u16string_view controls)
{
    return m_views.GetViewData(m_parameters.GetVirtualMemory(dataSet), controls);
}

std::u16string CUIService::GetViewData(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                       std::int32_t viewId)
{
    // The layout is requested for each call, with the same roles and data set, and the views then
    // pick the controls of this page from it.
    return m_views.GetViewData(m_parameters.GetVirtualMemory(dataSet),
                               GetViewLayoutDescription(roles, progId, dataSet, viewId), viewId);
}

std::u16string CUIService::GetParameterDescription(DataSetId dataSet, std::int32_t parameterId)
{
    return m_descriptions->GetParameterDescription(m_parameters.GetVirtualMemory(dataSet), parameterId);
}

ParameterTypeClass CUIService::GetParameterTypeClass(DataSetId dataSet, std::int32_t parameterId)
{
    return m_descriptions->GetParameterTypeClass(m_parameters.GetVirtualMemory(dataSet), parameterId);
}

std::u16string CUIService::SetEngineeringValue(DataSetId dataSet, std::int32_t parameterId, std::u16string_view text)
{
    const std::u16string refusal = EnterValue(m_parameters, dataSet, parameterId, text);
    // Each refusal is logged with the id, including the texts for a missing parameter or an
    // exception.
    if (!refusal.empty())
        m_services.GetDeviceModelLogger().Log(LogLevel::Error, refusal, Format(u"ParameterID: %d", parameterId));
    return refusal;
}

void CUIService::ExecutePreEditActions(DataSetId dataSet, std::u16string_view layout, std::int32_t viewId)
try {
    // The selected nodes lead to the private overload that does the work. An exception there ends
    // the loop, so the actions of the remaining controls don't run.
    ExecutePreEditActions(dataSet, CViewBuilder::SelectControls(GetXMLLoader().LoadFromString(layout), viewId));
} catch (...) {
    LogCurrentException(u"");
}

void CUIService::ExecutePreEditActions(DataSetId dataSet, std::u16string_view controls)
try {
    const Xml::Document request = GetXMLLoader().LoadFromString(controls, Validation::On);
    ExecutePreEditActions(dataSet, request.SelectNodes(u"/ListOfControls/Control"));
} catch (...) {
    LogCurrentException(u"");
}

void CUIService::ExecutePreEditActions(DataSetId dataSet, const std::vector<Xml::Node>& controls)
{
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(dataSet);
    for (const Xml::Node& control : controls) {
        // A tag may also name a method. It then isn't a number, and the control is skipped, just
        // like one whose parameter doesn't exist in this data set.
        const auto id = ParseNumber<std::int32_t>(control.GetAttribute(Attribute::Tag));
        if (const CPrimitiveParameter* const parameter = id ? memory.FindPrimitiveParameter(id.value) : nullptr)
            parameter->ExecutePreEditAction(m_operations);
    }
}

bool CUIService::ExecutePostEditAction(DataSetId dataSet, std::int32_t parameterId)
{
    const CPrimitiveParameter* const parameter =
        m_parameters.GetVirtualMemory(dataSet).FindPrimitiveParameter(parameterId);
    // False can mean that there is no such parameter or that the action itself returned false.
    return parameter && parameter->ExecutePostEditAction(m_operations);
}

void CUIService::SetParameterDescriptionBuilder(std::unique_ptr<CParameterDescriptionBuilder> builder)
{
    // The order matters: the views must point to the new builder before the assignment destroys
    // the old one, and after the move the argument is null. The caller must pass a builder, as it
    // is dereferenced here.
    m_views.SetParameterDescriptionBuilder(*builder);
    m_descriptions = std::move(builder);
}

void CUIService::SetDevicePicture(std::u16string_view path)
{
    m_layouts.SetDevicePicture(path);
}

void CUIService::SetMaxValueAge(std::int32_t seconds)
{
    // This reaches only the builder in use now. One that is set later isn't told, so set the
    // builder first.
    m_descriptions->SetMaxValueAge(std::chrono::seconds(seconds));
}
