#include "frame/ServeUntil.h"
#include "interfaces/Proxies.h"
#include "interfaces/UpdateUI.h"
#include "platform/com/ComObject.h"
#include "platform/com/InterfaceTable.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "platform/window/EventLoop.h"
#include "ui/common/shell/Dispatcher.h"

#include <QDialog>
#include <QEventLoop>
#include <QTimer>
#include <gmock/gmock.h>
#include <thread>

using namespace testing;
using Threading::Apartment;
using Threading::CEvent;

namespace {

/// A control that only records when a notification arrives, when it is handled, and when the control is deleted.
class Control : public ComObject<IUpdateUI>
{
public:
    explicit Control(std::vector<std::string>& notes) : m_notes(notes) {}
    ~Control() override
    {
        dispatcher.Close();
        m_notes.emplace_back("gone");
    }

    HRESULT Update(UpdateCode, const Text&) override
    {
        dispatcher.Post([this] {
            m_notes.emplace_back("handled");
            onHandled();
        });
        onArrival();
        return S_OK;
    }

    std::function<void()> onArrival = [] {};
    std::function<void()> onHandled = [] {};
    Dispatcher dispatcher{*this};

private:
    std::vector<std::string>& m_notes;
};

void ProcessEvents()
{
    for (int turn = 0; turn < 10; ++turn)
        QCoreApplication::processEvents();
}

class DispatcherTests : public Test
{
protected:
    static void SetUpTestSuite() { RegisterProxies(); }
    ~DispatcherTests() override
    {
        InterfaceTable::Instance().Revoke(m_cookie);
        if (m_worker.joinable())
            m_worker.join();
        m_control = nullptr;
        ProcessEvents();
    }

    /// Makes another thread notify the control as soon as the next loop runs.
    void NotifySoon()
    {
        QTimer::singleShot(0, [this] {
            m_worker = std::jthread([this] {
                const Threading::ApartmentScope joined;
                EXPECT_EQ(InterfaceTable::Instance().Get<IUpdateUI>(m_cookie)->Update(UpdateCode::MethodPage, {}),
                          S_OK);
            });
        });
    }

    // What the thread of the windows does when the notification comes. Each lasts until `m_end` is called.

    void Idle()
    {
        QEventLoop loop;
        m_end = [&] { loop.quit(); };
        NotifySoon();
        loop.exec();
    }
    void Wait()
    {
        CEvent isOver(CEvent::Mode::ManualReset);
        m_end = [&] { isOver.Set(); };
        NotifySoon();
        EXPECT_TRUE(WaitForHandlePumping(isOver, LongestWait));
    }
    void ShowBox()
    {
        auto dialog = std::make_unique<QDialog>();
        m_end = [box = dialog.get()] { box->accept(); };
        NotifySoon();
        EXPECT_EQ(EventLoop::RunModal(std::move(dialog)), QDialog::Accepted);
    }
    /// The call from another thread causes the rest while this thread waits.
    void WithinAWait(const std::function<void()>& rest)
    {
        CEvent isOver(CEvent::Mode::ManualReset);
        Apartment::Current()->Post([&] {
            rest();
            isOver.Set();
        });
        EXPECT_TRUE(WaitForHandlePumping(isOver, LongestWait));
    }

    const std::vector<std::pair<const char*, std::function<void()>>> m_occupations = {
        {"idle", [this] { Idle(); }},
        {"waiting", [this] { Wait(); }},
        {"message box", [this] { ShowBox(); }},
        {"message box within a wait", [this] { WithinAWait([this] { ShowBox(); }); }},
        {"wait within a wait", [this] { WithinAWait([this] { Wait(); }); }},
        {"message box within a wait within a message box",
         [this] {
             QTimer::singleShot(0, [this] {
                 QWidget* const outer = QApplication::activeModalWidget();
                 WithinAWait([this] { ShowBox(); });
                 outer->close();
             });
             EventLoop::RunModal(std::make_unique<QDialog>());
         }},
    };

    std::vector<std::string> m_notes;
    ComPtr<Control> m_control = MakeCom<Control>(m_notes);
    InterfaceCookie m_cookie = InterfaceTable::Instance().Register<IUpdateUI>(m_control.Get());
    std::jthread m_worker;
    std::function<void()> m_end;
};

} // namespace

