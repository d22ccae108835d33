#include "platform/files/Paths.h"
#include "platform/window/QtText.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/FakeHostSystem.h"
#include "tests/support/WaitFor.h"
#include "tests/ui/common/ShellFixture.h"
#include "ui/common/controls/IconCache.h"
#include "ui/common/shell/ActionArea.h"
#include "ui/common/shell/IdentificationArea.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QLabel>
#include <QMenu>
#include <QProgressBar>
#include <QPushButton>
#include <QTest>
#include <QToolButton>
#include <QTreeWidget>
#include <gmock/gmock.h>

using namespace testing;

namespace {

class ActionAreaTests : public ShellFixture
{
protected:
    /// Returns the texts of the visible buttons from left to right.
    std::vector<std::string> GetButtons() const
    {
        std::map<int, std::string> buttons;
        for (const auto* button : m_area.findChildren<QPushButton*>()) {
            if (button->isVisible())
                buttons[button->x()] = button->text().toStdString();
        }
        std::vector<std::string> texts;
        for (const auto& [x, text] : buttons)
            texts.push_back(text);
        return texts;
    }

    CActionArea& m_area = m_controller.GetActionArea();
};

class StatusAreaTests : public ShellFixture
{
protected:
    /// Returns the texts and tooltips of all panes that have one.
    std::string GetTexts() const
    {
        std::string texts;
        for (const auto* pane : m_area.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly)) {
            QString text = pane->toolTip().remove(QRegularExpression("<[^>]*>"));
            for (const auto* label : pane->findChildren<QLabel*>())
                text += label->text();
            if (!text.isEmpty())
                texts += (texts.empty() ? "" : "|") + text.toStdString();
        }
        return texts;
    }

    CStatusArea& m_area = m_controller.GetStatusArea();
};

class NavigationAreaTests : public ShellFixture
{
protected:
    void AddView(std::int32_t viewId)
    {
        m_controller.AddView(std::make_unique<CApplicationViewBase>(viewId, &m_controller));
    }

    CNavigationArea& m_area = m_controller.GetNavigationArea();
    QTreeWidget& m_tree = *m_area.findChild<QTreeWidget*>();
};

} // namespace

TEST_F(ActionAreaTests, KeepsOrderAndHidesWhatFindsNoRoom)
{
    using enum CActionArea::Side;
    m_area.AddActionButton(1, u"OK");
    m_area.AddActionButton(2, u"Cancel");
    EXPECT_FALSE(m_area.AddActionButton(2, u"Again"));
    m_area.AddActionButton(3, u"Save & close", Left);
    EXPECT_THAT(GetButtons(), ElementsAre("Save && close", "OK", "Cancel"));

    m_window->resize(300, 500);
    ProcessEvents();
    EXPECT_THAT(GetButtons(), ElementsAre("OK", "Cancel"));
    m_window->resize(800, 500);
    m_area.RemoveAction(1);
    ProcessEvents();
    EXPECT_THAT(GetButtons(), ElementsAre("Save && close", "Cancel"));
}

TEST_F(ActionAreaTests, TellsOfEachClickOnce)
{
    m_area.AddActionButton(1, u"OK");
    auto* const button = m_area.findChildren<QPushButton*>().back();
    button->click();
    button->setFocus();
    QTest::keyPress(button, Qt::Key_Return);
    EXPECT_THAT(m_editModel.notes, ElementsAre("action 1 2"));
    QTest::keyRelease(button, Qt::Key_Return);
    EXPECT_THAT(m_editModel.notes, ElementsAre("action 1 2", "action 1 2"));

    m_area.EnableAction(1, false);
    button->click();
    EXPECT_EQ(m_editModel.notes.size(), 2u);

    m_area.AddActionButton(2, u"Cancel");
    auto* const other = m_area.findChildren<QPushButton*>().back();
    for (const bool enable : {false, true}) {
        m_area.EnableAllActions(enable);
        button->click();
        other->click();
    }
    EXPECT_EQ(m_editModel.notes.size(), 4u);
}

