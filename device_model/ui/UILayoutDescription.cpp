/*
 * Builds a layout document from the top down: the constructor finds or makes the root,
 * AddGenericView puts a page into the application area, and the control methods append to that
 * page. Two nodes carry the state between calls: the current page, which receives controls, and
 * the current control, which receives choices, bit enumerators, the group type and overwrite
 * elements. So the page comes first, then a control, then its details. Each new control passes
 * through AddControl, which makes it current.
 */
#include "device_model/ui/UILayoutDescription.h"

#include "device_model/ui/SharedUITags.h"
#include "interfaces/ui/DocumentNames.h"
#include "runtime/XMLUtilities.h"

using namespace Ui;

namespace {

// Searches the whole document at any depth and takes the first match. The parent counts only when
// the element has to be made.
Xml::Node GetOrAdd(const Xml::Document& document, Xml::Node parent, std::u16string_view name)
{
    const Xml::Node element = document.SelectSingleNode(u"//" + std::u16string(name));
    return element ? element : parent.AppendChild(document.CreateElement(name));
}

} // namespace

// The root is looked up in m_document, as the parameter has been moved from by then. This relies
// on m_document being declared before m_root.
CUILayoutDescription::CUILayoutDescription(Xml::Document document)
    : m_document(std::move(document)), m_root(GetOrAdd(m_document, m_document, Element::UILayoutDescription))
{
}

// The first page creates the application area, and later ones join it. The current control isn't
// reset: until the new page gets a control, AddChoice and the other changes still go to the former
// one.
Xml::Node CUILayoutDescription::AddGenericView(std::uint32_t viewId, PageLayout layout, bool sizesLabels,
                                               std::uint32_t helpContextId)
{
    m_container = CXMLUtilities::AddElement(
        GetOrAdd(m_document, m_root, Element::ApplicationArea), Element::GenericView,
        {{Attribute::LayoutManager, layout == PageLayout::Free ? Layout::Free : Layout::SingleColumn}});
    if (sizesLabels)
        m_container.SetAttribute(Attribute::AutoSizeLabels, 1);
    // Without a help context, the attribute is left out rather than written as 0.
    if (helpContextId != 0)
        m_container.SetAttribute(Attribute::ViewHelpContextId, helpContextId);
    m_container.SetAttribute(Attribute::ViewId, viewId);
    return m_container;
}

Xml::Node CUILayoutDescription::AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag,
                                                     std::u16string_view label)
{
    return AddControl(Control::StaticText, controlId, tag, label);
}

Xml::Node CUILayoutDescription::AddCaptionControl(std::uint32_t controlId, std::u16string_view label)
{
    return AddControl(Control::Caption, controlId, u"", label);
}

Xml::Node CUILayoutDescription::AddButtonControl(std::uint32_t controlId, std::u16string_view tag,
                                                 std::u16string_view label, std::uint32_t actionId)
{
    // This has made the button the current control, so the action id can go to m_control. The id
    // is written even when it is 0.
    AddControl(Control::Button, controlId, tag, label);
    m_control.SetAttribute(Attribute::ActionId, actionId);
    return m_control;
}

Xml::Node CUILayoutDescription::AddNumericControl(std::uint32_t controlId, std::u16string_view tag,
                                                  std::u16string_view label)
{
    // The default arguments leave out the string length and write 0 for the icon.
    return AddValueControl(Control::Numeric, controlId, tag, label);
}

Xml::Node CUILayoutDescription::AddDatePickerControl(std::uint32_t controlId, std::u16string_view tag,
                                                     std::u16string_view label)
{
    return AddValueControl(Control::DatePicker, controlId, tag, label);
}

Xml::Node CUILayoutDescription::AddTextControl(std::uint32_t controlId, std::u16string_view tag,
                                               std::u16string_view label, std::uint32_t length,
                                               bool showInstanceDatasetIcon)
{
    return AddValueControl(Control::Text, controlId, tag, label, length, showInstanceDatasetIcon);
}

Xml::Node CUILayoutDescription::AddPackedAsciiControl(std::uint32_t controlId, std::u16string_view tag,
                                                      std::u16string_view label, std::uint32_t length,
                                                      bool showInstanceDatasetIcon)
{
    return AddValueControl(Control::PackedAscii, controlId, tag, label, length, showInstanceDatasetIcon);
}

