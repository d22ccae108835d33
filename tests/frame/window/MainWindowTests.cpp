#include "frame/FastClock.h"
#include "frame/window/MainWindow.h"
#include "frame/window/Printout.h"
#include "frame/window/UserMessage.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/HostedWindow.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/ui/DeviceIds.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Format.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/ManualClock.h"
#include "tests/support/WaitFor.h"

#include <QtTest>
#include <QtWidgets>
#include <gmock/gmock.h>

namespace {

constexpr Guid controlClass = u"11111111-2222-3333-4444-555555555555"_guid;

/// The user interface of the first function.
class TestControl : public ComObject<IDtmActiveXControl, IHostedWindow>
{
public:
    static inline TestControl* current = nullptr;
    static inline bool mayClose = true;

    TestControl() { current = this; }
    ~TestControl() override { current = nullptr; }

    HRESULT CreateIn(QWidget* parent, QWidget** window) override
    {
        *window = new QLabel("User interface", parent);
        return S_OK;
    }
    HRESULT Init(const Text& id, const Text&, IDtm* dtm, VariantBool* result) override
    {
        invokeId = id;
        services = ComPtr<IDtm>(dtm).Query<IDTMBaseServices>();
        *result = VARIANT_TRUE;
        return S_OK;
    }
    HRESULT PrepareToRelease(VariantBool* result) override
    {
        *result = ToVariantBool(mayClose);
        return S_OK;
    }

    Text invokeId;
    ComPtr<IDTMBaseServices> services;
};

struct Tool
{
    Tool()
    {
        TestMachine();
        ClassRegistry& registry = ClassRegistry::Instance();
        registry.SetFile(folder.Path() / "classes");
        registry.Register({.classId = controlClass,
                           .name = u"Test",
                           .progId = u"ZorvikQ50_OfflineUI.UICtrl.1",
                           .versionIndependentProgId = u"ZorvikQ50_OfflineUI.UICtrl",
                           .library = {},
                           .categories = {}});
        registry.AddBuiltIn(controlClass, [](const Guid& iid, void** object) {
            return MakeCom<TestControl>()->QueryInterface(iid, object);
        });
        registry.AddBuiltIn(CDTMCore::ClassId, CDTMCore::Create);
        window.emplace(CDTMCore::ClassId, channel);
        window->show();
    }

    QAction& FindAction(const char* text) const
    {
        const auto actions = window->findChildren<QAction*>();
        return **std::ranges::find(actions, text, &QAction::text);
    }
    /// Does something that asks the device, and returns when the device has been asked. It doesn't answer yet.
    void HoldAnswerTo(const std::function<void()>& request) const
    {
        channel->SetReactions({HartChannel::Reaction::HoldAnswer});
        channel->TakeCalls();
        request();
        EXPECT_TRUE(WaitFor([this] { return !channel->TakeCalls().empty(); }));
    }
    std::string GetNotes() const { return window->findChild<QPlainTextEdit*>()->toPlainText().toStdString(); }
    int CountTabs() const { return window->findChild<QTabWidget*>()->count(); }

    const ScratchFolder folder;
    SimulatedPositioner device;
    const ComPtr<HartChannel> channel = MakeCom<HartChannel>(device);
    std::optional<MainWindow> window;
};

/// Answers the next dialogs, one after the other, by the text of a button or with the name of a file.
class User
{
public:
    explicit User(QStringList answers) : m_answers(std::move(answers))
    {
        QObject::connect(&m_timer, &QTimer::timeout, [this] { Answer(); });
        m_timer.start(1);
    }
    ~User() { EXPECT_TRUE(m_answers.isEmpty()) << "nobody asked for: " << m_answers.join(", ").toStdString(); }

