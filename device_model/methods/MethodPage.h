#pragma once

#include "device_model/ui/DeviceModelUILayoutDescription.h"
#include "platform/text/Text.h"
#include "platform/xml/Document.h"

#include <cstdint>
#include <string>
#include <string_view>

class CPrimitiveParameter;

/// Builds a page that a running method shows: its layout, the value of its one data control, and the default answer.
class CMethodPage
{
public:
    /// Creates a page that has only a title. If it will show the controls of a menu, pass the menu's id.
    explicit CMethodPage(std::u16string_view title, std::uint32_t viewId = 1);

    struct TextSize
    {
        std::int32_t width;
        /// If it isn't 0, the text gets more space when it has many lines.
        std::int32_t lineHeight = 0;
    };
    void AddText(std::u16string_view text, TextSize size);
    /// Replaces the text of the page.
    void SetText(std::u16string_view text);
    /// Separate the options with semicolons.
    void AddChoice(std::u16string_view prompt, std::u16string_view options);
    void AddParameter(std::u16string_view prompt, const CPrimitiveParameter& parameter);

    /// The tag identifies the button in the answer.
    void AddButton(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    void AddOkButton(std::uint32_t controlId);
    void AddCancelButton(std::uint32_t controlId);

    CUILayoutDescription& GetLayout() { return m_layout; }
    const Xml::Document& GetDocument() const { return m_document; }
    Text GetXml() const { return m_document.DocumentElement().ToXml(); }

private:
    Xml::Node GetPart(std::u16string_view name) const;
    void SetDefaultAnswer(std::u16string_view tag, std::u16string_view value);

    Xml::Document m_document;
    CDeviceModelUILayoutDescription m_layout;
};

/// Splits a text at its semicolons, and leaves out empty pieces.
std::vector<std::u16string_view> SplitList(std::u16string_view list);
