#include "frame/window/UserMessage.h"

#include "platform/window/EventLoop.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"

#include <QPushButton>
#include <algorithm>
#include <memory>

namespace {

struct Button
{
    std::u16string_view word;
    Fdt::DefaultButton answer;
    QMessageBox::StandardButton button;
};

/// In this order, the Tab key goes through them, as they stand side by side.
constexpr Button buttons[] = {
    {u"Abort", Fdt::DefaultButton::Abort, QMessageBox::Abort},
    {u"Retry", Fdt::DefaultButton::Retry, QMessageBox::Retry},
    {u"Ignore", Fdt::DefaultButton::Ignore, QMessageBox::Ignore},
    {u"Ok", Fdt::DefaultButton::Ok, QMessageBox::Ok},
    {u"Yes", Fdt::DefaultButton::Yes, QMessageBox::Yes},
    {u"No", Fdt::DefaultButton::No, QMessageBox::No},
    {u"Cancel", Fdt::DefaultButton::Cancel, QMessageBox::Cancel},
};

QMessageBox::Icon GetIcon(std::u16string_view type)
{
    return type == u"messageQuestion"      ? QMessageBox::Question
           : type == u"messageStop"        ? QMessageBox::Critical
           : type == u"messageExclamation" ? QMessageBox::Warning
                                           : QMessageBox::Information;
}

} // namespace

Fdt::DefaultButton ShowUserMessage(const Text& message, QWidget* parent)
{
    const Xml::Document document = Xml::Parse(message).document;
    const Xml::Node description = document.SelectSingleNode(u"//FDTUserMessage");
    QStringList lines;
    for (const Xml::Node& line : document.SelectNodes(u"//TextLine/@fdt:string"))
        lines << ToQt(line.Value());

    auto box = std::make_unique<QMessageBox>(GetIcon(description.GetAttribute(u"messageType")),
                                             ToQt(description.GetAttribute(u"title")), lines.join('\n'),
                                             QMessageBox::NoButton, parent);
    box->setTextFormat(Qt::PlainText);
    // "buttonsYesNoCancel" lists all buttons, and "buttonYes" is the default.
    for (const Button& button : buttons) {
        if (description.GetAttribute(u"messageButtons").find(button.word) != std::u16string_view::npos)
            box->addButton(button.button)->setIcon({});
        if (description.GetAttribute(u"messageDefault").ends_with(button.word))
            box->setDefaultButton(button.button);
    }
    const int pressed = EventLoop::RunModal(std::move(box));
    const auto* const answer = std::ranges::find(buttons, pressed, &Button::button);
    return answer != std::end(buttons) ? answer->answer : Fdt::DefaultButton::Cancel;
}

QMessageBox::StandardButton AskUser(const QString& question, QMessageBox::StandardButtons buttons,
                                    QMessageBox::StandardButton defaultButton, QWidget& window)
{
    auto box = std::make_unique<QMessageBox>(QMessageBox::Question, window.windowTitle(), question, buttons, &window);
    for (QAbstractButton* const button : box->buttons())
        button->setIcon({});
    box->setDefaultButton(defaultButton);
    return static_cast<QMessageBox::StandardButton>(EventLoop::RunModal(std::move(box)));
}
