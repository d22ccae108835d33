#include "device_model/services/HARTExportService.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "device_model/IParameters.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ListedValueParameter.h"
#include "device_model/NumericParameter.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"
#include "runtime/XmlBuilder.h"

#include <algorithm>

namespace {

/// Says in which form a variable holds its value.
enum class ValueForm
{
    Number,
    Text,
    Time,
    Enumerator,
    BitEnumerator,
};

struct ValueFormInfo
{
    std::u16string_view element;
    /// Leads from the element to the one that has the attribute.
    std::u16string_view path;
    std::u16string_view attribute;
    /// The log says this when such a value is refused.
    std::u16string_view refusal;
};

constexpr ValueFormInfo valueForms[] = {
    {u"fdt:NumberData", u"", u"number", u"Error setting numeric parameter"},
    {u"fdt:StringData", u"", u"string", u"Error setting string parameter"},
    {u"fdt:TimeData", u"", u"time", u"Error setting date parameter"},
    {u"fdt:EnumeratorVariable", u"/fdt:Variable/fdt:EnumeratorEntry", u"index", u"Error setting enum parameter"},
    {u"fdt:BitEnumeratorVariable", u"/fdt:BitVariable/fdt:EnumeratorEntry", u"index",
     u"Error setting bit enum parameter"},
};

const ValueFormInfo& GetInfo(ValueForm form)
{
    return valueForms[static_cast<std::size_t>(form)];
}

struct ExportedType
{
    EValueType type;
    Fdt::DataType dataType;
    ValueForm form;
};

constexpr ExportedType exportedTypes[] = {
    {EValueType::UInt8, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::UInt16, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::UInt24, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::UInt32, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::Int8, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::Int16, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::Int24, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::Int32, Fdt::DataType::Int, ValueForm::Number},
    {EValueType::Float, Fdt::DataType::Float, ValueForm::Number},
    {EValueType::Double, Fdt::DataType::Double, ValueForm::Number},
    {EValueType::Enum8, Fdt::DataType::Enumerator, ValueForm::Enumerator},
    {EValueType::BitEnum8, Fdt::DataType::BitEnumerator, ValueForm::BitEnumerator},
    {EValueType::BitEnum16, Fdt::DataType::BitEnumerator, ValueForm::BitEnumerator},
    {EValueType::BitEnum32, Fdt::DataType::BitEnumerator, ValueForm::BitEnumerator},
    {EValueType::PackedAscii, Fdt::DataType::PackedAscii, ValueForm::Text},
    {EValueType::Ascii, Fdt::DataType::Ascii, ValueForm::Text},
    {EValueType::Date, Fdt::DataType::Date, ValueForm::Time},
};

/// Returns null when the frame can't exchange values of this type.
const ExportedType* FindExportedType(EValueType type)
{
    const auto* found = std::ranges::find(exportedTypes, type, &ExportedType::type);
    return found == std::end(exportedTypes) ? nullptr : found;
}

/// Writes one variable below the current element.
class CVariableWriter
{
public:
    explicit CVariableWriter(CXmlBuilder& builder) : m_builder(builder) {}

    void Write(const CPrimitiveParameter& parameter, const ExportedType& type)
    {
        m_builder.AddElement(u"fdt:DtmVariable");
        m_builder.SetAttribute(u"name", parameter.GetName());
        WriteValue(parameter, type);
        WriteUnit(parameter.GetUnit());
        if (const auto* number = dynamic_cast<const CNumericParameter*>(&parameter))
            WriteRanges(*number);
        WriteStatus();
        m_builder.CloseElement();
    }

private:
    void WriteValue(const CPrimitiveParameter& parameter, const ExportedType& type)
    {
        m_builder.AddElement(u"fdt:Value");
        m_builder.AddElement(u"fdt:Variant");
        m_builder.SetAttribute(u"dataType", DataTypeToString(type.dataType));
        if (parameter.GetSize() > 0)
            m_builder.SetAttribute(u"byteLength", static_cast<std::int64_t>(parameter.GetSize()));

        const ValueFormInfo& form = GetInfo(type.form);
        m_builder.AddElement(form.element);
        if (const auto* listed = dynamic_cast<const CListedValueParameter*>(&parameter)) {
            WriteListedValue(*listed, type.form);
        } else if (type.form == ValueForm::Number && parameter.CheckValue()) {
            m_builder.SetAttribute(form.attribute, u"0");
            m_builder.SetAttribute(u"statusFlag", u"invalid");
        } else {
            m_builder.SetAttribute(form.attribute, parameter.GetEngineeringValue());
        }
        m_builder.CloseElement();
        m_builder.CloseElement();
        m_builder.CloseElement();
    }

