#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "platform/window/EventLoop.h"
#include "tests/support/ManualClock.h"
#include "tests/support/WaitFor.h"

#include <QLineEdit>
#include <QMessageBox>
#include <QPushButton>
#include <QtTest>
#include <atomic>
#include <functional>
#include <gtest/gtest.h>
#include <thread>

using namespace std::chrono_literals;
using Threading::Apartment;
using Threading::CEvent;

namespace {

/// Another thread that calls this one, like the core's notifier.
class Caller
{
public:
    /// The function runs on the thread that creates this object.
    explicit Caller(
        std::function<void()> function, std::function<void()> afterwards = [] {})
        : m_thread(
              [this, owner = Apartment::Current(), function = std::move(function), afterwards = std::move(afterwards)] {
                  owner->Call(function);
                  m_hasReturned = true;
                  afterwards();
              })
    {
    }
    ~Caller()
    {
        WaitFor([this] { return HasReturned(); });
    }

    bool HasReturned() const { return m_hasReturned; }

private:
    std::atomic<bool> m_hasReturned = false;
    std::jthread m_thread;
};

std::unique_ptr<QMessageBox> MakeBox(QWidget* parent = nullptr)
{
    return std::make_unique<QMessageBox>(QMessageBox::Question, "Title", "Text", QMessageBox::Yes | QMessageBox::No,
                                         parent);
}

/// Shows a box in which the user presses a button as soon as `isReady` returns true.
int ShowBox(const std::function<bool()>& isReady = [] { return true; })
{
    auto box = MakeBox();
    QMessageBox& shown = *box;
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, &shown, [&] {
        if (isReady())
            QTest::mouseClick(shown.button(QMessageBox::Yes), Qt::LeftButton);
    });
    user.start(1);
    return EventLoop::RunModal(std::move(box));
}

} // namespace

TEST(EventLoopTests, ServesCallsWhileQtIdles)
{
    int calls = 0;
    const Caller caller([&] { ++calls; });
    EXPECT_TRUE(WaitFor([&] { return caller.HasReturned(); }));
    EXPECT_EQ(calls, 1);
}

TEST(EventLoopTests, ServesCallsWhileItsThreadWaits)
{
    int calls = 0;
    CEvent isDone(CEvent::Mode::AutoReset);
    const Caller caller([&] { ++calls; }, [&] { isDone.Set(); });
    EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
    EXPECT_EQ(calls, 1);
}

TEST(EventLoopTests, KeepsTheWindowsAliveWhileItsThreadWaits)
{
    CEvent isDone(CEvent::Mode::AutoReset);
    QTimer::singleShot(1ms, [&] { isDone.Set(); });
    EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
}

TEST(EventLoopTests, EndsAWaitWhenItsTimeIsUp)
{
    CEvent never(CEvent::Mode::AutoReset);
    EXPECT_FALSE(WaitForHandlePumping(never, 5ms));
}

// The call arrives at the end of the wait. Its wake-up event is handled before the wait ends.
TEST(EventLoopTests, ServesLaterWhatAWaitHasLeft)
{
    bool isServed = false;
    CEvent isDone(CEvent::Mode::AutoReset);
    QTimer::singleShot(0, [&] {
        isDone.Set();
        Apartment::Current()->Post([&] { isServed = true; });
        QCoreApplication::processEvents();
    });
    EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
    EXPECT_TRUE(WaitFor([&] { return isServed; }));
}

TEST(EventLoopTests, ServesCallsWhileABoxIsOpen)
{
    std::unique_ptr<Caller> caller;
    const int answer = ShowBox([&] {
        if (!caller)
            caller = std::make_unique<Caller>([] {});
        return caller->HasReturned();
    });
    EXPECT_EQ(answer, QMessageBox::Yes);
}

