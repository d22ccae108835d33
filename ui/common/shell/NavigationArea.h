#pragma once

#include "interfaces/ui/DataState.h"

#include <QIcon>
#include <QWidget>
#include <cstdint>
#include <functional>
#include <map>
#include <string_view>

class CUIController;
class QMenu;
class QTreeWidget;
class QTreeWidgetItem;

/// The tree of views on the left. Selecting an entry shows its view, unless the edit model refuses to leave the old
/// one.
class CNavigationArea : public QWidget
{
public:
    enum class IconMode
    {
        None = 0,
        /// The core reports the state of each view.
        Reported = 1,
        /// Each entry shows the worst state of its view and of all entries below.
        Summarized = 2,
    };

    CNavigationArea(CUIController& controller, QWidget* parent);

    /// Adds an entry. Without a parent, it is at the top level. The view id of an entry without a view is -1. It
    /// follows `after` if that has the same parent, and otherwise becomes the last one.
    QTreeWidgetItem* InsertItem(std::int32_t viewId, std::u16string_view label, std::u16string_view tag,
                                QTreeWidgetItem* parent, QTreeWidgetItem* after = nullptr);
    void DeleteAll();
    /// Returns false, and does nothing, when the entry has children.
    bool DeleteItem(QTreeWidgetItem* item);
    void DeleteChildren(QTreeWidgetItem* item);

    void ExpandAll();
    void CollapseAll();
    /// A tree that had the focus gets it back when it is enabled, unless another widget has it by then.
    void EnableTree(bool enable);

    // These return -1 or null when there is none.
    QTreeWidgetItem* FindItemByViewId(std::int32_t viewId) const;
    QTreeWidgetItem* FindItemByTag(std::u16string_view tag) const;
    static std::int32_t GetViewId(const QTreeWidgetItem* item);
    QTreeWidgetItem* GetSelectedItem() const;
    QTreeWidgetItem* GetFirstItem() const;
    /// Selects the entry and shows its view. Does nothing when the entry is already selected.
    void Select(QTreeWidgetItem* item);
    /// Returns false when there is no entry for the view.
    bool SelectByViewId(std::int32_t viewId);

    void SetIconMode(IconMode mode);
    /// Shows this icon of the cache for the state. A state without an icon looks like the normal one.
    void AddStateIcon(DataState state, std::int32_t iconId);
    /// Goes back to the icons that fields show for their states.
    void ResetIcons();
    /// Call it when the state of a view has changed. It matters only when the area summarizes states.
    void UpdateItemState(std::int32_t viewId);
    /// Shows the states that the core reports, if the area uses them. Throws when the text isn't XML.
    void ApplyViewStates(std::u16string_view states);
    /// Returns the worst state of the top entries.
    DataState GetMaxState() const;

    /// Fills the menu that a right click opens.
    using PopupHandler = std::function<void(QMenu& menu)>;
    /// Replaces the former handler. Without one, there is no menu.
    void SetPopupHandler(PopupHandler handler) { m_popupHandler = std::move(handler); }
    /// Sets the handler that offers "Collapse" and "Expand".
    void EnablePopupMenu();

private:
    class Selection;

    template <typename Predicate>
    QTreeWidgetItem* Find(const Predicate& predicate) const;
    bool MayLeave(std::int32_t newViewId) const;
    void SetState(QTreeWidgetItem& item, DataState state) const;
    DataState Summarize(QTreeWidgetItem& item) const;
    void RenewIcons() const;
    void ShowPopupMenu(QPoint place);

    CUIController& m_controller;
    QTreeWidget* m_tree;
    IconMode m_iconMode = IconMode::None;
    std::map<DataState, QIcon> m_icons;
    PopupHandler m_popupHandler;
};
