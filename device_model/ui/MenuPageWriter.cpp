#include "device_model/ui/MenuPageWriter.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/EnumParameter.h"
#include "device_model/ImageParameter.h"
#include "device_model/NumericParameter.h"
#include "device_model/ParameterPath.h"
#include "device_model/methods/IMethod.h"
#include "device_model/methods/IOperations.h"
#include "device_model/ui/MenuNode.h"
#include "device_model/ui/PicturePath.h"
#include "device_model/ui/SharedUITags.h"
#include "interfaces/ui/DocumentNames.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/XMLUtilities.h"

using namespace Ui;

namespace {

/// Says how the user interface shows an enumeration.
enum EnumStyle : std::int32_t
{
    OptionButtons = 2,
    PlainText = 3,
};

/// Says how the user interface shows a bit enumeration.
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
        return Control::CustomComboBox;
    if (IsEnumeration(type)) {
        if (style == OptionButtons)
            return Control::Option;
        return isReadOnly || style == PlainText ? Control::EnumText : Control::CustomComboBox;
    }
    if (IsBitEnumeration(type)) {
        if (item.bitMask != 0)
            return Control::Bit;
        return style == Leds ? Control::LED : style == Leds2 ? Control::LED2 : Control::BitEnumerated;
    }
    if (type == EValueType::PackedAscii)
        return Control::PackedAscii;
    if (type == EValueType::Date)
        return Control::DatePicker;
    if (IsText(type) || IsCustom(type))
        return Control::Text;
    return isReadOnly && parameter.GetAttributes().isDynamic ? Control::AnalogDisplay : Control::Numeric;
}

void SetOptions(Xml::Node control, const MenuItemOptions& options)
{
    if (options.controlWidth != -1)
        CXMLUtilities::AddElement(control, Element::OverwriteSize, {{Attribute::ControlWidth, options.controlWidth}});
    if (options.helpContextId != -1)
        control.SetAttribute(Attribute::ControlHelpContextId, options.helpContextId);
    if (options.isReadOnly)
        control.SetAttribute(Attribute::Enabled, 0);
}

void SetTypeAttributes(Xml::Node control, const CPrimitiveParameter& parameter, const MenuItemInfo& item)
{
    const EValueType type = parameter.GetTypeCode();
    const ParameterAttributes& attributes = parameter.GetAttributes();
    if (control.Name() == Control::Option) {
        control.SetAttribute(Attribute::Enabled, item.options.isReadOnly ? 0 : 1);
        control.SetAttribute(Attribute::Horizontal, 0);
        // A value of -1 becomes the largest number, which means "no limit" to the controls.
        control.SetAttribute(Attribute::ItemsEachLine, static_cast<std::uint32_t>(attributes.itemsPerLine));
        CSharedUITags::AddChoices(control, static_cast<const CEnumParameter&>(parameter));
    } else if (IsBitEnumeration(type)) {
        if (item.bitMask != 0)
            control.SetAttribute(Attribute::BitMask, item.bitMask);
        CSharedUITags::AddBitEnumerators(control, static_cast<const CBitEnumParameter&>(parameter), item.bitMask);
    } else if (IsText(type) && item.options.autoSize) {
        control.SetAttribute(Attribute::AutoSize, 1);
        control.SetAttribute(Attribute::StringLength, attributes.length);
    } else if (!attributes.editFormat.empty()) {
        control.SetAttribute(Attribute::EditFormat, attributes.editFormat);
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
        const Xml::Node control = item.options.isVisible ? AddControl(menu, item) : Xml::Node();
        if (!control)
            continue;
        if (hasTwoColumns && item.kind != MenuItemKind::CustomDialog)
            CXMLUtilities::AddElement(control, Element::Location,
                                      {{Attribute::NewRow, isNewRow}, {Attribute::Column, isSecondColumn}});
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
        return CXMLUtilities::AddElement(m_page, Control::Caption,
                                         {{Attribute::Label, GetLanguageText(menu.GetLabelKey())}});
    case MenuItemKind::Caption:
        return CXMLUtilities::AddElement(m_page, Control::Caption, {{Attribute::Label, GetLanguageText(item.text)}});
    case MenuItemKind::StaticText:
        return CXMLUtilities::AddElement(m_page, Control::StaticText,
                                         {{Attribute::StaticText, GetLanguageText(item.text)}});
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
        return CXMLUtilities::AddElement(m_page, Control::CustomDialog, {{Attribute::Tag, item.id}});
    case MenuItemKind::ParameterReference:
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

    Xml::Node control =
        CXMLUtilities::AddElement(m_page, ChooseControl(primitive, item),
                                  {{Attribute::Tag, primitive.GetId()},
                                   {Attribute::ShowInstanceDatasetIcon, item.options.showInstanceDatasetIcon}});
    SetOptions(control, item.options);
    SetTypeAttributes(control, primitive, item);
    return control;
}

Xml::Node CMenuPageWriter::AddFloatBarControl(const MenuItemInfo& item)
{
    if (!dynamic_cast<const CNumericParameter*>(m_dataSet.GetParameter(item.id)))
        return {};
    return CXMLUtilities::AddElement(m_page, Control::FloatBar,
                                     {{Attribute::Tag, item.id},
                                      {Attribute::HorizontalBar, item.options.horizontalBar},
                                      {Attribute::ShowInstanceDatasetIcon, item.options.showInstanceDatasetIcon}});
}

Xml::Node CMenuPageWriter::AddMethodControl(std::u16string_view name)
{
    const IMethod* const method = m_operations.GetMethodByName(name);
    if (!method || !method->HasButton())
        return {};
    const std::u16string_view icon = method->GetIcon();
    const std::u16string_view text = method->GetButtonText();
    const bool isPlain = icon.empty() && text.empty();
    Xml::Node control =
        CXMLUtilities::AddElement(m_page, isPlain ? Control::Button : Control::LabelButton, {{Attribute::Tag, name}});
    if (!icon.empty())
        control.SetAttribute(Attribute::Icon, GetPicturePath(icon));
    if (!text.empty())
        control.SetAttribute(Attribute::ButtonText, GetLanguageText(text));
    control.SetAttribute(Attribute::ActionId, method->GetId());
    return control;
}

Xml::Node CMenuPageWriter::AddImageControl(std::u16string_view tag, std::u16string_view path)
{
    return CXMLUtilities::AddElement(m_page, Control::Image, {{Attribute::Tag, tag}, {Attribute::ImagePath, path}});
}