TEST_F(ActionAreaTests, BackgroundShowsThroughTheLogo)
{
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "logo.png";
    QImage picture(20, 10, QImage::Format_RGB32);
    picture.fill(Qt::blue);
    picture.setPixelColor(10, 5, Qt::red);
    ASSERT_TRUE(picture.save(QString::fromStdString(file)));
    ASSERT_TRUE(m_area.SetLogoBitmap(PathText(file)));
    EXPECT_FALSE(m_area.SetLogoBitmap(u"missing.png"));
    const QImage logo = m_area.findChild<QLabel*>()->pixmap().toImage();
    EXPECT_EQ(logo.pixelColor(0, 0).alpha(), 0);
    EXPECT_EQ(logo.pixelColor(10, 5), QColor(Qt::red));
}

TEST_F(ShellFixture, ToolbarButtonsTellTheirStateAndWhyTheyAreDisabled)
{
    using enum CToolbarArea::ButtonType;
    CToolbarArea& area = m_controller.GetToolbarArea();
    area.AddIconButton(10, {}, Checked, u"<b>Pages</b>");
    area.AddIconButton(11, {}, Push, std::u16string(300, u'x'));
    const auto buttons = area.findChildren<QToolButton*>();
    buttons[0]->click();
    buttons[0]->click();
    buttons[1]->click();
    EXPECT_THAT(m_editModel.notes, ElementsAre("action 10 1", "action 10 0", "action 11 2"));

    EXPECT_THAT(buttons[0]->toolTip().toStdString(), HasSubstr("&lt;b&gt;Pages"));
    EXPECT_THAT(buttons[1]->toolTip().toStdString(), HasSubstr(">" + std::string(255, 'x') + "..."));
    area.EnableButton(10, false);
    EXPECT_THAT(buttons[0]->toolTip().toStdString(), HasSubstr("This button is currently disabled!"));
}

TEST_F(StatusAreaTests, ShowsWhatNotesSay)
{
    const std::pair<const char16_t*, const char*> cases[] = {
        {u"<DTMInfo state='Online'/>", "Connected"},
        {u"<DTMInfo state='Running'/>", "Disconnected"},
        {u"<DTMInfo userLevel='administrator'/>", "Disconnected|Administrator"},
        {u"<DTMInfo userLevel='Administrator'/>", "Disconnected"},
        {u"<DTMInfo dataSetState='validModified'/>", "Disconnected|Instance data set not equal device data set"},
        {u"<DTMInfo state='' userLevel='' dataSetState=''/>",
         "Disconnected|Instance data set not equal device data set"},
        {u"<DTMInfo dataSetState='default' state='Aborted'/>", "Disturbed"},
        {u"<DTMInfo state='Online'", "Disturbed"},
    };
    for (const auto& [note, texts] : cases) {
        m_controller.UpdateUI(UpdateCode::StatusChanged, note);
        EXPECT_EQ(GetTexts(), texts) << FromQt(ToQt(note)).size();
    }
}

TEST_F(StatusAreaTests, BlinksWhileTheDeviceIsTalking)
{
    const QLabel& icon = *m_area.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly)[2]->findChild<QLabel*>();
    const auto picture = [&] { return icon.pixmap().toImage(); };
    m_area.SetCommunicating(true);
    const QImage first = picture();
    m_area.SetCommunicating(true);
    const QImage second = picture();
    EXPECT_NE(first, second);
    m_area.SetCommunicating(false);
    EXPECT_EQ(picture(), second);
    EXPECT_EQ(GetTexts(), "Disconnected");
    EXPECT_TRUE(WaitFor([&] { return picture().isNull(); }));
}

TEST_F(StatusAreaTests, MovesItsProgressWithinTheRange)
{
    m_area.SetProgressRange(10, 20);
    EXPECT_EQ(m_area.DeltaProgressPos(4), 10);
    EXPECT_EQ(m_area.DeltaProgressPos(50), 14);
    EXPECT_EQ(m_area.DeltaProgressPos(-1), 20);
    EXPECT_EQ(m_area.findChild<QProgressBar*>()->value(), 19);
}