// Both have arrived when Qt's loop gets its turn, so there is one wake-up event for them.
TEST(EventLoopTests, ABoxHoldsUpNoCallThatCameTogetherWithItsOwn)
{
    bool isServed = false;
    int answer = 0;
    const QDeadlineTimer end(3s);
    Apartment::Current()->Post([&] {
        answer = ShowBox([&] { return isServed || end.hasExpired(); });
        EXPECT_TRUE(isServed) << "It has waited for the user.";
    });
    Apartment::Current()->Post([&] { isServed = true; });
    EXPECT_TRUE(WaitFor([&] { return answer != 0; }));
}

TEST(EventLoopTests, ABoxThatACallOpensWithinAWaitGetsItsInput)
{
    int answer = 0;
    CEvent isDone(CEvent::Mode::AutoReset);
    const Caller caller([&] { answer = ShowBox(); }, [&] { isDone.Set(); });
    EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
    EXPECT_EQ(answer, QMessageBox::Yes);
}

TEST(EventLoopTests, ABoxThatATimerOpensWithinAWaitGetsInputAndCalls)
{
    int answer = 0;
    std::unique_ptr<Caller> caller;
    CEvent isDone(CEvent::Mode::AutoReset);
    QTimer::singleShot(0, [&] {
        answer = ShowBox([&] {
            if (!caller)
                caller = std::make_unique<Caller>([] {}, [&] { isDone.Set(); });
            return caller->HasReturned();
        });
    });
    EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
    EXPECT_EQ(answer, QMessageBox::Yes);
}

// The call arrives before the box runs its loop, so the wait has already received the wake-up event.
TEST(EventLoopTests, ServesACallThatArrivesJustAsABoxOpensWithinAWait)
{
    bool isServed = false;
    CEvent isDone(CEvent::Mode::AutoReset);
    QTimer::singleShot(0, [&] {
        Apartment::Current()->Post([&] { isServed = true; });
        EXPECT_EQ(ShowBox([&] { return isServed; }), QMessageBox::Yes);
        isDone.Set();
    });
    EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
}

TEST(EventLoopTests, AWaitWithinAWaitHandsOnWhatEndsTheOuterOne)
{
    CEvent outer(CEvent::Mode::AutoReset);
    CEvent inner(CEvent::Mode::AutoReset);
    std::jthread worker;
    QTimer::singleShot(0, [&] {
        worker = std::jthread([&] {
            outer.Set();
            inner.Set();
        });
        EXPECT_TRUE(WaitForHandlePumping(inner, LongestWait));
    });
    EXPECT_TRUE(WaitForHandlePumping(outer, LongestWait));
}

TEST(EventLoopTests, DropsInputOfAWaitButNotTheReleaseOfAnEarlierPress)
{
    struct Presses : QWidget
    {
        void mousePressEvent(QMouseEvent*) override { log += "press "; }
        void mouseReleaseEvent(QMouseEvent*) override { log += "release "; }
        void keyPressEvent(QKeyEvent* event) override { log += event->text().toStdString() + " "; }
        void keyReleaseEvent(QKeyEvent* event) override { log += "/" + event->text().toStdString() + " "; }
        std::string log;
    } widget;
    const auto runWithinWait = [](const std::function<void()>& input) {
        CEvent isDone(CEvent::Mode::AutoReset);
        QTimer::singleShot(0, [&] {
            input();
            isDone.Set();
        });
        EXPECT_TRUE(WaitForHandlePumping(isDone, LongestWait));
        QCoreApplication::processEvents();
    };

    QTest::mousePress(&widget, Qt::LeftButton);
    QTest::keyPress(&widget, 'a');
    runWithinWait([&] {
        QTest::keyClick(&widget, 'b');
        QTest::keyPress(&widget, 'c');
        QTest::mouseClick(&widget, Qt::RightButton);
        QTest::mouseRelease(&widget, Qt::LeftButton);
        QTest::keyRelease(&widget, 'a');
        EXPECT_EQ(widget.log, "press a ");
    });
    QTest::keyRelease(&widget, 'c');
    QTest::keyClick(&widget, 'c');
    EXPECT_EQ(widget.log, "press a release /a c /c ");
}

