/*
 * Turns a parameter of a data set into a ControlData element. Both ways in, as text or as a child
 * of a given parent, end in Describe, which writes blank defaults, lets BuildControlData fill them
 * in by kind and type, adds the state, and last takes back what must not be shown. That order
 * matters, because a later step replaces attributes that an earlier one has set. BuildControlData
 * can also be called alone, and then there are neither defaults nor state in the element.
 */
#include "device_model/ui/ParameterDescriptionBuilder.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/EnumParameter.h"
#include "device_model/ImageParameter.h"
#include "device_model/NumericParameter.h"
#include "device_model/ParameterGroup.h"
#include "device_model/ui/PicturePath.h"
#include "device_model/ui/SharedUITags.h"
#include "interfaces/ui/DocumentNames.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"

using namespace Ui;

namespace {

// The numeric value of the ParameterHandling is the position in this list, so the order must
// follow that enumeration.
constexpr std::u16string_view handlingNames[] = {u"ParameterHandlingRead", u"ParameterHandlingWrite",
                                                 u"ParameterHandlingBoth", u"ParameterHandlingNone"};

// These are looked up by the numeric value of a bit's class, so a new class needs its name at the
// same position here.
constexpr std::u16string_view bitClassNames[] = {
    u"ok",     u"warning", u"error", u"normal", u"maintenance_required", u"out_of_specification", u"function_check",
    u"failure"};

/// Returns an empty text for an empty key. Some parameters and bits have no key.
Text GetTextIfAny(const std::u16string& key)
{
    return key.empty() ? Text(u"") : GetLanguageText(key);
}

// The three tests at the start win over the value class. Whatever no case names ends as Numeric,
// and AddTypeAttributes then casts the parameter to CNumericParameter, so a new type that isn't
// numeric needs a case of its own.
ParameterTypeClass ClassOf(EValueType type)
{
    if (IsIndex(type) || IsEnumeration(type))
        return ParameterTypeClass::Choice;
    if (IsBitEnumeration(type))
        return ParameterTypeClass::BitEnumeration;
    switch (GetValueTypeInfo(type).valueClass) {
    case ValueClass::Text:
        return ParameterTypeClass::Text;
    case ValueClass::Calendar:
        return ParameterTypeClass::DateAndTime;
    case ValueClass::Custom:
        return ParameterTypeClass::Custom;
    default:
        return ParameterTypeClass::Numeric;
    }
}

/// Reads the related values under one lock, because the device may send new ones meanwhile.
void AddValue(Xml::Node element, const CPrimitiveParameter& parameter)
{
    const CAutoLock lock(parameter.GetMemory().GetLock());
    // This is worked out once under the lock, so that the unit, the modified flag and the device
    // value all follow the same answer.
    const bool isEdited = !parameter.GetValueWrapper().IsEditUnchanged();
    element.SetAttribute(Attribute::Value, parameter.GetEngineeringValue());
    // What the device has told stays in its unit until the device has the new one.
    element.SetAttribute(Attribute::Unit, parameter.GetUnit(isEdited ? ImageView::Working : ImageView::Stored));
    // Describe reads this attribute back and compares it with "0" to decide whether it may blank
    // the value.
    element.SetAttribute(Attribute::Modified, isEdited);
    // An edited dynamic parameter carries two values: the one being edited in Value, and the
    // stored one in DeviceValue.
    if (isEdited && parameter.GetAttributes().isDynamic)
        element.SetAttribute(Attribute::DeviceValue, parameter.GetEngineeringValue(ImageView::Stored));
    // For an enumeration, this is the position in the list. For an index, it is the value itself.
    if (IsIndex(parameter.GetTypeCode()))
        element.SetAttribute(Attribute::SelectedIndex, parameter.GetValueWrapper().GetUInt32());
    else if (const auto* enumeration = dynamic_cast<const CEnumParameter*>(&parameter))
        element.SetAttribute(Attribute::SelectedIndex, enumeration->GetCurrentValueIndex());
}

void AddCommonAttributes(Xml::Node element, const CPrimitiveParameter& parameter)
{
    const ParameterHandling handling = parameter.GetHandling();
    element.SetAttribute(Attribute::Tag, parameter.GetId());
    element.SetAttribute(Attribute::ParameterId, parameter.GetId());
    element.SetAttribute(Attribute::Name, parameter.GetName());
    element.SetAttribute(Attribute::Label, GetTextIfAny(parameter.GetLabelKey()));
    if (const std::u16string help = parameter.GetHelpKey(); !help.empty())
        element.SetAttribute(Attribute::Tooltip, GetLanguageText(help));
    element.SetAttribute(Attribute::Handling, handlingNames[static_cast<std::size_t>(handling)]);
    // Enabled is only written to switch a control off. Describe may still add it later for other
    // reasons.
    if (handling == ParameterHandling::Read)
        element.SetAttribute(Attribute::Enabled, 0);
    element.SetAttribute(Attribute::Visible, parameter.IsVisible());
    element.SetAttribute(Attribute::ValueType, GetValueTypeInfo(parameter.GetTypeCode()).name);
    // Both conditions are needed: a dynamic parameter in any other data set than the online one
    // doesn't get the attribute.
    if (parameter.GetAttributes().isDynamic && parameter.GetMemory().GetDataSetKind() == DataSetKind::Online)
        element.SetAttribute(Attribute::Refreshing, 1);
    // An empty error text is left out here. AddState runs later in Describe and writes even an
    // empty one, which then replaces this text.
    if (const auto error = parameter.ValidateValue(); error && !error->empty())
        element.SetAttribute(Attribute::SemanticError, *error);
}

void AddLimits(Xml::Node element, const CNumericParameter& parameter, WithValidator validator)
{
    const std::u16string minimum = parameter.GetMinimumText();
    const std::u16string maximum = parameter.GetMaximumText();
    const std::u16string format = parameter.GetDisplayFormat();
    const std::u16string_view editFormat = parameter.GetAttributes().editFormat;
    element.SetAttribute(Attribute::Min, minimum);
    element.SetAttribute(Attribute::Max, maximum);
    // The parameter's own edit format goes before the display format. When both are empty, the
    // attribute is missing rather than blank.
    if (!editFormat.empty() || !format.empty())
        element.SetAttribute(Attribute::EditFormat, editFormat.empty() ? format : editFormat);
    // Without a validator, the limits and the edit format are still there.
    if (validator == WithValidator::No)
        return;

    const bool isFloating = GetValueTypeInfo(parameter.GetTypeCode()).valueClass == ValueClass::Floating;
    // An integer type can be shown with decimals. If its format contains an "f", as in ".1f", the
    // validator gets the floating range kind, although the value itself is a whole number.
    const bool showsFraction = format.find(u'f') != std::u16string::npos;
    CSharedUITags::SetValidator(element, isFloating || showsFraction ? RangeKind::Floating : RangeKind::Integer,
                                minimum, maximum);
}

/// Adds the elements of the array from which the index selects.
void AddArrayElements(const Xml::Node& element, const CPrimitiveParameter& index)
{
    // If the id leads to nothing or to another kind of parameter, the control gets no choices. The
    // kind must be checked before the cast below.
    const CParameterBase* const array = index.GetMemory().FindParameter(index.GetAttributes().arrayId);
    if (!array || array->GetKind() != ParameterKind::IndexArray)
        return;
    // Each choice carries the member's number, not its position, to match the SelectedIndex that
    // AddValue writes for an index. With members 1, 3 and 5 and the value 3, SelectedIndex is 3.
    // The text keys are expanded with the name of the array, not of the index.
    for (const GroupMember& member : static_cast<const CParameterGroup*>(array)->GetMembers())
        CSharedUITags::AddChoice(element, GetLanguageText(ExpandKey(member.description, array->GetName())),
                                 CConversions::long_to_string(member.number));
}

void AddBits(const Xml::Node& element, const CBitEnumParameter& parameter)
{
    // The help of a bit may be missing and then becomes an empty text, while its description is
    // always looked up.
    for (const CPossibleEnumValue& bit : parameter.GetEnumValues()) {
        CSharedUITags::AddBitEnumerator(element, GetLanguageText(ExpandKey(bit.description, parameter.GetName())),
                                        bit.value, GetTextIfAny(ExpandKey(bit.help, parameter.GetName())),
                                        bitClassNames[static_cast<std::size_t>(bit.bitClass)]);
    }
}

// The casts here aren't checked at run time. They rely on ClassOf giving each type the class that
// fits its C++ type. Dates and custom types get nothing here.
void AddTypeAttributes(Xml::Node element, const CPrimitiveParameter& parameter, WithValidator validator)
{
    const EValueType type = parameter.GetTypeCode();
    switch (ClassOf(type)) {
    case ParameterTypeClass::Numeric:
        return AddLimits(element, static_cast<const CNumericParameter&>(parameter), validator);
    case ParameterTypeClass::Text: {
        // An octet string takes two characters for each unit of its length, so a length of 4 gives
        // 8, while other texts with that length get 4.
        const std::uint32_t digits = type == EValueType::OctetString ? 2 : 1;
        return element.SetAttribute(Attribute::StringLength, digits * parameter.GetAttributes().length);
    }
    case ParameterTypeClass::Choice:
        // An index shares the class Choice with enumerations, but its choices come from an array,
        // so it must be sorted out before the cast to CEnumParameter.
        if (IsIndex(type))
            return AddArrayElements(element, parameter);
        return CSharedUITags::AddChoices(element, static_cast<const CEnumParameter&>(parameter));
    case ParameterTypeClass::BitEnumeration:
        return AddBits(element, static_cast<const CBitEnumParameter&>(parameter));
    default:
        return;
    }
}

void AddState(Xml::Node element, const CParameterBase& parameter, std::chrono::seconds maxValueAge)
{
    const ParameterState state = EvaluateParameterState(parameter, maxValueAge);
    element.SetAttribute(Attribute::Available, state.isAvailable);
    if (state.semanticError)
        element.SetAttribute(Attribute::SemanticError, *state.semanticError);
}

/// Returns false while nobody can tell what the value means.
bool IsUnderstood(const CParameterBase& parameter)
{
    // Parameters that aren't primitive have no meanings to look up and count as understood.
    return parameter.GetKind() != ParameterKind::Primitive ||
           static_cast<const CPrimitiveParameter&>(parameter).FindUnknownMeanings().empty();
}

/// Returns whether the data set holds only a default or another device's value, which nobody must take for the current
/// one. A value that was read earlier stays on its page, marked as not available.
bool HasNothingToShow(const CParameterBase& parameter)
{
    if (parameter.GetKind() != ParameterKind::Primitive)
        return false;
    const auto& primitive = static_cast<const CPrimitiveParameter&>(parameter);
    if (primitive.GetValueWrapper().GetOrder() != 0)
        return false; // The user's entry is being written.
    // The device doesn't send a write-only value, so there is nothing until the user has entered one.
    return (!IsValueKnown(primitive) && !IsValueEarlier(primitive)) ||
           primitive.GetHandling() == ParameterHandling::Write;
}

} // namespace

