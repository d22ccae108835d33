#include "frame/window/MainWindow.h"
#include "frame/window/Printout.h"
#include "frame/window/UserMessage.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/HostedWindow.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Format.h"
#include "tests/core/PositionerInstance.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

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
    int CountTabs() const { return window->findChild<QTabWidget*>()->count(); }

    const ScratchFolder folder;
    SimulatedPositioner device;
    const ComPtr<HartChannel> channel = MakeCom<HartChannel>(device);
    std::optional<MainWindow> window;
};

} // namespace

TEST(MainWindow, ClosesAUserInterfaceThatAsksForIt)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    ASSERT_EQ(tool.CountTabs(), 1);
    ASSERT_TRUE(TestControl::current);
    TestControl::current->services->CloseRequest(TestControl::current->invokeId);
    EXPECT_TRUE(QTest::qWaitFor([&] { return tool.CountTabs() == 0; }));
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
    ASSERT_TRUE(QTest::qWaitFor([&] { return tool.CountTabs() == 0; }));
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

TEST(MainWindow, GoesOnWhileATransferWaitsForTheUser)
{
    Tool tool;
    ASSERT_TRUE(tool.window->Start());
    QAction& write = tool.FindAction("Write to device");
    QAction& cancel = tool.FindAction("Cancel transfer");
    EXPECT_TRUE(write.isEnabled() && !cancel.isEnabled());

    // The device doesn't answer yet. A transfer can also wait for a procedure that asks the user something.
    tool.channel->SetReactions({HartChannel::Reaction::HoldAnswer});
    write.trigger();
    EXPECT_FALSE(write.isEnabled() || tool.FindAction("Read from device").isEnabled());
    EXPECT_FALSE(QTest::qWaitFor([&] { return write.isEnabled(); }, 200));
    cancel.trigger();
    EXPECT_TRUE(write.isEnabled() && !cancel.isEnabled());

    tool.channel->SendHeldAnswers();
    write.trigger();
    EXPECT_FALSE(write.isEnabled());
    EXPECT_TRUE(QTest::qWaitFor([&] { return write.isEnabled(); }));
    EXPECT_FALSE(cancel.isEnabled());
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
        {u"buttonsAbortRetryIgnore", u"buttonRetry", Qt::Key_Return, Fdt::DefaultButton::Retry},
    };
    for (const auto& [buttons, offered, key, answer] : cases) {
        QString shown;
        QTimer::singleShot(0, [&shown, pressed = key] {
            auto* const box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
            shown = box->text();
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
        u"<DocumentVariable fdt:name='Travel &lt; 5' fdt:display='4.5'><fdt:Unit><fdt:EnumeratorVariable><fdt:Variable>"
        u"<fdt:EnumeratorEntry name='mm'/></fdt:Variable></fdt:EnumeratorVariable></fdt:Unit></DocumentVariable>"
        u"<DocumentVariable fdt:name='Note' fdt:display='&lt;b&gt;'/></DocumentVariables></FDT>";
    ASSERT_TRUE(SavePrintout(documentation, file));
    QProcess reader;
    reader.start("pdftotext", {"-layout", QString::fromStdString(file), "-"});
    ASSERT_TRUE(reader.waitForFinished());
    EXPECT_EQ(QString::fromUtf8(reader.readAll()).simplified().toStdString(), "FV-1 Travel < 5 4.5 mm Note <b> 1");

    EXPECT_FALSE(SavePrintout(u"<FDT", file));
    EXPECT_FALSE(SavePrintout(documentation, folder.Path() / "missing" / "page.pdf"));
}
