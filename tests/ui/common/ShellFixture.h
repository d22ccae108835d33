#pragma once

#include "platform/com/ComObject.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/shell/ControlWindow.h"
#include "ui/common/shell/Dispatcher.h"
#include "ui/common/shell/TextProvider.h"

#include <QCoreApplication>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <vector>

/// Records its calls, and does what a test sets.
class RecordingEditModel : public CEditModelBase
{
public:
    std::vector<std::string> notes;
    std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }
    std::function<void(std::int32_t viewId)> onViewRequest = [](std::int32_t) {};
    std::function<void()> onTextDataSet = [] {};
    std::function<void(UpdateCode)> onUpdateUI = [](UpdateCode) {};
    bool mayLeaveView = true;
    bool isEditAllowed = true;

    bool IsEditAllowed() const override { return isEditAllowed; }
    void UpdateAreas() override {}
    void UpdateUI(UpdateCode code, const std::u16string&) override
    {
        notes.push_back("code " + std::to_string(static_cast<int>(code)));
        onUpdateUI(code);
    }
    void ShowHelp(std::int32_t viewId, std::uint32_t context) override
    {
        notes.push_back("help " + std::to_string(viewId) + " " + std::to_string(context));
    }

protected:
    bool OnAction(CActionEvent& event) override
    {
        notes.push_back("action " + std::to_string(event.actionId) + " " +
                        std::to_string(static_cast<int>(event.state)));
        return true;
    }
    bool OnViewActivated(CViewActivatedEvent& event) override
    {
        notes.push_back("shown " + std::to_string(event.viewId));
        return true;
    }
    bool OnViewRequest(CViewRequestEvent& event) override
    {
        notes.push_back("requested " + std::to_string(event.viewId));
        onViewRequest(event.viewId);
        return true;
    }
    bool OnViewChanging(CViewChangingEvent& event) override
    {
        event.isChangeAllowed = mayLeaveView;
        return true;
    }
    bool OnValueEntered(CValueEvent&) override
    {
        notes.emplace_back("text");
        onTextDataSet();
        return true;
    }
    bool OnStatusAreaEvent(CStatusAreaEvent& event) override
    {
        notes.push_back("pane " + std::to_string(event.itemId) + " " + std::to_string(event.value));
        return true;
    }
};

/// The window of a user interface, with an edit model and a core for tests.
class ShellFixture : public testing::Test
{
protected:
    ShellFixture()
    {
        m_controller.SetEditModel(&m_editModel);
        m_window->resize(800, 500);
        m_window->show();
        m_window->activateWindow();
        ProcessEvents();
    }
    ~ShellFixture() override
    {
        m_owner->dispatcher.Close();
        m_window.reset();
        ProcessEvents();
    }

    static void ProcessEvents()
    {
        for (int turn = 0; turn < 5; ++turn) {
            QCoreApplication::processEvents();
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        }
    }

private:
    struct Owner : ComObject<IUpdateUI>
    {
        HRESULT Update(UpdateCode, const Text&) override { return S_OK; }
        Dispatcher dispatcher{*this};
    };
    const ComPtr<Owner> m_owner = MakeCom<Owner>();

protected:
    CTextProvider m_texts;
    RecordingEditModel m_editModel;
    CUIController m_controller{m_owner->dispatcher, m_texts};
    std::unique_ptr<CControlWindow> m_window = std::make_unique<CControlWindow>(
        m_controller, [this] { m_controller.Shutdown(); }, nullptr);
};