TEST_F(ShellFixture, ExtraControlIsNotified)
{
    struct Extra : CustomDialog
    {
        explicit Extra(std::u16string& text) : notified(text) {}
        void UpdateUI(UpdateCode, const std::u16string& text) override { notified = text; }
        std::u16string& notified;
    };
    std::u16string notified;
    m_controller.GetIdentificationArea().SetExtraControl(new Extra(notified));
    m_controller.UpdateUI(UpdateCode::ViewsOutdated, u"news");
    EXPECT_EQ(notified, u"news");
}

TEST_F(ShellFixture, ShrinksTheLoadedPicturesThatItGets)
{
    CIdentificationArea& area = m_controller.GetIdentificationArea();
    area.SetDevicePicture(QPixmap(100, 128));
    area.SetLogo(QPixmap(50, 20));
    area.SetLogo({});
    const auto pictures = area.findChildren<QLabel*>();
    EXPECT_EQ(pictures[0]->size(), QSize(50, 64));
    EXPECT_EQ(pictures[1]->size(), QSize(50, 20));
}

TEST_F(ShellFixture, LogoOpensItsLinkWhenPrivateDialogsAreAllowed)
{
    FakeHostSystem machine;
    CIdentificationArea& area = m_controller.GetIdentificationArea();
    area.SetLogoLink(u"https://example.com/?a=1&b='2'");
    QWidget* const logo = area.findChildren<QLabel*>()[1];
    logo->resize(20, 20);
    QTest::mouseClick(logo, Qt::LeftButton);
    EXPECT_THAT(machine.openedFiles, IsEmpty());
    m_controller.ApplyDtmInfo(u"<DTMInfo isPrivateDialogEnabled='1'/>");
    QTest::mouseClick(logo, Qt::LeftButton);
    EXPECT_THAT(machine.openedFiles, ElementsAre("https://example.com/?a=1&b='2'"));
}

TEST_F(NavigationAreaTests, SelectionShowsViewsUnlessTheModelRefuses)
{
    AddView(1);
    AddView(2);
    m_area.InsertItem(1, u"First", u"", nullptr);
    QTreeWidgetItem* const second = m_area.InsertItem(2, u"Second", u"", nullptr);
    m_area.InsertItem(3, u"Third", u"", second);
    m_area.ExpandAll();

    m_area.SelectByViewId(1);
    m_area.SelectByViewId(1);
    EXPECT_THAT(m_editModel.TakeNotes(), ElementsAre("shown 1"));
    QTest::keyClick(&m_tree, Qt::Key_Down);
    EXPECT_THAT(m_editModel.TakeNotes(), ElementsAre("shown 2"));

    // An unknown view leaves the old one in place.
    m_area.SelectByViewId(3);
    EXPECT_THAT(m_editModel.TakeNotes(), ElementsAre("requested 3"));
    EXPECT_EQ(m_controller.GetActiveViewId(), 2);

    m_controller.EnableViewChangingEvent(true);
    m_editModel.mayLeaveView = false;
    const QRect first = m_tree.visualItemRect(m_area.GetFirstItem());
    QTest::mouseClick(m_tree.viewport(), Qt::LeftButton, {}, first.center());
    QTest::keyClick(&m_tree, Qt::Key_Home);
    EXPECT_FALSE(m_area.GetFirstItem()->isSelected());
    EXPECT_EQ(CNavigationArea::GetViewId(m_area.GetSelectedItem()), 3);
    EXPECT_EQ(m_controller.GetActiveViewId(), 2);
}

TEST_F(NavigationAreaTests, TreeMayBeRebuiltWhileTheUserIsAsked)
{
    m_area.InsertItem(1, u"First", u"", nullptr);
    m_editModel.onViewRequest = [this](std::int32_t) {
        m_area.DeleteAll();
        m_area.InsertItem(7, u"Other", u"", nullptr);
    };
    m_area.Select(m_area.GetFirstItem());
    EXPECT_EQ(CNavigationArea::GetViewId(m_area.GetFirstItem()), 7);
}