TEST_F(DispatcherTests, HandlesNotificationWhateverTheThreadDoes)
{
    m_control->onHandled = [this] { m_end(); };
    for (const auto& [name, occupy] : m_occupations) {
        SCOPED_TRACE(name);
        occupy();
        m_worker.join();
        EXPECT_THAT(std::exchange(m_notes, {}), ElementsAre("handled"));
    }
}

TEST_F(DispatcherTests, KeepsNotificationUntilTheEventHasEnded)
{
    // Long enough for the task to run if nothing stopped it.
    m_control->onArrival = [this] { QTimer::singleShot(20, [this] { m_end(); }); };
    for (const auto& [name, occupy] : m_occupations) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(m_control->dispatcher.Handle([&] {
            EXPECT_TRUE(
                m_control->dispatcher.Handle([] { return true; })); // The end of an inner event changes nothing.
            occupy();
            m_notes.emplace_back("event ended");
            return true;
        }));
        m_worker.join();
        ProcessEvents();
        EXPECT_THAT(std::exchange(m_notes, {}), ElementsAre("event ended", "handled"));
    }
}

TEST_F(DispatcherTests, RunsTasksAloneAndInOrder)
{
    Dispatcher& dispatcher = m_control->dispatcher;
    dispatcher.Post([&] {
        dispatcher.Post([this] { m_notes.emplace_back("third"); });
        ProcessEvents();
        m_notes.emplace_back("first");
    });
    dispatcher.Post([this] { m_notes.emplace_back("second"); });
    EXPECT_THAT(m_notes, IsEmpty());
    ProcessEvents();
    EXPECT_THAT(m_notes, ElementsAre("first", "second", "third"));
}

TEST_F(DispatcherTests, KeepsTasksThatWereThereBeforeTheEvent)
{
    Dispatcher& dispatcher = m_control->dispatcher;
    dispatcher.Post([this] { m_notes.emplace_back("task"); });
    dispatcher.Handle([this] {
        ProcessEvents();
        m_notes.emplace_back("event");
        return true;
    });
    ProcessEvents();
    EXPECT_THAT(m_notes, ElementsAre("event", "task"));
}

TEST_F(DispatcherTests, GoesOnAfterErrors)
{
    Dispatcher& dispatcher = m_control->dispatcher;
    dispatcher.Post([] { throw ComError(E_FAIL); });
    dispatcher.Post([this] { m_notes.emplace_back("next task"); });
    EXPECT_FALSE(dispatcher.Handle([]() -> bool { throw std::runtime_error("broken"); }));
    EXPECT_FALSE(dispatcher.IsHandling());
    ProcessEvents();
    EXPECT_THAT(m_notes, ElementsAre("next task"));
}

TEST_F(DispatcherTests, KeepsReleasedControlUntilItsCodeIsOffTheStack)
{
    const auto release = [this] {
        InterfaceTable::Instance().Revoke(m_cookie);
        m_control->dispatcher.Close();
        m_control = nullptr;
        ProcessEvents();
        m_notes.emplace_back("released");
        return true;
    };
    struct Case
    {
        const char* name;
        std::function<void(Dispatcher&)> run;
    };
    std::vector<Case> cases = {
        {"event", [&](Dispatcher& dispatcher) { dispatcher.Handle(release); }},
        {"event within an event",
         [&](Dispatcher& dispatcher) { dispatcher.Handle([&] { return dispatcher.Handle(release); }); }},
        {"task", [&](Dispatcher& dispatcher) { dispatcher.Post(release); }},
    };
    // The frame releases the control during one of its events.
    for (const auto& [name, occupy] : m_occupations) {
        cases.push_back({name, [&, &occupy = occupy](Dispatcher& dispatcher) {
                             m_control->onArrival = [&] {
                                 release();
                                 m_end();
                             };
                             dispatcher.Handle([&] {
                                 occupy();
                                 return true;
                             });
                             m_worker.join();
                         }});
    }
    InterfaceTable::Instance().Revoke(m_cookie);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        m_control = MakeCom<Control>(m_notes);
        m_cookie = InterfaceTable::Instance().Register<IUpdateUI>(m_control.Get());
        m_notes.clear();
        test.run(m_control->dispatcher);
        // The field that raised the event may still be running.
        EXPECT_THAT(m_notes, Not(Contains("gone")));
        ProcessEvents();
        EXPECT_THAT(m_notes, ElementsAre("released", "gone"));
    }
}
