#pragma once

#include "platform/xml/Document.h"

#include <cstdint>
#include <string_view>

enum class PageLayout : std::uint8_t
{
    SingleColumn,
    Free,
};

/// Writes pages into a document. If this has no `UILayoutDescription`, it gets one.
///
/// A new control goes to the page that was added last, and becomes the current control. Texts are written as they are.
/// If there is no page yet, adding a control throws a `ComError` with E_POINTER.
class CUILayoutDescription
{
public:
    explicit CUILayoutDescription(Xml::Document document);

    Xml::Node AddGenericView(std::uint32_t viewId, PageLayout layout = PageLayout::SingleColumn,
                             bool sizesLabels = false, std::uint32_t helpContextId = 0);
    /// Selects a page that was added by others.
    void SetCurrentContainer(Xml::Node container) { m_container = std::move(container); }

    Xml::Node AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    Xml::Node AddCaptionControl(std::uint32_t controlId, std::u16string_view label);
    Xml::Node AddButtonControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                               std::uint32_t actionId = 0);
    Xml::Node AddNumericControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    Xml::Node AddDatePickerControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    // If the length is 0, the text isn't limited. The icon marks a value of the offline data set.
    Xml::Node AddTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                             std::uint32_t length = 0, bool showInstanceDatasetIcon = false);
    Xml::Node AddPackedAsciiControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                                    std::uint32_t length = 0, bool showInstanceDatasetIcon = false);
    Xml::Node AddComboBoxControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                                 bool showInstanceDatasetIcon = false);
    Xml::Node AddBitEnumeratedControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                                      bool showInstanceDatasetIcon = false);

    // These change the current control. Those that return a value return false when the control doesn't support the
    // change.
    void SetCurrentControl(Xml::Node control) { m_control = std::move(control); }
    bool AddChoice(std::u16string_view caption, std::u16string_view tag);
    bool AddBitEnumerator(std::u16string_view label, std::uint32_t value, std::u16string_view tooltip);
    bool SetGroupType(std::int32_t type);
    // If a number is 0, the control decides by itself. Nothing happens when there is no current control.
    void SetOverwriteSize(std::int32_t width, std::int32_t height);
    void SetOverwriteLabelLines(std::int32_t lines);

private:
    /// If the tag is empty, the control shows no value.
    Xml::Node AddControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view tag,
                         std::u16string_view label);
    Xml::Node AddValueControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view tag,
                              std::u16string_view label, std::uint32_t length = 0,
                              bool showInstanceDatasetIcon = false);

    Xml::Document m_document;
    Xml::Node m_root;
    Xml::Node m_container;
    Xml::Node m_control;
};
