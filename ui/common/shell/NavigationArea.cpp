#include "ui/common/shell/NavigationArea.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/com/ComError.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/IconCache.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIEvents.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QContextMenuEvent>
#include <QItemSelectionModel>
#include <QMenu>
#include <QTreeWidget>
#include <QVBoxLayout>
#include <algorithm>
#include <utility>

namespace {

constexpr int viewIdRole = Qt::UserRole, tagRole = Qt::UserRole + 1, stateRole = Qt::UserRole + 2;
constexpr int rowHeight = 20;
constexpr std::uint32_t collapseText = 31, expandText = 32;

DataState StateOf(const QTreeWidgetItem& item)
{
    return DataState(item.data(0, stateRole).toInt());
}

} // namespace

/// Asks before the current entry changes, whether by mouse, key or code. The current entry is always the selected
/// one.
class CNavigationArea::Selection : public QItemSelectionModel
{
public:
    Selection(CNavigationArea& area, QTreeWidget& tree) : QItemSelectionModel(tree.model(), &tree), m_area(area) {}

    void setCurrentIndex(const QModelIndex& index, QItemSelectionModel::SelectionFlags) override
    {
        if (index == currentIndex())
            return;
        const QPersistentModelIndex entry = index;
        const std::int32_t viewId = index.isValid() ? index.data(viewIdRole).toInt() : -1;
        // The tree may have been rebuilt while the user was answering.
        if (!m_area.MayLeave(viewId) || (index.isValid() && !entry.isValid()))
            return;
        QItemSelectionModel::setCurrentIndex(entry, NoUpdate);
        SelectCurrent();
        if (viewId != -1)
            m_area.m_controller.ActivateView(viewId);
    }

    void select(const QModelIndex&, QItemSelectionModel::SelectionFlags) override { SelectCurrent(); }
    void select(const QItemSelection&, QItemSelectionModel::SelectionFlags) override { SelectCurrent(); }

private:
    void SelectCurrent()
    {
        QItemSelectionModel::select(QItemSelection(currentIndex(), currentIndex()), ClearAndSelect | Rows);
    }

    CNavigationArea& m_area;
};

CNavigationArea::CNavigationArea(CUIController& controller, QWidget* parent)
    : QWidget(parent), m_controller(controller), m_tree(new QTreeWidget(this))
{
    m_tree->setHeaderHidden(true);
    m_tree->setFrameShape(QFrame::NoFrame);
    m_tree->setUniformRowHeights(true);
    m_tree->setIndentation(16);
    m_tree->setIconSize({16, 16});
    m_tree->setSelectionModel(new Selection(*this, *m_tree));
    m_tree->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(m_tree, &QWidget::customContextMenuRequested, this, [this](QPoint place) { ShowPopupMenu(place); });
    ResetIcons();

    QPalette colours;
    colours.setColor(QPalette::Highlight, Colour::Selected);
    colours.setColor(QPalette::Disabled, QPalette::Highlight, Colour::Page);
    colours.setColor(QPalette::HighlightedText, Colour::Ink);
    m_tree->setPalette(colours);

    auto* const layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_tree);
    setFocusProxy(m_tree);
}

QTreeWidgetItem* CNavigationArea::InsertItem(std::int32_t viewId, std::u16string_view label, std::u16string_view tag,
                                             QTreeWidgetItem* parent, QTreeWidgetItem* after)
{
    auto* const item = new QTreeWidgetItem;
    item->setText(0, ToQt(label));
    item->setSizeHint(0, {0, rowHeight});
    item->setData(0, viewIdRole, viewId);
    item->setData(0, tagRole, ToQt(tag));
    SetState(*item, DataState::Normal);
    QTreeWidgetItem& holder = parent ? *parent : *m_tree->invisibleRootItem();
    const int previous = holder.indexOfChild(after);
    holder.insertChild(previous == -1 ? holder.childCount() : previous + 1, item);
    return item;
}

void CNavigationArea::DeleteAll()
{
    m_tree->clear();
}

bool CNavigationArea::DeleteItem(QTreeWidgetItem* item)
{
    if (item->childCount() > 0)
        return false;
    delete item;
    return true;
}

void CNavigationArea::DeleteChildren(QTreeWidgetItem* item)
{
    qDeleteAll(item->takeChildren());
}

void CNavigationArea::ExpandAll()
{
    m_tree->expandAll();
    if (QTreeWidgetItem* const selected = GetSelectedItem())
        m_tree->scrollToItem(selected);
}

void CNavigationArea::CollapseAll()
{
    m_tree->collapseAll();
}

void CNavigationArea::EnableTree(bool enable)
{
    // Qt passes the focus of a disabled widget on to the next one, which may be a button, or belong to the tool. So the
    // part around the tree holds it.
    QWidget* const holder = parentWidget();
    if (!enable && window()->focusWidget() == m_tree)
        holder->setFocus();
    m_tree->setEnabled(enable);
    // While the tree is being rebuilt, it has no current entry. With the focus, Qt would select the first one, and the
    // user would leave his page.
    if (enable && m_tree->currentItem() && window()->focusWidget() == holder)
        m_tree->setFocus();
}

template <typename Predicate>
QTreeWidgetItem* CNavigationArea::Find(const Predicate& predicate) const
{
    for (QTreeWidgetItemIterator item(m_tree); *item; ++item) {
        if (predicate(**item))
            return *item;
    }
    return nullptr;
}