Xml::Node CUILayoutDescription::AddComboBoxControl(std::uint32_t controlId, std::u16string_view tag,
                                                   std::u16string_view label, bool showInstanceDatasetIcon)
{
    AddValueControl(Control::ComboBox, controlId, tag, label, 0, showInstanceDatasetIcon);
    // Made at once, so that a combo box without choices has its collection too. AddChoice finds it
    // there and adds no second one.
    CXMLUtilities::AddElement(m_control, Element::ChoiceCollection);
    return m_control;
}

Xml::Node CUILayoutDescription::AddBitEnumeratedControl(std::uint32_t controlId, std::u16string_view tag,
                                                        std::u16string_view label, bool showInstanceDatasetIcon)
{
    AddValueControl(Control::BitEnumerated, controlId, tag, label, 0, showInstanceDatasetIcon);
    CXMLUtilities::AddElement(m_control, Element::BitEnumeratorList);
    return m_control;
}

bool CUILayoutDescription::AddChoice(std::u16string_view caption, std::u16string_view tag)
{
    // No method here creates an option control, but SetCurrentControl can select one. If it has no
    // collection yet, the first choice makes it.
    if (!m_control || (m_control.Name() != Control::ComboBox && m_control.Name() != Control::Option))
        return false;

    CSharedUITags::AddChoice(m_control, caption, tag);
    return true;
}

bool CUILayoutDescription::AddBitEnumerator(std::u16string_view label, std::uint32_t value, std::u16string_view tooltip)
{
    // The kind of a control is known only from the name of its node, so this check also works for
    // a control that came from SetCurrentControl.
    if (!m_control || m_control.Name() != Control::BitEnumerated)
        return false;

    CSharedUITags::AddBitEnumerator(m_control, label, value, tooltip, u"ok");
    return true;
}

bool CUILayoutDescription::SetGroupType(std::int32_t type)
{
    if (!m_control)
        return false;

    m_control.SetAttribute(Attribute::GroupType, type);
    return true;
}

void CUILayoutDescription::SetOverwriteSize(std::int32_t width, std::int32_t height)
{
    if (!m_control)
        return;

    Xml::Node size = CXMLUtilities::AddElement(m_control, Element::OverwriteSize);
    // Only positive sizes are written: 120 and 0 give an element with a width but no height, and 0
    // and 0 give one without either.
    if (width > 0)
        size.SetAttribute(Attribute::ControlWidth, width);
    if (height > 0)
        size.SetAttribute(Attribute::ControlHeight, height);
}

void CUILayoutDescription::SetOverwriteLabelLines(std::int32_t lines)
{
    if (!m_control)
        return;

    Xml::Node label = CXMLUtilities::AddElement(m_control, Element::OverwriteLabelLines);
    if (lines != 0)
        label.SetAttribute(Attribute::LabelLines, lines);
}

Xml::Node CUILayoutDescription::AddControl(std::u16string_view element, std::uint32_t controlId,
                                           std::u16string_view tag, std::u16string_view label)
{
    m_control =
        CXMLUtilities::AddElement(m_container, element, {{Attribute::ControlId, controlId}, {Attribute::Label, label}});
    // A control without this attribute is passed over by CViewBuilder::SelectControls, so no value
    // is fetched and no pre-edit action is run for it.
    if (!tag.empty())
        m_control.SetAttribute(Attribute::Tag, tag);
    return m_control;
}

Xml::Node CUILayoutDescription::AddValueControl(std::u16string_view element, std::uint32_t controlId,
                                                std::u16string_view tag, std::u16string_view label,
                                                std::uint32_t length, bool showInstanceDatasetIcon)
{
    AddControl(element, controlId, tag, label);
    if (length != 0)
        m_control.SetAttribute(Attribute::StringLength, length);
    // Written as 0 as well, so each control added here states whether it has the icon.
    m_control.SetAttribute(Attribute::ShowInstanceDatasetIcon, showInstanceDatasetIcon ? 1 : 0);
    return m_control;
}
