#include "device_model/ui/MenuPageWriter.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/EnumParameter.h"
#include "device_model/IMethod.h"
#include "device_model/IOperations.h"
#include "device_model/ImageParameter.h"
#include "device_model/NumericParameter.h"
#include "device_model/ParameterPath.h"
#include "device_model/ui/MenuNode.h"
#include "device_model/ui/PicturePath.h"
#include "device_model/ui/SharedUITags.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"

namespace {

/// How the user interface shows an enumeration.
enum EnumStyle : std::int32_t
{
    OptionButtons = 2,
    PlainText = 3,
};

/// And a bit enumeration.
enum BitStyle : std::int32_t
{
    Leds = 1,
    Leds2 = 2,
};

bool IsText(EValueType type)
{
    return GetValueTypeInfo(type).valueClass == ValueClass::Text;
}

std::u16string_view ChooseControl(const CPrimitiveParameter& parameter, const MenuItemInfo& item)
{
    const EValueType type = parameter.GetTypeCode();
    const std::int32_t style = parameter.GetAttributes().controlStyle;
    const bool isReadOnly = item.options.isReadOnly || parameter.GetHandling() == ParameterHandling::Read;

    if (IsIndex(type))
        return u"FdtCustomComboBoxControl";
    if (IsEnumeration(type)) {
        if (style == OptionButtons)
            return u"FdtOptionControl";
        return isReadOnly || style == PlainText ? u"FdtEnumTextControl" : u"FdtCustomComboBoxControl";
    }
    if (IsBitEnumeration(type)) {
        if (item.bitMask != 0)
            return u"FdtBitControl";
        return style == Leds ? u"FdtLEDControl" : style == Leds2 ? u"FdtLEDControl2" : u"FdtBitEnumeratedControl";
    }
    if (type == EValueType::PackedAscii)
        return u"FdtPackedAsciiControl";
    if (type == EValueType::Date)
        return u"FdtDatePickerControl";
    if (IsText(type))
        return u"FdtTextControl";
    return isReadOnly && parameter.GetAttributes().isDynamic ? u"FdtAnalogDisplayControl" : u"FdtNumericControl";
}

void SetOptions(Xml::Node control, const MenuItemOptions& options)
{
    if (options.controlWidth != -1)
        CXMLUtilities::AddElement(control, u"OverwriteSize", {{u"controlWidth", options.controlWidth}});
    if (options.helpContextId != -1)
        control.SetAttribute(u"helpContextID", options.helpContextId);
    if (options.isReadOnly)
        control.SetAttribute(u"enabled", 0);
}

void SetTypeAttributes(Xml::Node control, const CPrimitiveParameter& parameter, const MenuItemInfo& item)
{
    const EValueType type = parameter.GetTypeCode();
    const ParameterAttributes& attributes = parameter.GetAttributes();
    if (control.Name() == u"FdtOptionControl") {
        control.SetAttribute(u"enabled", item.options.isReadOnly ? 0 : 1);
        control.SetAttribute(u"horizontal", 0);
        // The controls take the largest number for none.
        control.SetAttribute(u"itemsEachLine", static_cast<std::uint32_t>(attributes.itemsPerLine));
        CSharedUITags::AddChoices(control, static_cast<const CEnumParameter&>(parameter));
    } else if (IsBitEnumeration(type)) {
        if (item.bitMask != 0)
            control.SetAttribute(u"bitMask", item.bitMask);
        CSharedUITags::AddBitEnumerators(control, static_cast<const CBitEnumParameter&>(parameter), item.bitMask);
    } else if (IsText(type) && item.options.autoSize) {
        control.SetAttribute(u"autoSize", 1);
        control.SetAttribute(u"stringLength", attributes.length);
    } else if (!attributes.editFormat.empty()) {
        control.SetAttribute(u"editFormat", attributes.editFormat);
    }
}

} // namespace

