#include "core/DocumentVariables.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/EnumParameter.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ImageParameter.h"
#include "device_model/NumericParameter.h"
#include "device_model/ui/PicturePath.h"
#include "framework/Documentation.h"
#include "interfaces/ui/DocumentNames.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"

using namespace Ui;

namespace {

std::u16string BitEnumValueText(const CBitEnumParameter& parameter)
{
    const std::uint32_t value = parameter.GetCurrentValue(ImageView::Stored);
    std::u16string text;
    for (const CPossibleEnumValue& bit : parameter.GetEnumValues()) {
        if ((bit.value & value) == 0)
            continue;
        if (!text.empty())
            text += u" | ";
        text += GetLanguageText(ExpandKey(bit.description, parameter.GetName())).View();
    }
    return text;
}

std::u16string GetValueText(const CPrimitiveParameter& parameter)
{
    if (const auto* const enumeration = dynamic_cast<const CEnumParameter*>(&parameter))
        return GetLanguageText(enumeration->GetCurrentValueDescription(ImageView::Stored)).ToString();
    if (const auto* const bits = dynamic_cast<const CBitEnumParameter*>(&parameter))
        return BitEnumValueText(*bits);
    return parameter.GetEngineeringValue(ImageView::Stored);
}

/// The device tells no write-only value, so the online data set holds none that could be printed.
bool IsKnown(const CPrimitiveParameter& parameter)
{
    return parameter.GetMemory().GetDataSetKind() != DataSetKind::Online ||
           parameter.GetHandling() != ParameterHandling::Write;
}

void AddParameterRanges(CDocumentation& document, const CNumericParameter& parameter)
{
    if (parameter.IsTypeLimitRange())
        return;
    for (const CNumericRange* range = &parameter.GetRange(); range; range = range->next) {
        if (range->HasMinimum() || range->HasMaximum())
            document.AddRange(parameter.GetMinimumText(*range), parameter.GetMaximumText(*range));
    }
}

} // namespace

void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& dataSet, std::int32_t parameterId)
try {
    const CParameterBase* const parameter = dataSet.FindParameter(parameterId);
    if (const auto* const image = dynamic_cast<const CImageParameter*>(parameter))
        return document.AddGraphicDocumentVariable(u"", GetPicturePath(image->GetImagePath()));

    const auto* const primitive = dynamic_cast<const CPrimitiveParameter*>(parameter);
    if (!primitive || !primitive->IsVisible() || !IsKnown(*primitive))
        return;
    document.AddDocumentVariable(GetLanguageText(primitive->GetLabelKey()), GetValueText(*primitive), std::nullopt);
    document.AddUnit(primitive->GetUnit(ImageView::Stored));
    if (const auto* const number = dynamic_cast<const CNumericParameter*>(primitive);
        number && !IsIndex(number->GetTypeCode()))
        AddParameterRanges(document, *number);
} catch (...) {
    LogCurrentException(u"", SourceLocation(u"CDocumentationService::InsertDocumentVariable"));
}

void InsertBitEnumBitToDocumentVariable(CDocumentation& document, const IVirtualMemory& dataSet,
                                        std::int32_t parameterId, const Xml::Node& control)
try {
    const auto* const parameter = dynamic_cast<const CBitEnumParameter*>(dataSet.FindParameter(parameterId));
    if (!parameter)
        return;
    const std::uint32_t value = parameter->GetCurrentValue(ImageView::Stored);
    for (const Xml::Node& bit : control.SelectNodes(u"BitEnumeratorList/BitEnumerator")) {
        const bool isOn = (value & CConversions::to_ulong(bit.GetAttribute(Attribute::Value))) != 0;
        document.AddDocumentVariable(bit.GetAttribute(Attribute::Label), isOn ? u"ON" : u"OFF", std::nullopt);
    }
} catch (...) {
    LogCurrentException(u"", SourceLocation(u"CDocumentationService::InsertBitEnumBitToDocumentVariable"));
}
