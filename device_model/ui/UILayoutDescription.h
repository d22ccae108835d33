#pragma once

#include "platform/xml/Document.h"

#include <cstdint>
#include <string_view>

enum class PageLayout : std::uint8_t
{
    SingleColumn,
    Free,
};

/// Writes pages into a document that has a `UILayoutDescription`, or gets one.
///
/// A new control goes to the page that was added last and becomes the current control. Texts are written as they are.
/// Without a page, adding a control throws a `ComError` with E_POINTER.
class CUILayoutDescription
{
public:
    explicit CUILayoutDescription(Xml::Document document);

    Xml::Node AddGenericView(std::uint32_t viewId, PageLayout layout = PageLayout::SingleColumn,
                             bool sizesLabels = false, std::uint32_t helpContextId = 0);
    /// For a page that somebody else has added.
    void SetCurrentContainer(Xml::Node container) { m_container = std::move(container); }

    Xml::Node AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    Xml::Node AddCaptionControl(std::uint32_t controlId, std::u16string_view label);
    Xml::Node AddButtonControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                               std::uint32_t actionId = 0);
    Xml::Node AddNumericControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    Xml::Node AddDatePickerControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    // A length of 0 doesn't limit the text.
    Xml::Node AddTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                             std::uint32_t length = 0);
    Xml::Node AddPackedAsciiControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                                    std::uint32_t length = 0);
    Xml::Node AddComboBoxControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    Xml::Node AddBitEnumeratedControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);

    // The current control. The functions that add something return whether it supports that.
    void SetCurrentControl(Xml::Node control) { m_control = std::move(control); }
    bool AddChoice(std::u16string_view caption, std::u16string_view tag);
    bool AddBitEnumerator(std::u16string_view label, std::uint32_t value, std::u16string_view tooltip);
    bool SetGroupType(std::int32_t type);
    // With a size or number of 0, the control decides. Nothing happens without a control.
    void SetOverwriteSize(std::int32_t width, std::int32_t height);
    void SetOverwriteLabelLines(std::int32_t lines);

private:
    /// A control without tag shows no value.
    Xml::Node AddControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view tag,
                         std::u16string_view label);
    Xml::Node AddValueControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view tag,
                              std::u16string_view label, std::uint32_t length = 0);

    Xml::Document m_document;
    Xml::Node m_root;
    Xml::Node m_container;
    Xml::Node m_control;
};
