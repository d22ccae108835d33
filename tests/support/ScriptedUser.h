#pragma once

#include "device_model/methods/IOperations.h"
#include "frame/MethodPage.h"
#include "interfaces/ControlNotifier.h"
#include "platform/text/Utf8.h"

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
        const MethodPage page(xml);
        const std::string words = ToUtf8(page.GetText());
        const std::string note = !words.empty() ? words + (page.IsQuestion() ? "" : "...") : "";
        if (!note.empty() && (page.IsQuestion() || pages.empty() || pages.back() != note))
            pages.push_back(note);
        const std::string answer = TakeAnswer(words);
        if (operations && (page.IsQuestion() || !answer.empty()))
            operations->SetMethodResponse(page.Answer(FromUtf8(answer)));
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
};
