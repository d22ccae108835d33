/*
 * Turns parameters of a data set into entries of a document that is being built. An image becomes
 * a graphic, another parameter a variable with unit and ranges, and a bit field one variable for
 * each bit that the control lists. Value text and validity come from `GetValueText`, and `GetFlag`
 * translates the validity for programs. Both entry points catch every exception, so one bad
 * parameter doesn't stop the rest of the document.
 */
#include "core/DocumentVariables.h"

#include "core/ValueText.h"
#include "device_model/BitEnumParameter.h"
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

/// The device tells no write-only value, so the online data set never holds one.
bool IsNeverTold(const CPrimitiveParameter& parameter)
{
    return parameter.GetMemory().GetDataSetKind() == DataSetKind::Online &&
           parameter.GetHandling() == ParameterHandling::Write;
}

/// Marks unknown values as invalid and earlier ones with a warning, so that programs notice them, too.
std::optional<Fdt::StatusFlag> GetFlag(const ValueText& text)
{
    // Unknown is tested first, so a value that is both unknown and earlier counts as invalid.
    if (!text.isKnown)
        return Fdt::StatusFlag::Invalid;
    return text.isEarlier ? std::optional(Fdt::StatusFlag::Warning) : std::nullopt;
}

void AddParameterRanges(CDocumentation& document, const CNumericParameter& parameter)
{
    // Limits that only come from the data type tell the reader nothing about the device, so they
    // are left out.
    if (parameter.IsTypeLimitRange())
        return;
    // A parameter can have several ranges, linked through `next`. One with a single limit is still
    // added, and one with neither is skipped.
    for (const CNumericRange* range = &parameter.GetRange(); range; range = range->next) {
        if (range->HasMinimum() || range->HasMaximum())
            document.AddRange(parameter.GetMinimumText(*range), parameter.GetMaximumText(*range));
    }
}

} // namespace

void InsertDocumentVariable(CDocumentation& document, const IVirtualMemory& dataSet, std::int32_t parameterId,
                            std::chrono::sys_seconds since)
try {
    const CParameterBase* const parameter = dataSet.FindParameter(parameterId);
    if (const auto* const image = dynamic_cast<const CImageParameter*>(parameter))
        return document.AddGraphicDocumentVariable(u"", GetPicturePath(image->GetImagePath()));

    // A missing parameter has passed the image cast as null and does so here again, so it ends
    // without an entry or a log message.
    const auto* const primitive = dynamic_cast<const CPrimitiveParameter*>(parameter);
    if (!primitive || !primitive->IsVisible() || IsNeverTold(*primitive))
        return;
    const ValueText text = GetValueText(*primitive, since);
    document.AddDocumentVariable(GetLanguageText(primitive->GetLabelKey()), text.value, GetFlag(text));
    // `AddUnit` and `AddRange` don't name a variable, so they must directly follow the call that
    // adds theirs.
    document.AddUnit(text.unit);
    if (const auto* const number = dynamic_cast<const CNumericParameter*>(primitive);
        number && text.isKnown && !IsIndex(number->GetTypeCode()))
        AddParameterRanges(document, *number);
} catch (...) {
    LogCurrentException(u"", SourceLocation(u"CDocumentationService::InsertDocumentVariable"));
}

void InsertBitEnumBitToDocumentVariable(CDocumentation& document, const IVirtualMemory& dataSet,
                                        std::int32_t parameterId, const Xml::Node& control,
                                        std::chrono::sys_seconds since)
try {
    const auto* const parameter = dynamic_cast<const CBitEnumParameter*>(dataSet.FindParameter(parameterId));
    if (!parameter)
        return;
    // This number is only used for the bits when `text` says that the value is known. Otherwise
    // each bit shows the text for an unknown value.
    const std::uint32_t value = parameter->GetCurrentValue(ImageView::Stored);
    const ValueText text = GetValueText(*parameter, since);
    for (const Xml::Node& bit : control.SelectNodes(u"BitEnumeratorList/BitEnumerator")) {
        // The attribute holds a mask, not a bit number. With a stored value of 5, a bit with the
        // mask 4 is "ON" and one with 2 is "OFF". A mask of several bits is "ON" as soon as one of
        // them is set.
        const bool isOn = (value & CConversions::to_ulong(bit.GetAttribute(Attribute::Value))) != 0;
        document.AddDocumentVariable(bit.GetAttribute(Attribute::Label),
                                     !text.isKnown ? text.value
                                     : isOn        ? u"ON"
                                                   : u"OFF",
                                     GetFlag(text));
    }
} catch (...) {
    LogCurrentException(u"", SourceLocation(u"CDocumentationService::InsertBitEnumBitToDocumentVariable"));
}
