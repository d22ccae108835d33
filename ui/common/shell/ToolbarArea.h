#pragma once

#include <QToolBar>
#include <cstdint>
#include <string_view>

class IUIController;

/// The row of picture buttons under the identification area. A click becomes an action event with the button's id.
class CToolbarArea : public QToolBar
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
    /// Adds nothing when the file holds no picture.
    void AddFileButton(std::int32_t commandId, std::u16string_view path, ButtonType type, std::u16string_view toolTip);
    void AddSeparator() { addSeparator(); }
    void DeleteButton(std::int32_t commandId);
    void EnableButton(std::int32_t commandId, bool enable);

private:
    QAction* FindButton(std::int32_t commandId) const;

    IUIController& m_controller;
};