    std::string lastQuestion;

private:
    void Answer()
    {
        QWidget* const dialog = QApplication::activeModalWidget();
        if (!dialog)
            return;
        const QString answer = m_answers.isEmpty() ? "Cancel" : m_answers.takeFirst();
        if (auto* const file = dialog->findChild<QLineEdit*>("fileNameEdit")) {
            file->setText(answer);
            QMetaObject::invokeMethod(dialog, "accept");
            return;
        }
        if (const auto* const box = dynamic_cast<QMessageBox*>(dialog))
            lastQuestion = box->text().toStdString();
        for (QAbstractButton* const button : dialog->findChildren<QAbstractButton*>()) {
            if (button->text().remove('&') == answer)
                return button->click();
        }
        ADD_FAILURE() << "no button: " << answer.toStdString() << " in: " << lastQuestion;
        static_cast<QDialog*>(dialog)->reject();
    }

    QStringList m_answers;
    QTimer m_timer;
};

/// Changes the plan as the offline page does.
void EnterMessage(const ComPtr<IDTMBaseServices>& services, const char16_t* message)
{
    Text refusal;
    services.Query<IParameterAccess>()->SetParameterValue(DataSetCode::Offline, ParameterIds::message, message,
                                                          &refusal);
    EXPECT_TRUE(refusal.IsEmpty());
}

void Apply(const ComPtr<IDTMBaseServices>& services)
{
    VariantBool isDone = VARIANT_FALSE;
    services.Query<IParameterAccess>()->ManageEditSession(DataSetCode::Offline, EditSessionAction::Commit, {}, &isDone);
}

} // namespace

TEST(MainWindow, ClosesAUserInterfaceThatAsksForIt)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    ASSERT_EQ(tool.CountTabs(), 1);
    ASSERT_TRUE(TestControl::current);
    TestControl::current->services->CloseRequest(TestControl::current->invokeId);
    EXPECT_TRUE(WaitFor([&] { return tool.CountTabs() == 0; }));
    EXPECT_FALSE(TestControl::current);
}

TEST(MainWindow, StaysOpenWithAUserInterfaceThatRefusesToClose)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    TestControl::mayClose = false;
    EXPECT_FALSE(tool.window->close());
    EXPECT_EQ(tool.CountTabs(), 1);
    TestControl::mayClose = true;
    EXPECT_TRUE(tool.window->close());
    EXPECT_FALSE(TestControl::current);
}

TEST(MainWindow, AsksBeforeChangesAreLost)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    const auto services = TestControl::current->services;
    const QString file = QString::fromStdString(tool.folder.Path() / "plan.instance");
    const auto close = [&](const QStringList& answers) {
        const User user(answers);
        return tool.window->close();
    };
    EXPECT_TRUE(close({})) << "only read from the device";

    tool.window->show();
    EnterMessage(services, u"PLANNED");
    Apply(services);
    EXPECT_FALSE(close({"Cancel"}));
    EXPECT_FALSE(close({"Save", "/proc/plan.instance"}));
    EXPECT_THAT(tool.GetNotes(), testing::HasSubstr("/proc/plan.instance"));
    EXPECT_FALSE(close({"Cancel"})) << "they are still unsaved";
    EXPECT_TRUE(close({"Save", file}));
    EXPECT_TRUE(close({}));

    // The same before another instance is loaded. A damaged one replaces nothing.
    const auto load = [&](const QStringList& answers) {
        const User user(answers);
        tool.FindAction("Load from file...").trigger();
    };
    EnterMessage(services, u"CHANGED");
    Apply(services);
    const QString damaged = file + ".damaged";
    QFile(damaged).open(QIODevice::WriteOnly);
    load({damaged, "Discard"});
    EXPECT_THAT(tool.GetNotes(), testing::HasSubstr("The file is damaged"));
    EXPECT_FALSE(close({"Cancel"}));
    load({file, "Discard"});
    EXPECT_TRUE(close({}));

    const auto transfer = [&](const char* name) {
        tool.window->show();
        tool.FindAction("Connect").trigger(); // closing has ended the connection
        QAction& action = tool.FindAction(name);
        action.trigger();
        EXPECT_TRUE(WaitFor([&] { return action.isEnabled(); }));
    };
    transfer("Write to device");
    EXPECT_TRUE(close({})) << "the file has what was written";
    tool.device.GetMemory().SetText(ParameterIds::message, "OTHER");
    transfer("Read from device");
    EXPECT_FALSE(close({"Cancel"})) << "the file lacks what was read";
}