std::u16string CParameterDescriptionBuilder::GetParameterDescription(const IVirtualMemory& dataSet,
                                                                     std::int32_t parameterId) const
{
    const Xml::Document document = Xml::Document::Create();
    // The document itself is the parent, so the ControlData element becomes its root, even if it
    // has to be replaced after a failure.
    AddParameterDescription(document, dataSet, parameterId, Editing::Allowed);
    return document.DocumentElement().ToXml();
}

void CParameterDescriptionBuilder::AddParameterDescription(Xml::Node parent, const IVirtualMemory& dataSet,
                                                           std::int32_t parameterId, Editing editing) const
{
    // The element is added before the lookup, so that an unknown parameter still leaves an empty
    // one in its place.
    const Xml::Node element = CXMLUtilities::AddElement(parent, Element::ControlData);
    const CParameterBase* const parameter = dataSet.GetParameter(parameterId);
    if (!parameter)
        return;
    try {
        // A failure in here is logged and doesn't reach the caller, so one bad parameter doesn't
        // stop a caller that adds several.
        Describe(element, *parameter, editing);
    } catch (...) {
        LogCurrentException(u"", SourceLocation(u"CParameterDescriptionBuilder::GetParameterDescription"));
        // Nobody must take half a description for a whole one.
        parent.ReplaceChild(parent.OwnerDocument().CreateElement(Element::ControlData), element);
    }
}