    void WriteListedValue(const CListedValueParameter& parameter, ValueForm form)
    {
        const std::uint32_t value = parameter.GetCurrentValue();
        m_builder.AddElement(form == ValueForm::Enumerator ? u"fdt:Variable" : u"fdt:BitVariable");
        WriteEntry(value, parameter.GetValueDescription(value));
        m_builder.CloseElement();

        m_builder.AddElement(u"fdt:EnumeratorEntries");
        for (const CPossibleEnumValue& entry : parameter.GetEnumValues())
            WriteEntry(entry.value, parameter.GetValueDescription(entry.value));
        m_builder.CloseElement();
    }

    void WriteUnit(std::u16string_view unit)
    {
        if (unit.empty())
            return;
        m_builder.AddElement(u"fdt:Unit");
        m_builder.AddElement(u"fdt:EnumeratorVariable");
        m_builder.AddElement(u"fdt:Variable");
        WriteEntry(1, unit);
        m_builder.CloseElement();
        m_builder.CloseElement();
        m_builder.CloseElement();
    }

    void WriteRanges(const CNumericParameter& parameter)
    {
        const auto isBounded = [](const CNumericRange& range) { return range.HasMinimum() || range.HasMaximum(); };
        bool hasRanges = false;
        for (const CNumericRange* range = &parameter.GetRange(); range; range = range->next) {
            if (!isBounded(*range))
                continue;
            if (!hasRanges)
                m_builder.AddElement(u"fdt:Ranges");
            hasRanges = true;
            m_builder.AddElement(u"fdt:Range");
            WriteBound(u"fdt:LowerRange", parameter.GetMinimumText(*range));
            WriteBound(u"fdt:UpperRange", parameter.GetMaximumText(*range));
            m_builder.CloseElement();
        }
        if (hasRanges)
            m_builder.CloseElement();
    }

    void WriteBound(std::u16string_view element, std::u16string_view bound)
    {
        m_builder.AddElement(element);
        m_builder.AddElement(u"fdt:NumberData");
        m_builder.SetAttribute(u"number", bound);
        m_builder.CloseElement();
        m_builder.CloseElement();
    }

    /// The frame may read the variable, but not write it.
    void WriteStatus()
    {
        m_builder.AddElement(u"fdt:StatusInformation");
        m_builder.SetAttribute(u"readAccess", u"1");
        m_builder.SetAttribute(u"writeAccess", u"0");
        WriteEntry(0, {});
        m_builder.CloseElement();
    }

    void WriteEntry(std::uint32_t index, std::u16string_view name)
    {
        m_builder.AddElement(u"fdt:EnumeratorEntry");
        m_builder.SetAttribute(u"index", index);
        m_builder.SetAttribute(u"name", name);
        m_builder.CloseElement();
    }

    CXmlBuilder& m_builder;
};

std::u16string GetValueText(const Xml::Node& variable, ValueForm form)
{
    const auto& [element, path, attribute, refusal] = GetInfo(form);
    const std::u16string_view place = form == ValueForm::Number ? u".//" : u".//fdt:Value/fdt:Variant/";
    const Xml::Node value = variable.SelectSingleNode(Format(u"%s%s%s", place, element, path));
    if (!value)
        throw CBaseException(ErrorCode::TypeMismatch, element);
    return CXMLUtilities::GetAttributeValue(value, {}, attribute, Presence::Mandatory);
}

/// Returns what is wrong with the new value, as a text for the user, or nothing when it was accepted.
std::optional<std::u16string> SetValue(CPrimitiveParameter& parameter, const Xml::Node& variable, ValueForm form)
try {
    return parameter.SetFromEngineeringValue(GetValueText(variable, form));
} catch (...) {
    return DescribeCurrentException().ToString();
}

/// Keeps what the user is editing, and puts it back at the end of the scope.
class CTypedValues
{
public:
    explicit CTypedValues(IVirtualMemory& memory) : m_memory(memory)
    {
        for (const std::int32_t id : memory.GetEditedParameterIds())
            m_values.emplace_back(id, memory.GetPrimitiveParameter(id).GetValueWrapper().GetBytes(ImageView::Working));
    }
    ~CTypedValues()
    {
        for (const auto& [id, bytes] : m_values) {
            CPrimitiveParameter& parameter = m_memory.GetPrimitiveParameter(id);
            // What he has typed meanwhile is newer.
            if (parameter.GetValueWrapper().IsEditUnchanged())
                parameter.GetValueWrapper().SetBytes(bytes, ImageView::Working);
            parameter.RunUpdaters();
            m_memory.Notify(UpdateCode::ValueRefreshed, id);
        }
    }
    CTypedValues(const CTypedValues&) = delete;
    CTypedValues& operator=(const CTypedValues&) = delete;

private:
    IVirtualMemory& m_memory;
    std::vector<std::pair<std::int32_t, ValueBytes>> m_values;
};

} // namespace