TEST(MainWindow, AsksToSaveWhatAWriteHasTakenOverFromTheDevice)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    const std::filesystem::path file = tool.folder.Path() / "empty.instance";
    Instance plan(MakeCom<FrameHost>(), PositionerInstance::Create(), u"PLAN");
    ASSERT_TRUE(plan.StartNew() && plan.SetDeviceType(plan.GetDeviceTypes().at(0)) && plan.Configure());
    SaveToFile(plan.Get<IUnknown>(), file);
    {
        const User user({QString::fromStdString(file)});
        tool.FindAction("Load from file...").trigger();
    }
    QAction& write = tool.FindAction("Write to device");
    write.trigger();
    EXPECT_TRUE(WaitFor([&] { return write.isEnabled(); }));
    EXPECT_THAT(tool.GetNotes(), testing::HasSubstr("the project has taken them over"));
    const User user({"Cancel"});
    EXPECT_FALSE(tool.window->close());
}

TEST(MainWindow, WarnsOfEntriesThatAreNotApplied)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    EnterMessage(TestControl::current->services, u"PLANNED");
    for (const char* const action : {"Save to file...", "Read from device"}) {
        const User user({"Cancel"});
        tool.FindAction(action).trigger();
        EXPECT_TRUE(tool.FindAction("Read from device").isEnabled()) << "nothing was read";
    }
    const User user({"OK"});
    tool.FindAction("Read from device").trigger();
    EXPECT_FALSE(tool.FindAction("Read from device").isEnabled());
    EXPECT_TRUE(WaitFor([&] { return tool.FindAction("Read from device").isEnabled(); }));
}

TEST(MainWindow, AsksBeforeAReadReplacesAnUnsavedPlan)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    const auto services = TestControl::current->services;
    const auto reads = [&](const QStringList& answers) {
        QAction& read = tool.FindAction("Read from device");
        const User user(answers);
        read.trigger();
        const bool hasBegun = !read.isEnabled();
        EXPECT_TRUE(WaitFor([&] { return read.isEnabled(); }));
        return hasBegun;
    };
    const auto plan = [&](const char16_t* message) {
        EnterMessage(services, message);
        Apply(services);
    };
    EXPECT_TRUE(reads({})) << "the plan is what was read before";

    // A window changes a value in the device, and gives back its lock when it closes.
    const auto parameters = services.Query<IParameterAccess>();
    Text refusal;
    VariantBool isDone = VARIANT_FALSE;
    services->LockDataSet(&isDone);
    parameters->SetParameterValue(DataSetCode::Online, ParameterIds::vDevDiagParm11, u"5000", &refusal);
    parameters->ManageEditSession(DataSetCode::Online, EditSessionAction::Commit, {}, &isDone);
    EXPECT_TRUE(WaitFor([&] { return tool.device.GetMemory().GetNumber(ParameterIds::vDevDiagParm11) == 5000; }));
    services->UnlockDataSet(&isDone);
    EXPECT_TRUE(reads({})) << "only the device has changed";

    plan(u"PLANNED");
    EXPECT_FALSE(reads({"Cancel"}));
    const QString file = QString::fromStdString(tool.folder.Path() / "plan.instance");
    EXPECT_TRUE(reads({"Save", file}));
    EXPECT_TRUE(QFile::exists(file));
    plan(u"OTHER PLAN");
    EXPECT_TRUE(reads({"Discard"}));
    EXPECT_TRUE(reads({})) << "what the file lacks is in the device";
}

TEST(MainWindow, ShowsWhenItIgnoresTheUser)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    const auto* const toolbar = tool.window->findChild<QToolBar*>();
    Threading::CEvent isOver(Threading::CEvent::Mode::AutoReset);
    bool wasShown = false;
    bool wasClosed = false;
    QTimer observer;
    QObject::connect(&observer, &QTimer::timeout, [&] {
        wasShown = !toolbar->isEnabled();
        wasClosed = tool.window->close();
        if (wasShown)
            isOver.Set();
    });
    observer.start(10);
    EXPECT_TRUE(WaitForHandlePumping(isOver, LongestWait));
    observer.stop();
    EXPECT_TRUE(wasShown && !wasClosed);
    EXPECT_TRUE(WaitFor([&] { return toolbar->isEnabled(); }));
}

