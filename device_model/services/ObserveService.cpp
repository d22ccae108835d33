#include "device_model/services/ObserveService.h"

#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/ui/DocumentNames.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XmlBuilder.h"

#include <algorithm>

using namespace Ui;

void CObserveService::AddObservedParameter(std::int32_t parameterId)
{
    if (std::ranges::count(m_parameterIds, parameterId) != 0)
        return;
    m_parameterIds.push_back(parameterId);
    m_controls.NotifyAllControls(UpdateCode::ObservedParametersChanged, {});
}

void CObserveService::RemoveObservedParameter(std::int32_t parameterId)
{
    if (std::erase(m_parameterIds, parameterId) != 0)
        m_controls.NotifyAllControls(UpdateCode::ObservedParametersChanged, {});
}

std::u16string CObserveService::GetObserveUIParams() const
try {
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(DataSetId::Online);
    CXmlBuilder document;
    document.AddElement(Element::ObserveUIParams);
    for (const std::int32_t id : m_parameterIds) {
        const CParameterBase* parameter = memory.GetParameter(id);
        if (!parameter)
            continue;
        const auto* primitive = dynamic_cast<const CPrimitiveParameter*>(parameter);
        document.AddElement(Element::Parameter);
        document.SetAttribute(Attribute::ParameterId, id);
        document.SetAttribute(Attribute::Name, parameter->GetName());
        document.SetAttribute(Attribute::Label, GetLanguageText(parameter->GetLabelKey()));
        document.SetAttribute(Attribute::Unit, primitive ? primitive->GetUnitKey() : std::u16string());
        document.CloseElement();
    }
    return document.GetXml();
} catch (...) {
    LogCurrentException(u"");
    return {};
}
