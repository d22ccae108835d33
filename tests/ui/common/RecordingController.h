#pragma once

#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "ui/common/controls/ControlFactory.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIController.h"
#include "ui/common/controls/UIEvents.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QApplication>
#include <string>
#include <vector>

/// Records what views and controls report, a line each. Tests can make it refuse values.
class RecordingController : public IUIController, private IUIEventCallback, private ITextResource
{
public:
    bool HandleEvent(CUIEventBase& event) override
    {
        const bool isHandled = event.Dispatch(*this);
        if (!refusal.empty())
            event.Refuse(refusal);
        return isHandled;
    }
    bool IsEditAllowed() const override { return isEditAllowed; }
    bool IsPrivateDialogEnabled() const override { return true; }
    const ITextResource& GetTextResource() const override { return *this; }
    void UpdateViewState(std::int32_t viewId) override { events.push_back(u"state of view " + Print(viewId)); }
    void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) override
    {
        events.push_back(u"help " + Print(viewId) + u" " + Print(helpContextId));
    }

    std::vector<std::u16string> events;
    std::u16string refusal;
    bool isEditAllowed = true;

private:
    static std::u16string Print(std::int64_t number) { return FromQt(QString::number(number)); }

    bool OnAction(CActionEvent& event) override
    {
        events.push_back(u"action " + Print(event.actionId) + u" " + event.tag);
        return true;
    }
    bool OnValueEntered(CValueEvent& event) override
    {
        events.push_back(event.source.tag + u" = " + event.value + (event.isValid ? u"" : u" (wrong)"));
        return true;
    }

    std::u16string GetText(std::u16string_view key) const override { return std::u16string(key); }
    std::u16string GetTextById(std::uint32_t id) const override { return u"text " + Print(id); }
};

/// A shown page with one control, built from its element in a layout description.
struct OneControl
{
    explicit OneControl(std::u16string_view description, RecordingController& controller) : view(7, &controller)
    {
        view.resize(600, 200);
        const Xml::Document document = Xml::Parse(description).document;
        const Xml::Node inArea = document.SelectSingleNode(u"/ApplicationArea/*");
        auto created =
            CFdtControlFactory::CreateControl(inArea ? inArea : document.DocumentElement(), view, &controller);
        control = created.get();
        view.RegisterControl(std::move(created));
        view.show();
        QApplication::setActiveWindow(&view);
        controller.events.clear();
    }

    /// Passes the control its data. The text continues the `ControlData` element after the tag.
    void Show(std::u16string_view attributes)
    {
        view.SetControlData(ReadViewData(u"<ViewData><ControlData tag='5' " + std::u16string(attributes) +
                                         u"</ControlData></ViewData>"));
    }

    template <typename Field>
    Field& Find() const
    {
        return *control->template findChild<Field*>();
    }

    CApplicationViewBase view;
    CFdtControlBase* control;
};