TEST(MainWindow, OpensTheHelpOfTheDriver)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    TestMachine().openedFiles.clear();
    ASSERT_TRUE(WaitFor([&] { return tool.window->isActiveWindow() && tool.FindAction("&Help").isEnabled(); }));
    QTest::keyClick(&*tool.window, Qt::Key_F1);
    ASSERT_EQ(TestMachine().openedFiles.size(), 1u);
    EXPECT_EQ(TestMachine().openedFiles[0].filename(), "0.html");
}

TEST(MainWindow, ReplacesTheListOfFunctionsWithoutLeavingOldOnes)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    const auto countActions = [&] {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        return tool.window->findChildren<QAction*>().size();
    };
    const auto before = countActions();
    TestControl::current->services->CloseRequest(TestControl::current->invokeId);
    ASSERT_TRUE(WaitFor([&] { return tool.CountTabs() == 0; }));
    EXPECT_EQ(countActions(), before);
}

TEST(MainWindow, SavesNothingWithoutAnInstance)
{
    Tool tool;
    MainWindow window(Guid(), MakeCom<HartChannel>(tool.device));
    EXPECT_FALSE(window.Start());
    const auto actions = window.findChildren<QAction*>();
    const auto save = std::ranges::find(actions, "Save to file...", &QAction::text);
    ASSERT_NE(save, actions.end());
    EXPECT_FALSE((*save)->isEnabled());
}

TEST(MainWindow, AddsNothingToTheReasonOfTheDriver)
{
    Tool tool;
    tool.channel->SetPluggedIn(false);
    EXPECT_FALSE(tool.window->Start());
    EXPECT_THAT(tool.GetNotes(), testing::StartsWith("Nothing was transferred."));
    EXPECT_THAT(tool.GetNotes(), testing::Not(testing::HasSubstr("\n")));
}

TEST(MainWindow, GoesOnWhileATransferWaitsForTheUser)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    QAction& write = tool.FindAction("Write to device");
    QAction& cancel = tool.FindAction("Cancel transfer");
    EXPECT_TRUE(write.isEnabled() && !cancel.isEnabled());

    // A transfer can also wait for a procedure that asks the user something.
    tool.HoldAnswerTo([&] {
        write.trigger();
        EXPECT_FALSE(write.isEnabled() || tool.FindAction("Read from device").isEnabled());
    });
    EXPECT_FALSE(write.isEnabled());
    cancel.trigger();
    EXPECT_TRUE(write.isEnabled() && !cancel.isEnabled());

    tool.channel->SendHeldAnswers();
    write.trigger();
    EXPECT_FALSE(write.isEnabled());
    EXPECT_TRUE(WaitFor([&] { return write.isEnabled(); }));
    EXPECT_FALSE(cancel.isEnabled());
}

TEST(MainWindow, QuitsOnlyWhenTheDeviceHasEverything)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    EnterMessage(TestControl::current->services, u"NEW MESSAGE");
    Apply(TestControl::current->services);
    tool.device.GetMemory().SetNumber(ParameterIds::write_protect, 1);
    tool.FindAction("Write to device").trigger();
    EXPECT_FALSE(tool.window->close());
    EXPECT_THAT(tool.GetNotes(), testing::HasSubstr("has not confirmed these parameters: Tag, Long tag, "));
    tool.device.GetMemory().SetNumber(ParameterIds::write_protect, 0);

    EXPECT_TRUE(WaitFor([&] { return tool.FindAction("Write to device").isEnabled(); }));
    tool.HoldAnswerTo([&] { tool.FindAction("Write to device").trigger(); });
    {
        const User user({"Cancel"});
        EXPECT_FALSE(tool.window->close());
        EXPECT_THAT(user.lastQuestion, testing::HasSubstr("stops halfway"));
        EXPECT_EQ(tool.CountTabs(), 1);
    }
    // A user interface that closes may also leave changes to be written.
    const auto parameters = TestControl::current->services.Query<IParameterAccess>();
    Text refusal;
    VariantBool isDone = VARIANT_FALSE;
    parameters->SetParameterValue(DataSetCode::Online, ParameterIds::vDevDiagParm11, u"5000", &refusal);
    parameters->ManageEditSession(DataSetCode::Online, EditSessionAction::Commit, {}, &isDone);
    QTimer::singleShot(0, [&] { tool.channel->SendHeldAnswers(); });
    EXPECT_TRUE(tool.window->close());
    DeviceMemory expected;
    expected.SetText(ParameterIds::message, "NEW MESSAGE");
    EXPECT_TRUE(std::ranges::equal(tool.device.GetMemory().GetBytes(ParameterIds::message),
                                   expected.GetBytes(ParameterIds::message)));
    EXPECT_EQ(tool.device.GetMemory().GetNumber(ParameterIds::vDevDiagParm11), 5000);
    EXPECT_THAT(tool.GetNotes(), testing::HasSubstr("Written to the device: Tag, "));
}

