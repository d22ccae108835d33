#pragma once

#include "device_model/methods/IOperations.h"
#include "interfaces/ControlNotifier.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

/// Reads the pages of a device method and answers each one at once, as the control does that shows them.
class ScriptedUser final : public IControlNotifier
{
public:
    /// Where the answers go. Without it, he has left.
    IOperations* operations = nullptr;

    /// How he answers pages whose text begins so: "cancel", "ok", another button, or the value that he enters. For a
    /// page that comes again, the answers follow each other, and the last one stays. Everything else he confirms.
    std::map<std::string, std::vector<std::string>> answers;

    /// The texts of all pages, a "..." behind those that want no answer. A page that only counts seconds is here once.
    std::vector<std::string> pages;
    int endedRuns = 0;
    /// What happens when a page appears, before he reads it.
    std::function<void()> onPage = [] {};

    void NotifyControl(const Text&, UpdateCode code, const Text& text) override
    {
        if (code == UpdateCode::MethodFinished)
            ++endedRuns;
        if (code != UpdateCode::MethodPage)
            return;
        onPage();
        Read(text);
    }
    void NotifyAllControls(UpdateCode code, const Text& text) override { NotifyControl({}, code, text); }

private:
    void Read(const Text& xml)
    {
        const Xml::Document page = Xml::Parse(xml).document;
        const std::string text = ToUtf8(GetText(page));
        const std::string words = text.substr(0, text.find("\nDelay for "));
        const bool isQuestion = bool(page.SelectSingleNode(u"//FdtButtonControl[not(@tag='cancel')]"));

        const std::string note = !words.empty() ? words + (isQuestion ? "" : "...") : "";
        if (!note.empty() && (isQuestion || pages.empty() || pages.back() != note))
            pages.push_back(note);
        const std::string answer = TakeAnswer(words);
        if (operations && (isQuestion || !answer.empty()))
            Answer(page, answer);
    }

    /// The text, the question of a list, or the title of a menu.
    static std::u16string_view GetText(const Xml::Document& page)
    {
        for (const auto query : {u"//ControlData[@label]", u"//FdtComboBoxControl", u"//FdtCaptionControl"}) {
            if (const Xml::Node node = page.SelectSingleNode(query))
                return node.GetAttribute(u"label");
        }
        return {};
    }

    std::string TakeAnswer(const std::string& words)
    {
        for (auto& [beginning, script] : answers) {
            if (!words.starts_with(beginning) || script.empty())
                continue;
            const std::string answer = script.front();
            if (script.size() > 1)
                script.erase(script.begin());
            return answer;
        }
        return {};
    }

    void Answer(const Xml::Document& page, const std::string& answer)
    {
        Xml::Node response = page.SelectSingleNode(u"//Response");
        const std::u16string text = FromUtf8(answer);
        const auto buttons = page.SelectNodes(u"//FdtButtonControl");
        const bool isButton =
            std::ranges::any_of(buttons, [&](const Xml::Node& button) { return button.GetAttribute(u"tag") == text; });
        if (isButton)
            response.SetAttribute(u"clicked", text);
        else if (Xml::Node value = response.SelectSingleNode(u"./Value"); value && !answer.empty())
            value.SetAttribute(u"value", text);
        operations->SetMethodResponse(page.DocumentElement().ToXml());
    }
};