QTreeWidgetItem* CNavigationArea::FindItemByViewId(std::int32_t viewId) const
{
    return Find([&](const QTreeWidgetItem& item) { return GetViewId(&item) == viewId; });
}

QTreeWidgetItem* CNavigationArea::FindItemByTag(std::u16string_view tag) const
{
    return Find([&](const QTreeWidgetItem& item) { return item.data(0, tagRole).toString() == ToQt(tag); });
}

std::int32_t CNavigationArea::GetViewId(const QTreeWidgetItem* item)
{
    return item ? item->data(0, viewIdRole).toInt() : -1;
}

QTreeWidgetItem* CNavigationArea::GetSelectedItem() const
{
    return m_tree->currentItem();
}

QTreeWidgetItem* CNavigationArea::GetFirstItem() const
{
    return m_tree->topLevelItem(0);
}

void CNavigationArea::Select(QTreeWidgetItem* item)
{
    m_tree->setCurrentItem(item);
}

bool CNavigationArea::SelectByViewId(std::int32_t viewId)
{
    QTreeWidgetItem* const item = FindItemByViewId(viewId);
    if (item)
        Select(item);
    return item != nullptr;
}

bool CNavigationArea::MayLeave(std::int32_t newViewId) const
{
    if (!m_controller.IsViewChangingEventEnabled())
        return true;
    CViewChangingEvent event(GetViewId(GetSelectedItem()), newViewId);
    return !m_controller.HandleEvent(event) || event.isChangeAllowed;
}

// State icons

void CNavigationArea::SetIconMode(IconMode mode)
{
    if (mode == m_iconMode)
        return;
    m_iconMode = mode;
    for (QTreeWidgetItemIterator item(m_tree); *item; ++item)
        SetState(**item, DataState::Normal);
    UpdateItemState(-1);
}

void CNavigationArea::AddStateIcon(DataState state, std::int32_t iconId)
{
    m_icons[state] = GetCachedIcon(iconId);
    RenewIcons();
}

void CNavigationArea::ResetIcons()
{
    using enum DataState;
    m_icons.clear();
    for (const DataState state : {Normal, Refreshing, InstanceDataSet, Modified, SemanticError, NotAvailable})
        m_icons[state] = GetStateIcon(state);
    RenewIcons();
}

void CNavigationArea::RenewIcons() const
{
    for (QTreeWidgetItemIterator item(m_tree); *item; ++item)
        SetState(**item, StateOf(**item));
}

void CNavigationArea::SetState(QTreeWidgetItem& item, DataState state) const
{
    item.setData(0, stateRole, static_cast<int>(state));
    const DataState shown = m_icons.contains(state) ? state : DataState::Normal;
    item.setIcon(0, m_iconMode == IconMode::None ? QIcon() : m_icons.at(shown));
}

void CNavigationArea::UpdateItemState(std::int32_t viewId)
{
    if (m_iconMode != IconMode::Summarized)
        return;
    QTreeWidgetItem* top = FindItemByViewId(viewId);
    while (top && top->parent())
        top = top->parent();
    if (top) {
        Summarize(*top);
        return;
    }
    for (int i = 0; i < m_tree->topLevelItemCount(); ++i)
        Summarize(*m_tree->topLevelItem(i));
}

DataState CNavigationArea::Summarize(QTreeWidgetItem& item) const
{
    const CApplicationViewBase* const view = m_controller.GetView(GetViewId(&item));
    DataState state = view ? view->GetViewState() : DataState::Normal;
    for (int i = 0; i < item.childCount(); ++i)
        state = std::max(state, Summarize(*item.child(i)));
    SetState(item, state);
    return state;
}

void CNavigationArea::ApplyViewStates(std::u16string_view states)
{
    if (m_iconMode != IconMode::Reported)
        return;
    const Xml::Document document = Xml::Parse(states).document;
    if (!document)
        throw ComError(E_POINTER);
    for (const Xml::Node& view : document.SelectNodes(u"//ApplicationView")) {
        const std::int32_t viewId = CConversions::to_long(view.GetAttribute(Ui::Attribute::StateViewId));
        const auto state = DataState(CConversions::to_long(view.GetAttribute(Ui::Attribute::State)));
        for (QTreeWidgetItemIterator item(m_tree); *item; ++item) {
            if (GetViewId(*item) == viewId)
                SetState(**item, state);
        }
    }
}

DataState CNavigationArea::GetMaxState() const
{
    DataState state = DataState::Normal;
    for (int i = 0; i < m_tree->topLevelItemCount(); ++i)
        state = std::max(state, StateOf(*m_tree->topLevelItem(i)));
    return state;
}

void CNavigationArea::EnablePopupMenu()
{
    SetPopupHandler([this](QMenu& menu) {
        const ITextResource& texts = m_controller.GetTextResource();
        menu.addAction(ToQt(texts.GetTextById(collapseText)), this, [this] { CollapseAll(); });
        menu.addAction(ToQt(texts.GetTextById(expandText)), this, [this] { ExpandAll(); });
    });
}

void CNavigationArea::ShowPopupMenu(QPoint place)
{
    if (!m_popupHandler)
        return;
    auto* const menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    m_popupHandler(*menu);
    menu->popup(m_tree->viewport()->mapToGlobal(place));
}
