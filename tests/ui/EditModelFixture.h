#pragma once

#include "tests/ui/RecordingCore.h"
#include "tests/ui/common/ShellFixture.h"
#include "ui/common/model/EditModel.h"
#include "ui/common/shell/ActionArea.h"

#include <QPushButton>
#include <string>
#include <vector>

/// An edit model in a window, whose core has one page with one field: page 7, and the message with the id 12.
template <typename EditModel>
class EditModelFixture : public ShellFixture
{
protected:
    using enum CEditModelBase::WindowAction;

    EditModelFixture()
    {
        m_core->parameterNames = {{12, "Message"}};
        m_core->layout = u"<L><NavigationArea><Entry label='Page' assignedApplicationViewId='7' tag='RootItem'/>"
                         u"</NavigationArea></L>";
        m_core->viewLayouts[7] =
            u"<L><ApplicationArea><GenericView viewId='7' layoutManager='SingleColumnLayout'>"
            u"<FdtTextControl controlId='1' tag='12' label='Message'/></GenericView></ApplicationArea></L>";
        m_texts.SetServices(ComPtr<IDTMBaseServices>(m_core.Get()));
        m_controller.SetDataSetLocked(true);
    }
    ~EditModelFixture() override { Shutdown(); }

    void Start()
    {
        m_model.Init({m_controller, m_texts, ComPtr<IUnknown>(static_cast<IDTMBaseServices*>(m_core.Get())), u"invoke",
                      u"progId", u""});
        m_controller.SetEditModel(&m_model);
        m_model.OnInitialized();
        ProcessEvents();
        m_core->TakeCalls();
    }

    /// Returns the calls to the core when the window closes.
    std::vector<std::string> Shutdown()
    {
        m_controller.SetEditModel(nullptr);
        if (!std::exchange(m_isShutDown, true))
            m_model.Shutdown();
        return m_core->TakeCalls();
    }

    void Notify(UpdateCode code, const std::u16string& text = {}) { m_controller.UpdateUI(code, text); }

    /// Returns the calls to the core because of an event.
    std::vector<std::string> Raise(CUIEventBase&& event)
    {
        m_controller.HandleEvent(event);
        ProcessEvents();
        return m_core->TakeCalls();
    }
    std::vector<std::string> Press(std::int32_t action) { return Raise(CActionEvent(action, u"")); }
    /// Presses the button of a method.
    std::vector<std::string> StartMethod(const char16_t* name) { return Raise(CActionEvent(5, name)); }
    /// Presses a button on the page of a method.
    std::vector<std::string> AnswerPage(const char16_t* button) { return Raise(CActionEvent(-1, button)); }

    /// Returns the enabled buttons. Their texts are their keys.
    std::string GetButtons() const
    {
        constexpr std::size_t prefix = std::string_view("BUTTON_LABEL_").size();
        std::string texts;
        for (const auto* button : m_controller.GetActionArea().findChildren<QPushButton*>()) {
            if (!button->isHidden() && button->isEnabled())
                texts += button->text().toStdString().substr(prefix) + " ";
        }
        return texts;
    }

    const ComPtr<RecordingCore> m_core = MakeCom<RecordingCore>();
    EditModel m_model;

private:
    bool m_isShutDown = false;
};