TEST(EventLoopTests, ABoxMayDieWithItsParent)
{
    auto parent = std::make_unique<QWidget>();
    QTimer::singleShot(0, [&] { parent.reset(); });
    EXPECT_EQ(EventLoop::RunModal(MakeBox(parent.get())), QDialog::Rejected);
}

TEST(EventLoopTests, JoinsOnlyTheThreadOfTheApplication)
{
    std::jthread([] { EXPECT_THROW(EventLoop::Join(), ComError); });
}

// A question, a window or a list was there, and has closed after the first click.
TEST(EventLoopTests, WhoClicksSeveralTimesPressesNoButtonThatHeHasNotSeen)
{
    struct Cover : QWidget
    {
        using QWidget::QWidget;
        void mousePressEvent(QMouseEvent*) override { hide(); }
    };
    ManualClock clock;
    QWidget window;
    window.resize(200, 100);
    QPushButton button("OK", &window);
    button.setFocusPolicy(Qt::ClickFocus); // only a click gives it the focus
    int presses = 0;
    QObject::connect(&button, &QPushButton::clicked, &button, [&] { ++presses; });
    Cover cover(&window);
    cover.resize(window.size());
    window.show();
    const QPoint place = button.geometry().center();

    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, place);
    clock.Advance(500ms);
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, place + QPoint(6, -5));
    EXPECT_EQ(presses, 0);
    EXPECT_FALSE(button.hasFocus());
    clock.Advance(500ms);
    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, place);
    EXPECT_EQ(presses, 2) << "He means it.";
}

// The user may still be writing or clicking when it comes up, or hold the key that has answered the one before.
TEST(EventLoopTests, ABoxIsAnsweredOnlyByInputThatIsMeantForIt)
{
    ManualClock clock;
    auto box = MakeBox();
    QMessageBox& shown = *box;
    const auto click = [&](QMessageBox::StandardButton answer) {
        const QPoint place = shown.button(answer)->geometry().center();
        QTest::mouseClick(shown.windowHandle(), Qt::LeftButton, {},
                          shown.button(answer)->parentWidget()->mapTo(&shown, place));
    };
    QTimer::singleShot(0, [&] {
        QWidget* const no = shown.button(QMessageBox::No);
        click(QMessageBox::No);
        QTest::keyClick(no, Qt::Key_Space);
        EXPECT_TRUE(shown.isVisible()) << "at once";
        clock.Advance(1s);
        QTest::keyClicks(no, "valve ");
        EXPECT_TRUE(shown.isVisible()) << "within a text";
        clock.Advance(1s);
        QKeyEvent heldKey(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
        QCoreApplication::sendEvent(no, &heldKey);
        EXPECT_TRUE(shown.isVisible()) << "held";
        clock.Advance(1s);
        click(QMessageBox::Yes);
    });
    EXPECT_EQ(EventLoop::RunModal(std::move(box)), QMessageBox::Yes);
}

// Both have come up together, so the user has seen only the upper one.
TEST(EventLoopTests, ABoxBelowAnotherIsNotAnsweredTogetherWithIt)
{
    ManualClock clock;
    auto box = MakeBox();
    QMessageBox& lower = *box;
    QTimer::singleShot(0, [&] {
        auto upper = MakeBox();
        QTimer::singleShot(0, [&, yes = upper->button(QMessageBox::Yes)] {
            clock.Advance(1s);
            QTest::keyClick(yes, Qt::Key_Return);
        });
        EventLoop::RunModal(std::move(upper));
        QTest::keyClick(lower.button(QMessageBox::Yes), Qt::Key_Return);
        EXPECT_TRUE(lower.isVisible());
        lower.done(QMessageBox::No);
    });
    EventLoop::RunModal(std::move(box));
}

// The tool asks for the name of a plant before it deletes it.
TEST(EventLoopTests, BoxesOfTheToolTakeAllKeys)
{
    QMessageBox box;
    QLineEdit name(&box);
    QTimer::singleShot(0, [&] {
        QTest::keyClicks(&name, "North");
        box.done(0);
    });
    box.exec();
    EXPECT_EQ(name.text(), "North");
}