TEST(MainWindow, ShowsTheLastWordsOfTheDriverBeforeItCloses)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    const auto parameters = TestControl::current->services.Query<IParameterAccess>();
    Text refusal;
    VariantBool isDone = VARIANT_FALSE;
    parameters->SetParameterValue(DataSetCode::Online, ParameterIds::vSp, u"50", &refusal);
    parameters->SetParameterValue(DataSetCode::Online, ParameterIds::vSpSimulated, u"1", &refusal);
    parameters->ManageEditSession(DataSetCode::Online, EditSessionAction::Commit, {}, &isDone);
    const User user({"OK"});
    EXPECT_TRUE(tool.window->close());
    EXPECT_THAT(user.lastQuestion, testing::HasSubstr("setpoint is still fixed"));
}

TEST(MainWindow, SaysWhatBecomesOfAReport)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    tool.HoldAnswerTo([&] {
        const User user({"Yes"});
        tool.FindAction("Parameters report").trigger();
    });
    {
        const User user({"Cancel"});
        EXPECT_FALSE(tool.window->close());
        EXPECT_THAT(user.lastQuestion, testing::HasSubstr("a report may be lost"));
    }
    tool.channel->SetPluggedIn(false);
    tool.channel->SendHeldAnswers();
    const auto isOver = [&] { return tool.GetNotes().find("report could not be created") != std::string::npos; };
    EXPECT_TRUE(WaitFor(isOver));
    EXPECT_TRUE(tool.window->close());
    EXPECT_THAT(tool.GetNotes(), testing::Not(testing::HasSubstr("The function has failed")));
}

TEST(MainWindow, AsksBeforeItLeavesAValveInATest)
{
    const auto set = [](const std::u16string_view name, const Variant& value) {
        VariantBool isDone = VARIANT_FALSE;
        TestControl::current->services->SetProperty(name, value, &isDone);
    };
    FastClock clock;
    for (const bool isWaiting : {true, false}) {
        Tool tool;
        ASSERT_TRUE(tool.window->Start());
        const QString file = QString::fromStdString(tool.folder.Path() / "valve.instance");
        {
            const User user({file});
            tool.FindAction("Save to file...").trigger();
        }
        const FastClock::Hurry hurry(clock, 10);
        set(Ui::Property::SetCompareViewStatus, std::int16_t{-1});
        set(Ui::Property::RunStepTest, Ui::TestMethod::NormalStep);
        {
            const User user({"OK", "OK"});
            EXPECT_TRUE(WaitFor([&] { return !tool.device.IsInService(); }));
        }
        tool.channel->SetPluggedIn(false);
        set(Ui::Property::SetCompareViewStatus, std::int16_t{0}); // as the window does when it closes
        EXPECT_TRUE(WaitFor([] {
            Variant mustRestore;
            TestControl::current->services->GetProperty(Ui::Property::MustRestoreDevice, &mustRestore);
            return mustRestore == Variant(true);
        }));
        if (isWaiting) {
            {
                const User user({"Cancel"});
                EXPECT_FALSE(tool.window->close());
                EXPECT_THAT(user.lastQuestion, testing::HasSubstr("Restart device"));
                EXPECT_EQ(tool.CountTabs(), 1);
            }
            QTimer::singleShot(2000, [&] { tool.channel->SetPluggedIn(true); });
            EXPECT_TRUE(tool.window->close()) << "nobody has to answer once the device does";
        } else {
            const User user({file, "Don't wait"});
            tool.FindAction("Load from file...").trigger();
            EXPECT_THAT(tool.GetNotes(), testing::HasSubstr("The driver has been closed"));
        }
        EXPECT_EQ(tool.device.IsInService(), isWaiting);
    }
}