void CParameterDescriptionBuilder::Describe(Xml::Node element, const CParameterBase& parameter, Editing editing) const
{
    // These must come before BuildControlData, or they would wipe out its results. A picture keeps
    // most of them blank, as it only gets a tag and a path.
    for (const XmlName text : {Attribute::Tag, Attribute::Name, Attribute::Label, Attribute::Value, Attribute::Unit})
        element.SetAttribute(text, u"");
    element.SetAttribute(Attribute::Dynamic, 0);
    element.SetAttribute(Attribute::Modified, 0);

    BuildControlData(element, parameter, WithValidator::Yes);
    AddState(element, parameter, m_maxValueAge);
    const bool isUnderstood = IsUnderstood(parameter);
    // This comes after BuildControlData and can only take the permission away. A read-only
    // parameter stays disabled even if editing is allowed.
    if (editing == Editing::Forbidden || !isUnderstood)
        element.SetAttribute(Attribute::Enabled, 0);
    if (!isUnderstood) {
        element.SetAttribute(Attribute::Value, u"");
        element.SetAttribute(Attribute::Unit, u"");
    }
    // An open edit is kept. A write-only parameter without one has Modified "0" and loses its
    // value, but once the user has changed it, the entry stays. The unit remains in both cases.
    if (HasNothingToShow(parameter) && element.GetAttribute(Attribute::Modified) == u"0")
        element.SetAttribute(Attribute::Value, u"");
}

