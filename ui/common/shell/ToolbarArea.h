#pragma once

#include <QIcon>
#include <QWidget>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class IUIController;
class QBoxLayout;
class QToolButton;

/// The row of picture buttons under the identification area. A click becomes an action event with the button's id.
class CToolbarArea : public QWidget
{
public:
    enum class ButtonType
    {
        Checked = 0,
        Unchecked = 1,
        Push = 2,
        Disabled = 3,
    };

    CToolbarArea(IUIController& controller, QWidget* parent);

    void AddIconButton(std::int32_t commandId, const QIcon& icon, ButtonType type, std::u16string_view toolTip);
    /// Adds nothing when the picture can't be loaded.
    void AddFileButton(std::int32_t commandId, std::u16string_view path, ButtonType type, std::u16string_view toolTip);
    void AddSeparator();
    void DeleteButton(std::int32_t commandId);
    void EnableButton(std::int32_t commandId, bool enable);

private:
    struct Button
    {
        std::int32_t id;
        std::u16string toolTip;
        QToolButton* widget;
    };

    void Enable(const Button& button, bool enable);

    IUIController& m_controller;
    QBoxLayout* m_layout;
    std::vector<Button> m_buttons;
};