TEST(UserMessage, OffersItsButtonsAndReturnsThePressedOne)
{
    struct
    {
        const char16_t* buttons;
        const char16_t* offered;
        Qt::Key key;
        Fdt::DefaultButton answer;
    } const cases[] = {
        {u"buttonsOk", u"buttonOk", Qt::Key_Return, Fdt::DefaultButton::Ok},
        {u"buttonsYesNo", u"buttonNo", Qt::Key_Return, Fdt::DefaultButton::No},
        {u"buttonsYesNoCancel", u"buttonYes", Qt::Key_Return, Fdt::DefaultButton::Yes},
        {u"buttonsYesNoCancel", u"buttonYes", Qt::Key_Escape, Fdt::DefaultButton::Cancel},
        {u"buttonsYesNoCancel", u"buttonNo", Qt::Key_Tab, Fdt::DefaultButton::Cancel}, // the next button
        {u"buttonsAbortRetryIgnore", u"buttonRetry", Qt::Key_Return, Fdt::DefaultButton::Retry},
    };
    ManualClock clock;
    for (const auto& [buttons, offered, key, answer] : cases) {
        QString shown;
        QTimer::singleShot(0, [&, pressed = key] {
            auto* const box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
            shown = box->text();
            clock.Advance(std::chrono::seconds(1)); // He has read it.
            if (pressed == Qt::Key_Tab) {
                QTest::keyClick(box->focusWidget(), pressed);
                return QTest::keyClick(box->focusWidget(), Qt::Key_Return);
            }
            QTest::keyClick(box, pressed);
        });
        const std::u16string message =
            Format(u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                   u"<FDTUserMessage messageType='messageQuestion' messageButtons='%s' messageDefault='%s' title='T'>"
                   u"<TextLine fdt:string='&lt;b&gt;'/><TextLine fdt:string='2'/></FDTUserMessage></FDT>",
                   buttons, offered);
        EXPECT_EQ(ShowUserMessage(message, nullptr), answer);
        EXPECT_EQ(shown, "<b>\n2");
    }
}

TEST(Printout, HoldsValuesWithTheirUnitsAndNoEmptyPages)
{
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "page.pdf";
    const Text documentation =
        u"<FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' title='Valve'>"
        u"<DocumentVariables fdt:name='FV-1'><DocumentVariables fdt:name='Buttons'/>"
        u"<DocumentVariable fdt:name='Travel &lt; 5' fdt:display='4.5' "
        u"fdt:statusFlag='warning'><fdt:Unit><fdt:EnumeratorVariable><fdt:Variable>"
        u"<fdt:EnumeratorEntry name='mm'/></fdt:Variable></fdt:EnumeratorVariable></fdt:Unit></DocumentVariable>"
        u"<DocumentVariable fdt:name='Note' fdt:display='&lt;b&gt;'/></DocumentVariables></FDT>";
    ASSERT_TRUE(SavePrintout(documentation, file));
    QProcess reader;
    reader.start("pdftotext", {"-layout", QString::fromStdString(file), "-"});
    ASSERT_TRUE(reader.waitForFinished());
    EXPECT_EQ(QString::fromUtf8(reader.readAll()).simplified().toStdString(),
              "FV-1 Travel < 5 4.5 mm (read earlier) Note <b> 1");

    EXPECT_FALSE(SavePrintout(u"<FDT", file));
    EXPECT_THROW(SavePrintout(documentation, folder.Path() / "missing" / "page.pdf"),
                 std::filesystem::filesystem_error);
}