ParameterTypeClass CParameterDescriptionBuilder::GetParameterTypeClass(const IVirtualMemory& dataSet,
                                                                       std::int32_t parameterId) const
{
    const CParameterBase* const parameter = dataSet.FindParameter(parameterId);
    // An unknown id and a collection give the same answer, so None doesn't tell whether the
    // parameter exists.
    if (!parameter || parameter->GetKind() == ParameterKind::Collection)
        return ParameterTypeClass::None;
    if (parameter->GetKind() != ParameterKind::Primitive)
        return ParameterTypeClass::Custom;
    const auto& primitive = static_cast<const CPrimitiveParameter&>(*parameter);
    // Only custom types are passed to the derived builder. It can't change the class of the
    // others.
    return IsCustom(primitive.GetTypeCode()) ? GetCustomTypeClass(primitive) : ClassOf(primitive.GetTypeCode());
}

void CParameterDescriptionBuilder::BuildControlData(Xml::Node element, const CParameterBase& parameter,
                                                    WithValidator validator) const
{
    // A picture gets its attributes here and then leaves at the next test, since all that follows
    // needs a primitive parameter.
    if (parameter.GetKind() == ParameterKind::Image) {
        const auto& image = static_cast<const CImageParameter&>(parameter);
        element.SetAttribute(Attribute::Tag, image.GetId());
        element.SetAttribute(Attribute::ImagePath, GetPicturePath(image.GetImagePath()));
    }
    if (parameter.GetKind() != ParameterKind::Primitive)
        return;

    const auto& primitive = static_cast<const CPrimitiveParameter&>(parameter);
    AddCommonAttributes(element, primitive);
    AddValue(element, primitive);
    AddTypeAttributes(element, primitive, validator);
    // The derived builder comes last, so it can replace any attribute that was set above.
    if (IsCustom(primitive.GetTypeCode()))
        AddCustomAttributes(primitive, element);
}
