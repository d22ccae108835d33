#pragma once

#include "platform/text/Text.h"
#include "platform/xml/Document.h"

#include <algorithm>
#include <string>
#include <string_view>

/// Reads and answers a page of a device method, as a user does.
class MethodPage
{
public:
    explicit MethodPage(const Text& xml) : m_document(Xml::Parse(xml).document) {}

    /// Returns the message, the question of a list, or the title of a menu, without the remaining seconds of a wait.
    std::u16string GetText() const
    {
        for (const auto query : {u"//ControlData[@label]", u"//FdtComboBoxControl", u"//FdtCaptionControl"}) {
            if (const Xml::Node node = m_document.SelectSingleNode(query)) {
                const std::u16string text(node.GetAttribute(u"label"));
                return text.substr(0, text.find(u"\nDelay for "));
            }
        }
        return {};
    }

    /// Returns whether the method waits for an answer.
    bool IsQuestion() const
    {
        return static_cast<bool>(m_document.SelectSingleNode(u"//FdtButtonControl[not(@tag='cancel')]"));
    }

    /// Returns the page for the method, with a pressed button or an entered value. An empty answer accepts what the
    /// page offers.
    Text Answer(std::u16string_view answer) const
    {
        Xml::Node response = m_document.SelectSingleNode(u"//Response");
        const auto buttons = m_document.SelectNodes(u"//FdtButtonControl");
        if (std::ranges::any_of(buttons, [&](const auto& button) { return button.GetAttribute(u"tag") == answer; }))
            response.SetAttribute(u"clicked", answer);
        else if (Xml::Node value = response.SelectSingleNode(u"./Value"); value && !answer.empty())
            value.SetAttribute(u"value", answer);
        return m_document.DocumentElement().ToXml();
    }

private:
    Xml::Document m_document;
};
