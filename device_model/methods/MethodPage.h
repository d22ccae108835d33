#pragma once

#include "device_model/ui/DeviceModelUILayoutDescription.h"
#include "platform/text/Text.h"
#include "platform/xml/Document.h"

#include <cstdint>
#include <string>
#include <string_view>

class CPrimitiveParameter;

/// A page that a running method shows: its layout, the value of its one data control, and the default answer.
class CMethodPage
{
public:
    /// A page with nothing but its title. The id is that of the menu whose controls it will show.
    explicit CMethodPage(std::u16string_view title, std::uint32_t viewId = 1);

    struct TextSize
    {
        std::int32_t width;
        /// A text with many lines gets more space.
        std::int32_t lineHeight = 0;
    };
    void AddText(std::u16string_view text, TextSize size);
    /// Replaces the text that is there.
    void SetText(std::u16string_view text);
    /// The options are separated by semicolons.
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

/// The pieces between semicolons; empty ones don't count.
std::vector<std::u16string_view> SplitList(std::u16string_view list);
