#include "device_model/ui/UILayoutDescription.h"

#include "device_model/ui/SharedUITags.h"
#include "runtime/XMLUtilities.h"

namespace {

Xml::Node GetOrAdd(const Xml::Document& document, Xml::Node parent, std::u16string_view name)
{
    const Xml::Node element = document.SelectSingleNode(u"//" + std::u16string(name));
    return element ? element : parent.AppendChild(document.CreateElement(name));
}

} // namespace

CUILayoutDescription::CUILayoutDescription(Xml::Document document)
    : m_document(std::move(document)), m_root(GetOrAdd(m_document, m_document, u"UILayoutDescription"))
{
}

Xml::Node CUILayoutDescription::AddGenericView(std::uint32_t viewId, PageLayout layout, bool sizesLabels,
                                               std::uint32_t helpContextId)
{
    m_container = CXMLUtilities::AddElement(
        GetOrAdd(m_document, m_root, u"ApplicationArea"), u"GenericView",
        {{u"layoutManager", layout == PageLayout::Free ? u"DummyLayout" : u"SingleColumnLayout"}});
    if (sizesLabels)
        m_container.SetAttribute(u"autoSizeLables", 1); // The controls read it by this name.
    if (helpContextId != 0)
        m_container.SetAttribute(u"helpContextId", helpContextId);
    m_container.SetAttribute(u"viewId", viewId);
    return m_container;
}

Xml::Node CUILayoutDescription::AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag,
                                                     std::u16string_view label)
{
    return AddControl(u"FdtStaticTextControl", controlId, tag, label);
}

Xml::Node CUILayoutDescription::AddCaptionControl(std::uint32_t controlId, std::u16string_view label)
{
    return AddControl(u"FdtCaptionControl", controlId, u"", label);
}

Xml::Node CUILayoutDescription::AddButtonControl(std::uint32_t controlId, std::u16string_view tag,
                                                 std::u16string_view label, std::uint32_t actionId)
{
    AddControl(u"FdtButtonControl", controlId, tag, label);
    m_control.SetAttribute(u"actionId", actionId);
    return m_control;
}

Xml::Node CUILayoutDescription::AddNumericControl(std::uint32_t controlId, std::u16string_view tag,
                                                  std::u16string_view label)
{
    return AddValueControl(u"FdtNumericControl", controlId, tag, label);
}

Xml::Node CUILayoutDescription::AddDatePickerControl(std::uint32_t controlId, std::u16string_view tag,
                                                     std::u16string_view label)
{
    return AddValueControl(u"FdtDatePickerControl", controlId, tag, label);
}

Xml::Node CUILayoutDescription::AddTextControl(std::uint32_t controlId, std::u16string_view tag,
                                               std::u16string_view label, std::uint32_t length)
{
    return AddValueControl(u"FdtTextControl", controlId, tag, label, length);
}

Xml::Node CUILayoutDescription::AddPackedAsciiControl(std::uint32_t controlId, std::u16string_view tag,
                                                      std::u16string_view label, std::uint32_t length)
{
    return AddValueControl(u"FdtPackedAsciiControl", controlId, tag, label, length);
}

Xml::Node CUILayoutDescription::AddComboBoxControl(std::uint32_t controlId, std::u16string_view tag,
                                                   std::u16string_view label)
{
    AddValueControl(u"FdtComboBoxControl", controlId, tag, label);
    CXMLUtilities::AddElement(m_control, u"ChoiceCollection");
    return m_control;
}

Xml::Node CUILayoutDescription::AddBitEnumeratedControl(std::uint32_t controlId, std::u16string_view tag,
                                                        std::u16string_view label)
{
    AddValueControl(u"FdtBitEnumeratedControl", controlId, tag, label);
    CXMLUtilities::AddElement(m_control, u"BitEnumeratorList");
    return m_control;
}

bool CUILayoutDescription::AddChoice(std::u16string_view caption, std::u16string_view tag)
{
    if (!m_control || (m_control.Name() != u"FdtComboBoxControl" && m_control.Name() != u"FdtOptionControl"))
        return false;

    CSharedUITags::AddChoice(m_control, caption, tag);
    return true;
}

bool CUILayoutDescription::AddBitEnumerator(std::u16string_view label, std::uint32_t value, std::u16string_view tooltip)
{
    if (!m_control || m_control.Name() != u"FdtBitEnumeratedControl")
        return false;

    CSharedUITags::AddBitEnumerator(m_control, label, value, tooltip, u"ok");
    return true;
}

bool CUILayoutDescription::SetGroupType(std::int32_t type)
{
    if (!m_control)
        return false;

    m_control.SetAttribute(u"groupType", type);
    return true;
}

void CUILayoutDescription::SetOverwriteSize(std::int32_t width, std::int32_t height)
{
    if (!m_control)
        return;

    Xml::Node size = CXMLUtilities::AddElement(m_control, u"OverwriteSize");
    if (width > 0)
        size.SetAttribute(u"controlWidth", width);
    if (height > 0)
        size.SetAttribute(u"controlHeight", height);
}

void CUILayoutDescription::SetOverwriteLabelLines(std::int32_t lines)
{
    if (!m_control)
        return;

    Xml::Node label = CXMLUtilities::AddElement(m_control, u"OverwriteLabelLines");
    if (lines != 0)
        label.SetAttribute(u"labelLines", lines);
}

Xml::Node CUILayoutDescription::AddControl(std::u16string_view element, std::uint32_t controlId,
                                           std::u16string_view tag, std::u16string_view label)
{
    m_control = CXMLUtilities::AddElement(m_container, element, {{u"controlId", controlId}, {u"label", label}});
    if (!tag.empty())
        m_control.SetAttribute(u"tag", tag);
    return m_control;
}

Xml::Node CUILayoutDescription::AddValueControl(std::u16string_view element, std::uint32_t controlId,
                                                std::u16string_view tag, std::u16string_view label,
                                                std::uint32_t length)
{
    AddControl(element, controlId, tag, label);
    if (length != 0)
        m_control.SetAttribute(u"stringLength", length);
    m_control.SetAttribute(u"showInstanceDatasetIcon", 0);
    return m_control;
}
