#pragma once

#include "platform/window/Look.h"

#include <QWidget>
#include <cstdint>
#include <string_view>

class CUIController;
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
        /// The core says how each view stands.
        Reported = 1,
        /// Each entry is as bad as its view and all below it.
        Summarized = 2,
    };

    /// The core reports it of entries with changes, some of which are wrong.
    static constexpr auto PartlyWrong = DataState(7);

    CNavigationArea(CUIController& controller, QWidget* parent);

    /// An entry for each view; a null parent makes it a top one. The view id is -1 where an entry has none.
    QTreeWidgetItem* InsertItem(std::int32_t viewId, std::u16string_view label, std::u16string_view tag,
                                QTreeWidgetItem* parent);
    void DeleteAll();
    void DeleteChildren(QTreeWidgetItem* item);

    void ExpandAll();
    void CollapseAll();
    /// The focus comes back with the tree, unless it is elsewhere by then.
    void EnableTree(bool enable);

    // -1 and null mean that there is none.
    QTreeWidgetItem* FindItemByViewId(std::int32_t viewId) const;
    QTreeWidgetItem* FindItemByTag(std::u16string_view tag) const;
    static std::int32_t GetViewId(const QTreeWidgetItem* item);
    QTreeWidgetItem* GetSelectedItem() const;
    QTreeWidgetItem* GetFirstItem() const;
    /// Shows its view, as when the user selects it. Nothing happens when it is selected already.
    void Select(QTreeWidgetItem* item);
    /// Returns false when there is no entry for the view.
    bool SelectByViewId(std::int32_t viewId);

    void SetIconMode(IconMode mode);
    /// A view has a new state: counts where the area summarizes them.
    void UpdateItemState(std::int32_t viewId);
    /// Takes over the states that the core reports, where these count. Throws when the text is no XML.
    void ApplyViewStates(std::u16string_view states);
    /// The worst among the top entries.
    DataState GetMaxState() const;
    /// "Collapse" and "Expand" on a right click.
    void EnablePopupMenu();

private:
    class Selection;

    template <typename Predicate>
    QTreeWidgetItem* Find(const Predicate& predicate) const;
    bool MayLeave(std::int32_t newViewId) const;
    void SetState(QTreeWidgetItem& item, DataState state) const;
    DataState Summarize(QTreeWidgetItem& item) const;

    CUIController& m_controller;
    QTreeWidget* m_tree;
    IconMode m_iconMode = IconMode::None;
    /// When it was disabled.
    bool m_hadFocus = false;
};
