#include "device_model/PrimitiveParameter.h"

#include "device_model/EnumParameter.h"
#include "device_model/IParameterObserver.h"
#include "device_model/IValueValidator.h"
#include "device_model/UpdaterBase.h"
#include "device_model/methods/IOperations.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>

namespace {

/// If one updater or observer fails, the others must still run, as the value is already stored.
template <typename Follower>
void RunGuarded(Follower follower)
{
    try {
        follower();
    } catch (...) {
        LogCurrentException(u"", SourceLocation(u"CPrimitiveParameter::RunGuarded"));
    }
}

} // namespace

CPrimitiveParameter::CPrimitiveParameter(IVirtualMemory& memory, const ParameterDefinition& definition,
                                         std::size_t textSize)
    : CParameterBase(ParameterKind::Primitive, memory, definition.id, definition.name)
    , m_definition(definition)
    , m_value(memory, definition.id, definition.type, textSize)
{
    SetPrimaryFlag(!definition.attributes.isResult);
}

CPrimitiveParameter::~CPrimitiveParameter() = default;

std::u16string CPrimitiveParameter::GetLabelKey() const
{
    return ExpandKey(GetAttributes().label, GetName());
}

std::u16string CPrimitiveParameter::GetHelpKey() const
{
    return ExpandKey(GetAttributes().help, GetName());
}

std::u16string CPrimitiveParameter::GetUnitKey() const
{
    return ExpandKey(GetAttributes().unit, GetName());
}

std::u16string CPrimitiveParameter::GetUnit(ImageView view) const
{
    if (!GetAttributes().unit.empty())
        return GetLanguageText(GetUnitKey()).ToString();
    if (GetAttributes().unitParameter == 0)
        return {};

    const CPrimitiveParameter& unit = GetMemory().GetPrimitiveParameter(GetAttributes().unitParameter);
    if (const auto* enumeration = dynamic_cast<const CEnumParameter*>(&unit))
        return GetLanguageText(enumeration->GetCurrentValueDescription(view)).ToString();
    return unit.GetEngineeringValue(view);
}

void CPrimitiveParameter::SetVisible(bool isVisible)
{
    m_isVisible = isVisible;
    NotifyDescriptionChanged();
}

std::vector<std::int32_t> CPrimitiveParameter::FindUnknownMeanings() const
{
    std::vector<std::int32_t> unknown;
    if (GetMemory().GetDataSetKind() == DataSetKind::Offline)
        return unknown;
    const auto addIfUnknown = [&](std::int32_t id) {
        if (!GetMemory().GetPrimitiveParameter(id).IsKnown())
            unknown.push_back(id);
    };
    if (GetAttributes().unitParameter != 0)
        addIfUnknown(GetAttributes().unitParameter);
    std::ranges::for_each(GetAttributes().meaningParameters, addIfUnknown);
    return unknown;
}

void CPrimitiveParameter::ForgetValue()
{
    m_value.Forget();
    SetTimeStamp({});
}

bool CPrimitiveParameter::IsExplainedBy(std::int32_t otherId) const
{
    const std::int32_t unit = GetAttributes().unitParameter;
    const auto meanings = GetAttributes().meaningParameters;
    return (unit != 0 && unit == otherId) || std::ranges::find(meanings, otherId) != meanings.end();
}

bool CPrimitiveParameter::HasCurrentDeviceValue() const
{
    return IsKnown() && IsCurrent();
}

void CPrimitiveParameter::MarkAsEntered()
{
    m_enteredUnit = GetUnitCode(ImageView::Working);
    // The user may want to keep a live value exactly where it is now. While an order writes a former entry, nobody
    // knows yet what the device will have.
    if (GetAttributes().isDynamic)
        m_value.MarkAsEntered(EntryEnd::ByUser);
    else if (!CanRead(GetHandling()) || !HasCurrentDeviceValue() || m_value.GetOrder() != 0)
        m_value.MarkAsEntered(EntryEnd::ByEqualAnswer);
}