void CMenuPageWriter::WriteControls(const MenuNode& menu, std::u16string_view devicePicture)
{
    const bool hasTwoColumns = menu.HasTwoColumns();
    bool isNewRow = true;
    bool isSecondColumn = false;
    for (const MenuItemInfo& item : menu.items) {
        if (item.kind == MenuItemKind::ColumnBreak) {
            isSecondColumn = true;
            continue;
        }
        if (item.kind == MenuItemKind::RowBreak) {
            isNewRow = true;
            isSecondColumn = false;
            continue;
        }
        const Xml::Node control = AddControl(menu, item);
        if (!control)
            continue;
        if (hasTwoColumns && item.kind != MenuItemKind::CustomDialog)
            CXMLUtilities::AddElement(control, u"Location", {{u"newRow", isNewRow}, {u"column", isSecondColumn}});
        isNewRow = false;
    }

    const bool hasOnlyCaption = menu.items.size() == 1 && (menu.items.front().kind == MenuItemKind::Title ||
                                                           menu.items.front().kind == MenuItemKind::Caption);
    if ((menu.items.empty() || hasOnlyCaption) && !devicePicture.empty())
        AddImageControl(u"", devicePicture);
}

Xml::Node CMenuPageWriter::AddControl(const MenuNode& menu, const MenuItemInfo& item)
{
    switch (item.kind) {
    case MenuItemKind::Title:
        return CXMLUtilities::AddElement(m_page, u"FdtCaptionControl",
                                         {{u"label", GetLanguageText(menu.GetLabelKey())}});
    case MenuItemKind::Caption:
        return CXMLUtilities::AddElement(m_page, u"FdtCaptionControl", {{u"label", GetLanguageText(item.text)}});
    case MenuItemKind::StaticText:
        return CXMLUtilities::AddElement(m_page, u"FdtStaticTextControl",
                                         {{u"staticText", GetLanguageText(item.text)}});
    case MenuItemKind::Image:
        return AddImageControl(u"", GetPicturePath(item.text));
    case MenuItemKind::Parameter:
        return AddParameterControl(m_dataSet.GetParameter(item.id), item);
    case MenuItemKind::ParameterPath:
        return AddParameterControl(FindParameterByPath(m_dataSet, item.id, item.path), item);
    case MenuItemKind::FloatBar:
        return AddFloatBarControl(item);
    case MenuItemKind::MethodButton:
        return AddMethodControl(item.text);
    case MenuItemKind::CustomDialog:
        return CXMLUtilities::AddElement(m_page, u"FdtCustomDialogControl", {{u"tag", item.id}});
    case MenuItemKind::ColumnBreak:
    case MenuItemKind::RowBreak:
        break;
    }
    return {};
}

Xml::Node CMenuPageWriter::AddParameterControl(const CParameterBase* parameter, const MenuItemInfo& item)
{
    if (!parameter)
        return {};
    if (parameter->GetKind() == ParameterKind::Image)
        return AddImageControl(CConversions::long_to_string(parameter->GetId()),
                               GetPicturePath(static_cast<const CImageParameter*>(parameter)->GetImagePath()));
    if (parameter->GetKind() != ParameterKind::Primitive)
        return {};

    const auto& primitive = static_cast<const CPrimitiveParameter&>(*parameter);
    if (!primitive.IsVisible())
        return {};

    Xml::Node control = CXMLUtilities::AddElement(
        m_page, ChooseControl(primitive, item),
        {{u"tag", primitive.GetId()}, {u"showInstanceDatasetIcon", item.options.showInstanceDatasetIcon}});
    SetOptions(control, item.options);
    SetTypeAttributes(control, primitive, item);
    return control;
}

Xml::Node CMenuPageWriter::AddFloatBarControl(const MenuItemInfo& item)
{
    if (!dynamic_cast<const CNumericParameter*>(m_dataSet.GetParameter(item.id)))
        return {};
    return CXMLUtilities::AddElement(m_page, u"FdtFloatBarControl",
                                     {{u"tag", item.id},
                                      {u"horizontalBar", item.options.horizontalBar},
                                      {u"showInstanceDatasetIcon", item.options.showInstanceDatasetIcon}});
}

Xml::Node CMenuPageWriter::AddMethodControl(std::u16string_view name)
{
    const IMethod* const method = m_operations.GetMethodByName(name);
    if (!method)
        return {};
    return CXMLUtilities::AddElement(m_page, u"FdtButtonControl", {{u"tag", name}, {u"actionId", method->GetId()}});
}

Xml::Node CMenuPageWriter::AddImageControl(std::u16string_view tag, std::u16string_view path)
{
    return CXMLUtilities::AddElement(m_page, u"FdtImageControl", {{u"tag", tag}, {u"imagePath", path}});
}
