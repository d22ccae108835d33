#pragma once

#include "ui/common/shell/Strip.h"

#include <QFont>
#include <cstdint>
#include <string_view>
#include <vector>

class CUIController;
class PushButton;
class QLabel;

/// The strip of buttons at the bottom. A click becomes an action event with the button's id.
class CActionArea : public CStrip
{
public:
    enum class Side
    {
        Right = 0,
        Left = 1,
    };

    CActionArea(CUIController& controller, QWidget* parent);

    /// Returns false and adds nothing when the id is already in use.
    bool AddAction(std::int32_t actionId, std::u16string_view label, Side side, QSize size);
    /// Adds a button of the usual size. With `fitToText`, it is wider when its label needs more room.
    bool AddActionButton(std::int32_t actionId, std::u16string_view label, Side side = Side::Right,
                         bool fitToText = false);
    bool RemoveAction(std::int32_t actionId);
    void RemoveAllActions();
    void EnableAction(std::int32_t actionId, bool enable);
    void EnableAllActions(bool enable);
    bool SetActionText(std::u16string_view label, std::int32_t actionId);

    /// Returns false and keeps the old logo when the picture can't be loaded.
    bool SetLogoBitmap(std::u16string_view path);
    void SetLogoText(std::u16string_view text, const QFont& font, QColor colour);
    void ShowHelpButton(bool show);

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    struct Action
    {
        std::int32_t id;
        Side side;
        PushButton* button;
    };

    PushButton* FindButton(std::int32_t actionId) const;
    void Arrange();

    CUIController& m_controller;
    std::vector<Action> m_actions;
    QLabel* m_logo;
    PushButton* m_help;
};
