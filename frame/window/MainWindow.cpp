/*
 * Holds one driver instance with its user interfaces in tabs, and turns menu actions and requests
 * of the instance into steps. `Run` lets one step through at a time, catches its exceptions
 * through `Try` and then shows the new state; `RunLater` postpones what arrives meanwhile. The
 * instance reports through the reactions of `m_frame`. Loading a file and closing the window both
 * go through `Leave`, which awaits transfers and asks about unsaved changes. `m_safeImage` and
 * `m_isFileOutdated` tell whether there are any.
 */
#include "frame/window/MainWindow.h"

#include "frame/window/Printout.h"
#include "frame/window/UserMessage.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/fdt/DtmDocumentation.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/threads/Apartment.h"
#include "platform/window/EventLoop.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"

#include <QActionGroup>
#include <QCloseEvent>
#include <QDockWidget>
#include <QFileDialog>
#include <QHBoxLayout>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QScreen>
#include <QTabBar>
#include <QTabWidget>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>
#include <algorithm>
#include <utility>

namespace {

// Counted in text blocks, so a note with line breaks uses up several. Beyond this number the
// oldest ones drop out.
constexpr int mostNotes = 1000;

struct FileType
{
    QString name;
    // Without its dot: "pdf" gives the filter "PDF files (*.pdf)".
    QString suffix;
};

/// Asks the user for a file, and proposes the former one. Returns an empty path when he cancels.
std::filesystem::path AskForFile(QWidget* parent, QFileDialog::AcceptMode mode,
                                 const FileType& type = {"Instances", "instance"},
                                 const std::filesystem::path& former = {})
{
    auto dialog = std::make_unique<QFileDialog>(parent);
    dialog->setAcceptMode(mode);
    dialog->setFileMode(mode == QFileDialog::AcceptOpen ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
    dialog->setNameFilters({QString("%1 (*.%2)").arg(type.name, type.suffix), "All files (*)"});
    dialog->setDefaultSuffix(type.suffix);
    if (!former.empty())
        dialog->selectFile(QString::fromStdString(former));
    std::filesystem::path file;
    // `RunModal` takes the dialog over, so it can't be asked for its file afterwards. The signal
    // stays away when the user cancels, which leaves the path empty.
    QObject::connect(dialog.get(), &QFileDialog::fileSelected,
                     [&](const QString& selected) { file = selected.toStdString(); });
    EventLoop::RunModal(std::move(dialog));
    return file;
}

/// Makes the field with the focus enter its typed text, as it does when the user leaves it.
void EnterTypedText(const QWidget& window)
{
    // Losing the focus runs handlers that may delete the field, hence the `QPointer` and the
    // second check.
    const QPointer field(window.focusWidget());
    if (!field)
        return;
    field->clearFocus();
    if (field)
        field->setFocus();
}

// Compares the ids as text, as the call is XML. Without a match the name is empty.
Text FindName(const Instance& instance, const Text& functionCall)
{
    const Xml::Node id = Xml::Parse(functionCall).document.SelectSingleNode(u"//@func:functionId");
    for (const DeviceFunction& function : instance.GetFunctions()) {
        if (PrintNumber(function.id) == id.Value())
            return function.name;
    }
    return {};
}

} // namespace

MainWindow::MainWindow(const Guid& driver, ComPtr<IFdtCommunication> channel)
    : m_driver(driver)
    , m_channel(std::move(channel))
    , m_tabs(new QTabWidget)
    , m_functions(new QToolBar("Functions"))
    , m_progress(new QProgressBar)
    , m_notes(new QPlainTextEdit)
    , m_transfers(new QActionGroup(this))
{
    ApplyLook(*this);
    setWindowTitle("Engineering tool");
    setContextMenuPolicy(Qt::NoContextMenu);                                      // it would hide the toolbars
    resize(QSize(1240, 820).boundedTo(screen()->availableSize() - QSize(0, 40))); // the title needs some, too

    m_tabs->setDocumentMode(true);
    setCentralWidget(m_tabs);

    m_notes->setReadOnly(true);
    m_notes->setMaximumBlockCount(mostNotes);
    auto* const notes = new QDockWidget("Messages");
    notes->setWidget(m_notes);
    addDockWidget(Qt::BottomDockWidgetArea, notes);
    notes->hide();

    m_progress->setFixedSize(300, 16);
    m_progress->hide();
    // The progress keeps its place while it is hidden, as the menu bar doesn't notice when it appears.
    QSizePolicy policy = m_progress->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    m_progress->setSizePolicy(policy);
    auto* const corner = new QWidget;
    auto* const layout = new QHBoxLayout(corner);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(m_progress);
    menuBar()->setCornerWidget(corner);

    // Needs the dock of the messages, whose toggle action it takes from the parent of `m_notes`.
    // It also adds the device toolbar, which thereby comes before the functions.
    AddActions();
    m_functions->setMovable(false);
    addToolBar(m_functions);
    ListenToInstance();
    EventLoop::SetBusyHandler([this](bool isBusy) { ShowBusy(isBusy); });
}

MainWindow::~MainWindow()
{
    // The handler holds `this`, so it must not outlive the window.
    EventLoop::SetBusyHandler({});
    // Releasing the instance takes a while. Requests that still arrive meanwhile must not run.
    m_isBusy = true;
    // The reactions hold `this`, too, and the instance may still call the frame while it is
    // released. The controls go before the instance that they were opened with.
    m_frame->reactions.clear();
    m_controls.clear();
    m_instance = nullptr;
}

void MainWindow::AddActions()
{
    QToolBar& device = *addToolBar("Device");
    QMenu& instanceMenu = *menuBar()->addMenu("&Instance");
    QMenu& deviceMenu = *menuBar()->addMenu("&Device");
    // The text is read when the action runs, as "Connect" may have become "Disconnect" by then.
    // Typed text is entered first, so that the step works with what the user sees.
    const auto add = [this](QMenu& menu, const QString& name, const Step& step) {
        QAction* const action = menu.addAction(name);
        connect(action, &QAction::triggered, this, [this, action, step] {
            EnterTypedText(*this);
            Run(action->text().remove("..."), step);
        });
        return action;
    };

    add(instanceMenu, "Load from file...", [this] { return LoadUserFile(); })->setShortcut(QKeySequence::Open);
    m_save = add(instanceMenu, "Save to file...", [this] {
        return MayIgnoreEntries("The file will not contain these changes. Save it all the same?") && SaveToUserFile();
    });
    m_save->setShortcut(QKeySequence::Save);
    instanceMenu.addSeparator();
    instanceMenu.addAction(static_cast<QDockWidget*>(m_notes->parentWidget())->toggleViewAction());
    instanceMenu.addAction("Quit", QKeySequence::Quit, this, &QWidget::close);

    m_connection = add(deviceMenu, "Connect", [this] { return IsConnected() ? m_instance->Disconnect() : Connect(); });
    m_transfers->addAction(add(deviceMenu, "Read from device", [this] {
        // The order matters: first the entries that are not applied, then the values that are not
        // saved, and the upload begins only when the user has refused neither.
        return MayIgnoreEntries("Reading from the device discards these changes. Continue?") &&
               (!HasUnsavedPlan() || OfferToSave("Reading from the device replaces stored values that are not saved to "
                                                 "a file yet. Do you want to save them?")) &&
               m_instance->BeginUpload();
    }));
    m_transfers->addAction(add(deviceMenu, "Write to device", [this] { return m_instance->BeginDownload(); }));
    m_cancel = add(deviceMenu, "Cancel transfer", [this] {
        m_instance->CancelTransfer();
        return true;
    });
    m_help = menuBar()->addMenu("&Help")->addAction("Contents", Qt::Key_F1);
    // Not made with `add`, so asking for help doesn't enter a half-typed value.
    connect(m_help, &QAction::triggered, this, [this] { Run("Help", [this] { return ShowHelp(); }); });

    // The toolbar shares the actions of the menu, so `ShowState` enables and renames both at once.
    device.addActions(deviceMenu.actions());
    device.addSeparator();
    device.setMovable(false);
}

// Finds the menu by its title, ampersand included, so that switches with the same menu text end up
// together. The first one creates the menu.
void MainWindow::AddSwitch(const QString& menu, const QString& name, std::function<void(bool)> handler)
{
    const auto menus = menuBar()->findChildren<QMenu*>(Qt::FindDirectChildrenOnly);
    auto found = std::ranges::find(menus, menu, &QMenu::title);
    QMenu* const switches = found != menus.end() ? *found : new QMenu(menu, menuBar());
    if (found == menus.end())
        menuBar()->insertMenu(menus.back()->menuAction(), switches); // the help stays the last one
    QAction* const action = switches->addAction(name);
    action->setCheckable(true);
    connect(action, &QAction::toggled, this, std::move(handler));
}

// The reactions read the arguments of the frame through a reference, so they see those of the
// current call. Whatever runs later must take a copy, as the steps for `RunLater` do.
void MainWindow::ListenToInstance()
{
    auto& reactions = m_frame->reactions;
    const auto& arguments = m_frame->arguments;
    // Complaints are also collected, for `DisconnectBeforeClosing` and for functions that fail.
    // While the window closes, a note would vanish with it.
    reactions["OnErrorMessage"] = [this, &arguments] {
        m_hasToldReason = true;
        m_complaints.append(ToQt(arguments[1]));
        if (!m_isClosing)
            ShowNote(m_complaints.back());
    };
    reactions["OnProgress"] = [this, &arguments] {
        if (arguments[3] != u"yes")
            return EndProgress();
        m_progress->setMaximum(100);
        m_progress->setFormat(ToQt(arguments[1]) + " %p %");
        m_progress->setValue(ToQt(arguments[2]).toInt());
        m_progress->show();
    };
    reactions["UserDialog"] = [this, &arguments] {
        m_hasToldReason = true;
        if (m_closingWindow) // what it asks is about what it shows
            m_tabs->setCurrentWidget(m_closingWindow);
        const Fdt::DefaultButton answer = ShowUserMessage(arguments[1], this);
        m_frame->pressedButtons = {answer};
    };
    reactions["SaveRequest"] = [this, &arguments] {
        // The instance only waits for this to unlock its data. The user decides when to save its changes to a file.
        std::string image = GetImage(m_frame->instances.at(arguments[0].ToString()));
        m_frame->answers["SaveRequest"] = ToVariantBool(!image.empty());
        // With all data loaded, this image becomes the new reference for `HasUnsavedPlan`, which
        // finds nothing until the data differ from it again. In other states the reference stays,
        // and the user's file counts as outdated.
        if (m_instance && m_instance->GetDataSetState() == Fdt::DataSetState::AllDataLoaded)
            m_safeImage = std::move(image);
        else
            m_isFileOutdated = true;
    };
    reactions["OnPrint"] = [this, &arguments] {
        // Only queued, as the instance is still inside its own call, while printing asks it for
        // its documentation.
        RunLater("Printing", [this, functionCall = arguments[1]] { return Print(functionCall); });
    };
    reactions["OnFunctionChanged"] = [this] { ShowStateLater(); };
    for (const char* const end : {"OnUploadFinished", "OnDownloadFinished"}) {
        // Whether it is a download is worked out now, as `end` is gone when the reaction runs. The
        // `string_view` makes it a comparison of texts instead of pointers.
        reactions[end] = [this, &arguments, isDownload = end == std::string_view("OnDownloadFinished")] {
            if (m_instance)
                m_instance->OnTransferFinished(arguments[0]);
            // `AwaitTransfer` reads this to stop the step that waited. A successful upload has
            // changed the stored values, so the file no longer matches them; after a download,
            // `NoteWhatWasWritten` decides that.
            m_hasTransferFailed = arguments[1] != u"yes";
            if (isDownload && !m_hasTransferFailed)
                NoteWhatWasWritten();
            else if (!m_hasTransferFailed)
                m_isFileOutdated = true;
            ShowStateLater();
        };
    }
    reactions["OnInvokedFunctionFinished"] = [this, &arguments] {
        // Complaints are cleared when a function is opened. If one has come since, it already says
        // more than this note.
        if (arguments[1] == u"no" && m_complaints.empty())
            ShowNote("The function has failed.");
    };
    reactions["OpenActiveXControlRequest"] = [this, &arguments] {
        RunLater("Opening the user interface", [this, functionCall = arguments[1]] { return Open(functionCall); });
    };
    // The request may come from the control itself, which must not be destroyed while its code is
    // running.
    reactions["CloseActiveXControlRequest"] = [this, &arguments] {
        RunLater("Closing the user interface", [this, invokeId = arguments[0]] { return Close(invokeId); });
    };
}

// Steps don't nest: one that an event starts while another is waiting gets false and does nothing.
// Work that must not be lost goes through `RunLater`.
bool MainWindow::Run(const QString& name, const Step& step)
{
    if (m_isBusy)
        return false;
    m_isBusy = true;
    m_hasToldReason = false;
    const bool hasSucceeded = Try(name, step);
    // Whatever has shown the user a message or a question sets `m_hasToldReason`, so that a step
    // he has cancelled himself isn't reported as well.
    if (!hasSucceeded && !m_hasToldReason)
        ShowNote(name + ": this was not done.");
    // Also after a failure, since a step may have stopped halfway. `Try` is needed because the
    // state comes from the instance, which may throw.
    Try(name, [this] { return ShowState(); });
    m_isBusy = false;
    // Posted in their order of arrival, so that each runs from the event loop after this step has
    // returned.
    for (std::function<void()>& function : std::exchange(m_postponed, {}))
        QMetaObject::invokeMethod(this, std::move(function), Qt::QueuedConnection);
    return hasSucceeded;
}

// Doesn't look at `m_isBusy`, so it can be used inside a running step, as `OfferToSave` does.
// Exceptions must end here, because they must not pass through Qt's event handling.
bool MainWindow::Try(const QString& name, const Step& step)
try {
    return step();
} catch (...) {
    ShowNote(name + ": " + ToQt(DescribeCurrentException()));
    m_hasToldReason = true;
    return false;
}

void MainWindow::RunLater(const QString& name, Step step)
{
    // Checks again on arrival, because another step may have begun since this was posted. Even an
    // idle window only posts it, so the caller returns first.
    const auto run = [this, name, step = std::move(step)] {
        if (m_isBusy)
            RunLater(name, step);
        else
            Run(name, step);
    };
    if (m_isBusy)
        m_postponed.push_back(run);
    else
        QMetaObject::invokeMethod(this, run, Qt::QueuedConnection);
}

void MainWindow::ShowStateLater()
{
    // The empty step is enough, as `Run` shows the state after it.
    RunLater("Showing the state", [] { return true; });
}

bool MainWindow::Start()
{
    // Stops at the first failure but keeps what was reached: without a connection, the instance
    // stays and the user can connect later.
    return Run("Creating the instance",
               [this] { return CreateInstance() && Connect() && m_instance->Upload() && OpenFirst(); });
}

// The new instance is made, filled and configured before the old one is released. A file that
// can't be loaded therefore leaves the old instance as it is.
bool MainWindow::CreateInstance(const std::filesystem::path& file)
{
    const auto dtm = ClassRegistry::Instance().CreateInstance<IDtm>(m_driver);
    // `Open` takes its invoke ids from the same counter, so after "DEVICE1" the first user
    // interface gets the id 2.
    auto created = std::make_unique<Instance>(m_frame, dtm, Format(u"DEVICE%d", ++m_lastNumber));
    if (!file.empty())
        created->LoadFromFile(file);
    else if (!created->StartNew() || !created->SetDeviceType(created->GetDeviceTypes().at(0)))
        return false;
    if (!created->Configure() || !Release())
        return false;
    VariantBool isEnabled = VARIANT_FALSE;
    dtm->PrivateDialogEnabled(VARIANT_TRUE, &isEnabled);
    m_instance = std::move(created);
    m_file = file;
    m_isFileOutdated = false;
    // The state at the start is the reference, so an instance without changes doesn't count as
    // unsaved.
    m_safeImage = GetImage(dtm);
    return true;
}

// The user interfaces go first, as they work on the instance. A refusal at any point keeps the
// instance, but tabs that were closed by then stay closed unless `Leave` opens them again.
bool MainWindow::Release()
{
    if (!m_instance)
        return true;
    if (!CloseAll() || !AwaitDevice() || !m_instance->Release())
        return false;
    m_instance = nullptr;
    return true;
}

bool MainWindow::Connect()
{
    return m_instance->Connect(m_channel.Get());
}

void MainWindow::DisconnectBeforeClosing()
{
    if (!IsConnected())
        return;
    // Removes older complaints, so the box shows only those of this disconnection.
    m_complaints.clear();
    m_isClosing = true;
    const bool isDisconnected = m_instance->Disconnect();
    m_isClosing = false;
    if (!isDisconnected || m_complaints.empty())
        return;
    auto box = std::make_unique<QMessageBox>(QMessageBox::Information, windowTitle(), m_complaints.join("\n\n"),
                                             QMessageBox::Ok, this);
    box->button(QMessageBox::Ok)->setIcon({});
    EventLoop::RunModal(std::move(box));
}

// Cancelling counts as done, so that it isn't reported as a failure. A caller that needs the file
// must check `IsDirty`, too.
bool MainWindow::SaveToUserFile()
{
    const std::filesystem::path file = AskForFile(this, QFileDialog::AcceptSave, {"Instances", "instance"}, m_file);
    if (file.empty())
        return true;
    SaveToFile(m_instance->Get<IUnknown>(), file);
    // Changed only after the file is written: an exception before leaves the changes marked as
    // unsaved.
    m_file = file;
    m_isFileOutdated = false;
    m_safeImage = GetImage(m_instance->Get<IUnknown>());
    return true;
}

bool MainWindow::LoadUserFile()
{
    const std::filesystem::path file = AskForFile(this, QFileDialog::AcceptOpen);
    if (file.empty())
        return true;
    // Asked now, as `CreateInstance` puts a new and unconnected instance in place.
    const bool wasConnected = IsConnected();
    // `Leave` covers only the exchange of the instance. Connecting comes after it, so a device
    // that doesn't answer isn't taken for a refusal to leave.
    return Leave("Load from file", [&] { return CreateInstance(file); }) && (!wasConnected || Connect()) && OpenFirst();
}

bool MainWindow::HasUnsavedPlan() const
{
    // A dirty instance may still hold the same data as the safe image, and then nothing would be
    // lost. The image is only made when the instance is dirty.
    return m_instance && m_instance->IsDirty() && GetImage(m_instance->Get<IUnknown>()) != m_safeImage;
}

bool MainWindow::MayGiveUpInstance()
{
    // The user interfaces ask about their entries, and may store them in the instance.
    if (HasUnappliedChanges() && !CloseAll())
        return false;
    // After an upload, for instance, the file differs from the instance even if the image is safe.
    // This counts only for a user who has a file.
    const bool isFileOutdated = !m_file.empty() && m_instance && m_instance->IsDirty() && m_isFileOutdated;
    return (!isFileOutdated && !HasUnsavedPlan()) ||
           OfferToSave("There are changes that are not saved to a file yet. Do you want to save them?");
}

bool MainWindow::OfferToSave(const QString& question)
{
    switch (Ask(question, QMessageBox::Save | QMessageBox::Discard | QMessageBox::Cancel, QMessageBox::Save)) {
    case QMessageBox::Save:
        // `SaveToUserFile` also returns true when the file dialog is cancelled. Without the second
        // check, the changes would be given up although the user wanted to keep them.
        return Try("Save to file", [this] { return SaveToUserFile() && !m_instance->IsDirty(); });
    case QMessageBox::Discard:
        return true;
    default:
        return false;
    }
}

bool MainWindow::Leave(const QString& name, const Step& step)
{
    // Forgets what the user decided last time. Within one leave, his choice not to wait for the
    // restoring holds for the later waits.
    m_hasLeftDevice = false;
    std::vector<Text> shown;
    for (const auto& control : m_controls)
        shown.push_back(control->GetFunctionCall());
    const bool isDone = Try(name, [&] { return AwaitTransfer() && MayGiveUpInstance() && step(); });
    // The tabs may have been closed before the user refused, so they are opened again. If one is
    // left, he stopped at that one and the others stay closed.
    if (!isDone && m_controls.empty())
        std::ranges::for_each(shown, [this](const Text& functionCall) { Open(functionCall); });
    return isDone;
}

bool MainWindow::AwaitTransfer()
{
    m_hasTransferFailed = false;
    const auto isTransferring = [this] { return m_instance && m_instance->IsTransferring(); };
    const bool mayGoOn = Await([&]() -> QString {
        if (isTransferring())
            return "Values are still being read from the device or written to it. If you don't wait, this stops "
                   "halfway.";
        // A running procedure refuses to end, or ends with its window.
        const bool isBusy = GetProperty(Ui::Property::IsDeviceBusy) == Variant(Text(u"1"));
        return isBusy ? QString() : DescribeRestoring();
    });
    // `Await` also returns true when the user doesn't want to wait, and only then can a transfer
    // still be running.
    if (mayGoOn && isTransferring())
        m_instance->CancelTransfer();
    return mayGoOn && !m_hasTransferFailed; // the user must be able to read why
}

bool MainWindow::AwaitDevice()
{
    return Await([this]() -> QString {
        if (GetProperty(Ui::Property::IsWorking) == Variant(true))
            return "The driver is still working with the device. If you don't wait, the device may lack some of your "
                   "changes or stay in a test, and a report may be lost.";
        return DescribeRestoring();
    });
}

QString MainWindow::DescribeRestoring() const
{
    // Empty as well once the user has chosen not to wait, so that he isn't asked twice.
    if (m_hasLeftDevice || GetProperty(Ui::Property::MustRestoreDevice) != Variant(true))
        return {};
    return "A device has not answered after a test or a calibration. It may still be in its test mode, locked, or held "
           "at a fixed current, so that the valve doesn't follow the control loop.\n\n"
           "This ends as soon as the device is connected and answers. If you don't wait, use \"Restart device\" "
           "afterwards.";
}

// `describe` returns the reason for waiting, or an empty text as soon as there is none. It is
// asked again and again, so the reason may change meanwhile. Returns false only if the user
// cancels.
bool MainWindow::Await(const std::function<QString()>& describe)
{
    // Most work ends before the user could read about it.
    constexpr std::chrono::milliseconds interval(100);
    // Ten tries of 100 ms give the work about a second before a box appears. The condition never
    // holds, so each wait lasts its whole interval.
    for (int tries = 0; tries < 10 && !describe().isEmpty(); ++tries)
        Threading::Apartment::Current()->WaitUntil([] { return false; }, interval);
    const QString text = describe();
    if (text.isEmpty())
        return true;

    m_hasToldReason = true;
    auto box = std::make_unique<QMessageBox>(QMessageBox::Information, windowTitle(), text, QMessageBox::Cancel, this);
    box->addButton(QMessageBox::Ignore)->setText("Don't wait");
    for (QAbstractButton* const button : box->buttons())
        button->setIcon({});
    box->setDefaultButton(QMessageBox::Cancel);
    auto* const timer = new QTimer(box.get());
    // The timer belongs to the box and ends with it. `describe` can be held by reference, as this
    // method stays in `RunModal` while the box is open.
    connect(timer, &QTimer::timeout, box.get(), [&describe, shown = box.get()] {
        const QString next = describe();
        // Closes the box as if the user had pressed "Don't wait", so both ways go on below.
        if (next.isEmpty())
            shown->done(QMessageBox::Ignore);
        else
            shown->setText(next);
    });
    timer->start(interval);
    if (EventLoop::RunModal(std::move(box)) != QMessageBox::Ignore)
        return false;
    // A text that is still there means that the user gave up waiting. Only when it is the one
    // about restoring is this remembered for `DescribeRestoring`.
    const QString ignored = describe();
    m_hasLeftDevice = !ignored.isEmpty() && ignored == DescribeRestoring();
    return true;
}

bool MainWindow::MayIgnoreEntries(const QString& consequence)
{
    // Cancel is the default, so a hasty Enter key loses no entries.
    return !HasUnappliedChanges() || Ask("You have changed values and not applied them yet. " + consequence,
                                         QMessageBox::Ok | QMessageBox::Cancel, QMessageBox::Cancel) == QMessageBox::Ok;
}

// Without an instance the value stays empty. It then equals none of the values that callers
// compare it with, which spares them a check.
Variant MainWindow::GetProperty(std::u16string_view name) const
{
    Variant value;
    if (m_instance)
        ThrowIfFailed(m_instance->Get<IDTMBaseServices>()->GetProperty(name, &value));
    return value;
}

QMessageBox::StandardButton MainWindow::Ask(const QString& question, QMessageBox::StandardButtons buttons,
                                            QMessageBox::StandardButton defaultButton)
{
    m_hasToldReason = true;
    return AskUser(question, buttons, defaultButton, *this);
}

bool MainWindow::Print(const Text& functionCall)
{
    Text documentation;
    ThrowIfFailed(m_instance->Get<IDtmDocumentation>()->GetDocumentation(functionCall, &documentation));
    // No documentation is a failure, whereas a cancelled file dialog below counts as done.
    if (documentation.IsEmpty())
        return false;
    const std::filesystem::path file = AskForFile(this, QFileDialog::AcceptSave, {"PDF files", "pdf"});
    return file.empty() || SavePrintout(documentation, file);
}

bool MainWindow::OpenFirst()
{
    // Functions without an installed user interface are passed over. If none has one, the step
    // fails.
    for (const DeviceFunction& function : m_instance->GetFunctions()) {
        const Text functionCall = MakeFunctionCall(function.id);
        if (HostedControl::IsInstalled(*m_instance, functionCall))
            return Open(functionCall);
    }
    return false;
}

bool MainWindow::Open(const Text& functionCall)
{
    const Text invokeId = Format(u"%d", ++m_lastNumber);
    // Throws before anything is added, so a user interface that can't be opened leaves neither a
    // tab nor an entry.
    auto control = std::make_unique<HostedControl>(*m_instance, functionCall, invokeId, m_tabs);
    QWidget* const window = control->GetWindow();
    m_controls.push_back(std::move(control));
    const int tab = m_tabs->addTab(window, ToQt(FindName(*m_instance, functionCall)));
    m_tabs->setCurrentIndex(tab);
    window->setFocus();

    auto* const closeButton = new QToolButton; // the style's own is red
    closeButton->setText("\u00d7");
    closeButton->setToolTip("Close");
    closeButton->setAutoRaise(true);
    m_tabs->tabBar()->setTabButton(tab, QTabBar::RightSide, closeButton);
    // Holds the invoke id instead of the index, as indexes shift when another tab is closed.
    connect(closeButton, &QToolButton::clicked, this,
            [this, invokeId] { Run("Closing the user interface", [&] { return Close(invokeId); }); });
    return true;
}

bool MainWindow::Close(const Text& invokeId)
{
    const auto found =
        std::ranges::find(m_controls, invokeId, [](const auto& control) { return control->GetInvokeId(); });
    // A postponed request may arrive after the user has closed the tab himself.
    if (found == m_controls.end())
        return true;
    // Lets the `UserDialog` reaction bring this tab to the front while the control asks its
    // questions. Events run meanwhile, and `found` stays valid only because `Run` refuses other
    // steps.
    m_closingWindow = (*found)->GetWindow();
    const bool isReady = (*found)->PrepareToClose();
    m_closingWindow = nullptr;
    if (!isReady)
        return true; // the user goes on with it
    // The tab goes while the window still exists; erasing the control then lets the window delete
    // itself later.
    m_tabs->removeTab(m_tabs->indexOf((*found)->GetWindow()));
    m_controls.erase(found);
    return true;
}

bool MainWindow::CloseAll()
{
    while (!m_controls.empty()) {
        const std::size_t count = m_controls.size();
        Close(m_controls.back()->GetInvokeId());
        // `Close` returns true even if the user keeps the tab, so only the count tells. Without
        // this check the loop would not end.
        if (m_controls.size() == count)
            return false;
    }
    return true;
}

void MainWindow::closeEvent(QCloseEvent* event)
{
    // Every early return leaves the window open. Only a complete leave accepts the event.
    event->ignore();
    if (m_isBusy || EventLoop::IsWaiting())
        return;
    EnterTypedText(*this);
    // The user may refuse to close a user interface. An instance that can't be released doesn't keep the window open.
    const QString name = "Closing";
    const auto leave = [this] {
        if (!CloseAll() || !AwaitDevice())
            return false;
        DisconnectBeforeClosing();
        return true;
    };
    event->setAccepted(Run(name, [&] { return Leave(name, leave); }));
}

void MainWindow::ShowFunctions()
{
    // `actions()` returns a copy of the list, so removing from the toolbar doesn't disturb the
    // loop.
    for (QAction* const action : m_functions->actions()) {
        m_functions->removeAction(action);
        action->deleteLater(); // it may be the one that is running
    }
    if (!m_instance)
        return;
    for (const DeviceFunction& function : m_instance->GetFunctions()) {
        QAction* const action = m_functions->addAction(ToQt(function.name));
        action->setEnabled(
            function.isEnabled &&
            (!function.hasUserInterface || HostedControl::IsInstalled(*m_instance, MakeFunctionCall(function.id))));
        // Copies the function, as the action lives longer than this loop.
        connect(action, &QAction::triggered, this, [this, function] {
            Run("Opening " + ToQt(function.name), [&] {
                // From here on, `OnInvokedFunctionFinished` sees only complaints that came after
                // this start.
                m_complaints.clear();
                return function.hasUserInterface ? Open(MakeFunctionCall(function.id))
                                                 : !m_instance->BeginFunction(function.id).IsEmpty();
            });
        });
    }
}

bool MainWindow::ShowState()
{
    m_save->setEnabled(m_instance != nullptr);
    m_help->setEnabled(m_instance != nullptr);
    m_connection->setEnabled(m_instance != nullptr);
    m_connection->setText(IsConnected() ? "Disconnect" : "Connect");
    const bool isTransferring = m_instance && m_instance->IsTransferring();
    // A transfer needs a connection and no other transfer, so this group and "Cancel transfer" are
    // never enabled together.
    m_transfers->setEnabled(IsConnected() && !isTransferring);
    m_cancel->setEnabled(isTransferring);
    ShowFunctions();
    return true;
}

bool MainWindow::ShowHelp()
{
    constexpr std::int32_t contents = 0;
    VariantBool isShown = VARIANT_FALSE;
    ThrowIfFailed(m_instance->Get<IDTMBaseServices>()->SetProperty(Ui::Property::ShowHelp, contents, &isShown));
    // A driver that accepts the call but shows nothing makes the step fail, which gives the user a
    // note.
    return IsTrue(isShown);
}

void MainWindow::ShowBusy(bool isBusy)
{
    for (QAction* const menu : menuBar()->actions())
        menu->setEnabled(!isBusy);
    for (QToolBar* const toolbar : findChildren<QToolBar*>(Qt::FindDirectChildrenOnly))
        toolbar->setEnabled(!isBusy);
    if (isBusy)
        setCursor(Qt::WaitCursor);
    else
        unsetCursor();
    // A visible bar with a maximum shows the progress of a transfer and stays. This comes last,
    // because `EndProgress` reads from the function toolbar whether the window is busy.
    if (!m_progress->isVisible() || m_progress->maximum() == 0)
        EndProgress();
}

/// While the window is busy, a bar without a maximum shows that something still goes on.
void MainWindow::EndProgress()
{
    // With minimum and maximum both 0, Qt draws a bar that moves without a percentage.
    m_progress->setMaximum(0);
    m_progress->setVisible(!m_functions->isEnabled());
}

/// "Write to device" sounds like everything. After a positioner was replaced, the user would rely on its limits.
void MainWindow::NoteWhatWasWritten()
{
    // This runs inside a call of the instance, so an error while asking for the properties becomes
    // a note instead of reaching the caller.
    Try("Write to device", [this] {
        if (GetProperty(Ui::Property::HasTakenOverValues) == Variant(true))
            m_isFileOutdated = true;
        const QString names = ToQt(ToText(GetProperty(Ui::Property::DownloadedParameters)));
        ShowNote(names.isEmpty() ? "All settings of the device stay as they were."
                                 : "Written to the device: " + names + ". All its other settings stay as they were.");
        return true;
    });
}

void MainWindow::ShowNote(const QString& text)
{
    m_notes->appendPlainText(text);
    auto* const dock = static_cast<QDockWidget*>(m_notes->parentWidget());
    if (!dock->isVisible()) {
        // The dock appears with the first note, and again after the user has closed it. Its height
        // is set only then, so one that he has chosen stays while it is open.
        dock->show();
        resizeDocks({dock}, {110}, Qt::Vertical);
    }
    m_notes->moveCursor(QTextCursor::End);
}