std::uint32_t CPrimitiveParameter::GetUnitCode(ImageView view) const
{
    const std::int32_t unit = GetAttributes().unitParameter;
    return unit == 0 ? 0 : GetMemory().GetPrimitiveParameter(unit).GetValueWrapper().GetUInt32(view);
}

std::optional<std::u16string> CPrimitiveParameter::ValidateValue() const
{
    if (!m_validator || !m_isValidationOn)
        return std::nullopt;
    const auto error = m_validator->Check(*this);
    const bool isHandled = error && m_isFailureHandlingOn && m_validator->HandleFailure(*this);
    return isHandled ? std::nullopt : error;
}

void CPrimitiveParameter::SetValidator(std::unique_ptr<IValueValidator> validator)
{
    m_validator = std::move(validator);
}

bool CPrimitiveParameter::SetRawValue(std::span<const std::uint8_t> bytes)
{
    const bool hasChanged = m_value.SetBytes(bytes);
    const bool wasValid = m_isValueValid.exchange(true);
    if (!hasChanged && wasValid)
        return false;

    RunUpdaters();
    LogFailedValidation();
    for (IParameterObserver* observer : m_observers)
        RunGuarded([&] { observer->OnParameterValueSet(GetId(), GetMemory().GetDataSetId()); });
    if (hasChanged && HasUpdaters())
        GetMemory().Notify(UpdateCode::ViewsOutdated, GetId());
    return hasChanged;
}

bool CPrimitiveParameter::IsReversedOnWire() const
{
    return m_value.IsNumeric();
}

void CPrimitiveParameter::AddUpdater(std::unique_ptr<CUpdaterBase> updater)
{
    m_updaters.push_back(std::move(updater));
}

void CPrimitiveParameter::RunUpdaters()
{
    if (!m_isUpdatingOn)
        return;
    for (const auto& updater : m_updaters)
        RunGuarded([&] { updater->Update(); });
}

void CPrimitiveParameter::UpdateWithContext(IMenuBuilder& menus)
{
    for (const auto& updater : m_updaters)
        updater->SetMenus(menus);
    RunUpdaters();
}

void CPrimitiveParameter::AddValueObserver(IParameterObserver& observer)
{
    m_observers.push_back(&observer);
}

void CPrimitiveParameter::OnValueEdited()
{
    RunUpdaters();
    for (const std::int32_t id : GetAttributes().dependentParameters) {
        CPrimitiveParameter& dependent = GetMemory().GetPrimitiveParameter(id);
        if (dependent.GetPrimaryFlag())
            dependent.InvalidateValue();
    }
    LogFailedValidation();
    for (IParameterObserver* observer : m_observers)
        RunGuarded([&] { observer->OnParameterEdited(GetId(), GetMemory().GetDataSetId()); });
    if (HasUpdaters() || !GetAttributes().dependentParameters.empty())
        GetMemory().Notify(UpdateCode::ViewsOutdated, GetId());
}

bool CPrimitiveParameter::ExecutePreEditAction(IOperations& operations) const
{
    return ExecuteMethod(operations, GetAttributes().actions.preEdit);
}

bool CPrimitiveParameter::ExecutePostEditAction(IOperations& operations) const
{
    const auto methods = GetAttributes().actions.postEdit;
    return std::ranges::count_if(methods, [&](std::int32_t id) { return !ExecuteMethod(operations, id); }) == 0;
}

bool CPrimitiveParameter::ExecuteMethod(IOperations& operations, std::int32_t methodId) const
{
    if (methodId == 0)
        return true;

    const std::vector<Text>& controls = GetMemory().GetControlKeys();
    try {
        return operations.ExecuteMethod(methodId, controls.empty() ? std::u16string_view() : controls.front().View());
    } catch (...) {
        LogCurrentException(u"");
        return false;
    }
}

void CPrimitiveParameter::LogFailedValidation() const
{
    RunGuarded([&] {
        if (const auto error = ValidateValue())
            GetLogger().Trace(*error);
    });
}
