#include "platform/window/EventLoop.h"
#include "platform/window/FieldInput.h"
#include "tests/ui/common/ShellFixture.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QStackedWidget>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>
#include <gmock/gmock.h>

using namespace testing;

namespace {

/// A page with a field that sends its text when it loses the focus.
class Page : public CApplicationViewBase
{
public:
    Page(std::int32_t viewId, CUIController& controller, std::vector<std::string>& notes)
        : CApplicationViewBase(viewId, &controller), field(new QLineEdit(widget())), m_notes(notes)
    {
        OnInputEnd(*field, [this, &controller] {
            if (m_isBlocked)
                return;
            CValueEvent event({GetViewId(), 1, u"1"}, u"", true);
            controller.HandleEvent(event);
            m_notes.push_back("field of " + std::to_string(GetViewId()) + " is there");
        });
    }
    ~Page() override { m_notes.push_back("gone " + std::to_string(GetViewId())); }

    bool OnNotification(UpdateCode, const std::u16string&) override
    {
        m_notes.push_back("notified " + std::to_string(GetViewId()));
        return true;
    }
    void BlockEvents() override { m_isBlocked = true; }

    QLineEdit* const field;

private:
    std::vector<std::string>& m_notes;
    bool m_isBlocked = false;
};

class ControllerTests : public ShellFixture
{
protected:
    Page& AddPage(std::int32_t viewId)
    {
        auto page = std::make_unique<Page>(viewId, m_controller, m_editModel.notes);
        Page& added = *page;
        m_controller.AddView(std::move(page));
        return added;
    }
};

} // namespace

TEST_F(ControllerTests, AsksForViewsThatDoNotExist)
{
    m_editModel.onViewRequest = [this](std::int32_t viewId) {
        if (viewId == 5)
            AddPage(viewId);
    };
    m_controller.ActivateView(5);
    m_controller.ActivateView(6);
    EXPECT_THAT(m_editModel.notes, ElementsAre("requested 5", "shown 5", "requested 6"));
    EXPECT_EQ(m_controller.GetActiveViewId(), 5);
    EXPECT_TRUE(m_controller.GetActiveView()->isVisible());
}

TEST_F(ControllerTests, NotifiesTheShownViewOrAll)
{
    AddPage(1);
    AddPage(2);
    m_controller.UpdateUI(UpdateCode::BusyText, {});
    EXPECT_THAT(m_editModel.TakeNotes(), ElementsAre("code 1000007"));
    m_controller.ActivateView(2);
    m_controller.UpdateUI(UpdateCode::BusyText, {});
    EXPECT_THAT(m_editModel.TakeNotes(), ElementsAre("shown 2", "code 1000007", "notified 2"));
    m_controller.SetNotifyAllViews(true);
    m_controller.UpdateUI(UpdateCode::BusyText, {});
    EXPECT_THAT(m_editModel.TakeNotes(), ElementsAre("code 1000007", "notified 1", "notified 2"));
}

TEST_F(ControllerTests, RebuildsThePageOnlyAfterItsFieldHasAskedTheUser)
{
    Page& page = AddPage(1);
    m_controller.ActivateView(1);
    m_editModel.onUpdateUI = [this](UpdateCode) {
        m_controller.RemoveAllViews();
        AddPage(1);
    };
    m_editModel.onTextDataSet = [this] {
        m_controller.GetDispatcher().Post([this] { m_controller.UpdateUI(UpdateCode::ViewsOutdated, {}); });
        QTimer::singleShot(20, [] { QApplication::activeModalWidget()->close(); });
        EventLoop::RunModal(std::make_unique<QDialog>(m_window.get()));
        m_editModel.notes.emplace_back("answered");
    };
    m_editModel.TakeNotes();
    QTest::keyClick(page.field, Qt::Key_Return);
    ProcessEvents();
    EXPECT_THAT(m_editModel.notes,
                ElementsAre("text", "answered", "field of 1 is there", "code 130", "notified 1", "gone 1"));
}

TEST_F(ControllerTests, RemovedPageSendsNothingOfWhatWasTyped)
{
    Page& page = AddPage(1);
    m_controller.ActivateView(1);
    page.field->setFocus();
    QTest::keyClicks(page.field, "half");
    m_editModel.TakeNotes();
    m_controller.RemoveAllViews();
    ProcessEvents();
    EXPECT_THAT(m_editModel.notes, ElementsAre("gone 1"));
    EXPECT_EQ(m_controller.GetActiveView(), nullptr);
}

TEST_F(ControllerTests, TabKeyGoesRoundThroughTheAreas)
{
    m_controller.GetActionArea().AddActionButton(100, u"OK");
    m_controller.GetNavigationArea().InsertItem(1, u"Page", u"", nullptr);
    Page& page = AddPage(1);
    auto* const lowField = new QLineEdit(page.widget());
    lowField->move(0, 900);
    page.SetScrollSize({200, 950});
    m_controller.GetNavigationArea().Select(m_controller.GetNavigationArea().GetFirstItem());
    lowField->show();

    QWidget* const tree = m_window->findChild<QTreeWidget*>();
    QWidget* const button = m_controller.GetActionArea().findChildren<QPushButton*>().back();
    QWidget* const order[] = {tree, page.field, lowField, button, tree};
    m_window->setFocus(); // as a frame does
    EXPECT_EQ(QApplication::focusWidget(), tree);
    for (std::size_t i = 1; i < std::size(order); ++i) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        EXPECT_EQ(QApplication::focusWidget(), order[i]) << i;
        EXPECT_TRUE(order[i] != lowField || page.GetScrollOffset().y() > 0);
    }
    for (std::size_t i = std::size(order) - 1; i-- > 0;) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Backtab);
        EXPECT_EQ(QApplication::focusWidget(), order[i]) << i;
    }
    m_editModel.TakeNotes();
    QTest::keyClick(button, Qt::Key_F1);
    EXPECT_THAT(m_editModel.notes, ElementsAre("help 1 0"));

    button->setFocus();
    m_window->hide();
    m_window->FocusFirst(); // A new window isn't shown yet.
    m_window->show();
    EXPECT_EQ(m_window->focusWidget(), tree);
}

TEST_F(ControllerTests, PlacesTheSplitterByPixelsUnlessThereIsAShare)
{
    const QWidget& navigation = m_controller.GetNavigationArea();
    m_controller.SetSplitterPosition(150);
    EXPECT_EQ(navigation.width(), 150);
    m_window->resize(1200, 500);
    ProcessEvents();
    EXPECT_EQ(navigation.width(), 150);

    m_controller.SetSplitterProportion(0.25);
    m_controller.SetSplitterPosition(180);
    EXPECT_NEAR(navigation.width(), 300, 5);
    m_controller.SetSplitterProportion(0);
    EXPECT_EQ(navigation.width(), 180);
    m_controller.SetSplitterPosition(-1);
    EXPECT_NEAR(navigation.width(), 600, 5);
}

TEST_F(ControllerTests, SurvivesTheEndOfItsWindow)
{
    AddPage(1);
    m_controller.ActivateView(1);
    m_window.reset();
    m_editModel.TakeNotes();
    m_controller.UpdateUI(UpdateCode::StatusChanged, u"<DTMInfo state='Online'/>");
    m_controller.ActivateView(1);
    EXPECT_THAT(m_editModel.notes, IsEmpty());
    EXPECT_THROW(m_controller.GetActionArea(), ComError);
}