bool CHARTExportService::AddExportedParameter(std::int32_t parameterId)
{
    if (std::ranges::count(m_parameterIds, parameterId) != 0)
        return false;
    m_parameterIds.push_back(parameterId);
    return true;
}

void CHARTExportService::WriteExportedVariables(Xml::Document document)
try {
    if (const Xml::Node former = document.SelectSingleNode(u"//ExportedVariables"))
        CXMLUtilities::RemoveXMLElement(former);
    if (m_parameterIds.empty())
        return;

    const Xml::Node device = document.SelectSingleNode(u"/FDT/DtmDevice");
    if (!device)
        throw CBaseException(ErrorCode::MissingXmlElement, u"/FDT/DtmDevice");
    CXmlBuilder builder(document, device);
    builder.AddElementNS(u"ExportedVariables", document.DocumentElement().NamespaceUri());
    builder.AddElement(u"fdt:DtmVariables");
    builder.SetAttribute(u"name", u"DTM Variables");

    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(DataSetId::Offline);
    for (const std::int32_t id : m_parameterIds) {
        const auto* parameter = dynamic_cast<const CPrimitiveParameter*>(memory.GetParameter(id));
        if (const ExportedType* type = parameter ? FindExportedType(parameter->GetTypeCode()) : nullptr)
            CVariableWriter(builder).Write(*parameter, *type);
    }
} catch (...) {
    const CBaseException error = CaptureCurrentException();
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Error during export variables in parameter document.",
                                          error.GetDetails());
}

void CHARTExportService::ReadExportedParameters(const Xml::Document& document)
{
    if (!document.SelectSingleNode(u"//ExportedVariables"))
        return;

    IVirtualMemory& memory = m_parameters.GetVirtualMemory(DataSetId::Offline);
    // What the user is editing is neither stored here nor lost.
    const CTypedValues typedValues(memory);
    memory.CancelEdit();
    try {
        for (const Xml::Node& variable : document.SelectNodes(u".//fdt:DtmVariable"))
            ReadExportedVariable(variable);
        memory.ApplyEdit();
    } catch (...) {
        const SourceLocation here(u"CHARTExportService::ReadExportedParameters");
        LogCurrentException(u"", here);
        const CBaseException error = CaptureCurrentException(here);
        memory.CancelEdit();
        throw error;
    }
}

void CHARTExportService::ReadExportedVariable(const Xml::Node& variable)
{
    const SourceLocation here(u"CHARTExportService::ReadExportedVariable");
    const Xml::Node access = variable.SelectSingleNode(u"./fdt:StatusInformation/@writeAccess");
    if (access && !CConversions::to_bool(access.Value()))
        return;

    const std::u16string name = CXMLUtilities::GetAttributeValue(variable, {}, u"name", Presence::Mandatory);
    const INameLookup& names = m_services.GetNameLookup();
    const IVirtualMemory& memory = m_parameters.GetVirtualMemory(DataSetId::Offline);
    // Groups of values, pictures, commands and methods have names, too.
    CPrimitiveParameter* const parameter =
        names.HasName(name) ? memory.FindPrimitiveParameter(names.GetIDForName(name)) : nullptr;
    if (!parameter)
        throw CBaseException(here, Format(GetLanguageText(TextKey{u"EXPORT_SERVICE_UNKNOWN_PARAM"}), name), Text());

    const ExportedType* type = FindExportedType(parameter->GetTypeCode());
    const bool isWritable = type && (access || CanWrite(parameter->GetHandling()));
    const auto refusal = isWritable ? SetValue(*parameter, variable, type->form)
                                    : GetLanguageText(TextKey{u"EXPORT_SERVICE_PARAM_NOT_WRITABLE"}).ToString();
    if (refusal) {
        if (isWritable)
            m_services.GetDeviceModelLogger().Log(LogLevel::Error, GetInfo(type->form).refusal, *refusal);
        const std::u16string label = parameter->GetLabelKey();
        throw CBaseException(here,
                             Format(GetLanguageText(TextKey{u"EXPORT_SERVICE_ERROR_SETTING_PARAM"}),
                                    label.empty() ? Text(name) : GetLanguageText(label), *refusal),
                             name);
    }
}