TEST_F(NavigationAreaTests, FocusStaysWithTheTreeWhileItIsDisabled)
{
    m_controller.GetActionArea().AddActionButton(200, u"Cancel");
    AddView(1);
    m_area.Select(m_area.InsertItem(1, u"Page", u"", nullptr));
    m_tree.setFocus();
    m_area.EnableTree(false);
    EXPECT_EQ(QApplication::focusWidget(), m_area.parentWidget());
    m_area.EnableTree(true);
    EXPECT_EQ(QApplication::focusWidget(), &m_tree);

    m_area.EnableTree(false);
    QWidget* const button = m_controller.GetActionArea().findChildren<QPushButton*>().back();
    button->setFocus(Qt::TabFocusReason);
    m_area.EnableTree(true);
    EXPECT_EQ(QApplication::focusWidget(), button);
}

TEST_F(NavigationAreaTests, TakesStatesFromTheCore)
{
    QTreeWidgetItem* const top = m_area.InsertItem(1, u"Top", u"", nullptr);
    m_area.InsertItem(2, u"Below", u"", top);
    m_area.ApplyViewStates(u"<N><ApplicationView viewID='1' state='3'/></N>");
    EXPECT_EQ(m_area.GetMaxState(), DataState::Normal);
    m_area.SetIconMode(CNavigationArea::IconMode::Reported);
    m_area.ApplyViewStates(u"<N><ApplicationView viewID='2' state='5'/><ApplicationView viewID='1' state='7'/></N>");
    EXPECT_EQ(m_area.GetMaxState(), DataState::ModifiedAndWrong);
    EXPECT_THROW(m_area.ApplyViewStates(u"<N"), ComError);
}

TEST_F(NavigationAreaTests, InsertsAndDeletesSingleEntries)
{
    AddView(1);
    AddView(2);
    AddView(3);
    QTreeWidgetItem* const first = m_area.InsertItem(1, u"First", u"", nullptr);
    QTreeWidgetItem* const last = m_area.InsertItem(3, u"Last", u"", nullptr);
    QTreeWidgetItem* const between = m_area.InsertItem(2, u"Between", u"", nullptr, first);
    EXPECT_EQ(m_tree.indexOfTopLevelItem(between), 1);

    QTreeWidgetItem* const child = m_area.InsertItem(4, u"Child", u"", last);
    EXPECT_FALSE(m_area.DeleteItem(last));
    EXPECT_TRUE(m_area.DeleteItem(child));
    EXPECT_FALSE(m_area.FindItemByViewId(4));

    m_area.Select(between);
    EXPECT_TRUE(m_area.DeleteItem(between));
    EXPECT_EQ(m_controller.GetActiveViewId(), CNavigationArea::GetViewId(m_area.GetSelectedItem()));
}

TEST_F(NavigationAreaTests, ShowsTheIconsThatItIsGiven)
{
    const QTreeWidgetItem* const item = m_area.InsertItem(1, u"Page", u"", nullptr);
    const auto shows = [&](std::int32_t iconId) {
        return item->icon(0).pixmap(16).toImage() == GetCachedIcon(iconId).pixmap(16).toImage();
    };
    m_area.SetIconMode(CNavigationArea::IconMode::Reported);
    m_area.ApplyViewStates(u"<N><ApplicationView viewID='1' state='7'/></N>");
    m_area.AddStateIcon(DataState::Normal, 16);
    EXPECT_TRUE(shows(16)) << "This state has no icon yet.";
    m_area.AddStateIcon(DataState::ModifiedAndWrong, 30);
    EXPECT_TRUE(shows(30));
    m_area.ResetIcons();
    EXPECT_TRUE(shows(34));
}

TEST_F(NavigationAreaTests, OffersTheMenuOfItsLastHandler)
{
    const auto openMenu = [this] {
        m_tree.customContextMenuRequested({5, 5});
        QStringList texts;
        if (const std::unique_ptr<QMenu> menu{m_area.findChild<QMenu*>()}) {
            for (const QAction* const action : menu->actions())
                texts << action->text();
        }
        return texts.join(", ").toStdString();
    };
    EXPECT_EQ(openMenu(), "");
    m_area.EnablePopupMenu();
    EXPECT_EQ(openMenu(), "Collapse, Expand");
    m_area.SetPopupHandler([](QMenu& menu) { menu.addAction("Other"); });
    EXPECT_EQ(openMenu(), "Other");
}
