#include "frame/window/MainWindow.h"

#include "frame/window/Printout.h"
#include "frame/window/UserMessage.h"
#include "interfaces/fdt/DtmDocumentation.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "platform/window/EventLoop.h"
#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"

#include <QActionGroup>
#include <QCloseEvent>
#include <QDockWidget>
#include <QFileDialog>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QScreen>
#include <QTabBar>
#include <QTabWidget>
#include <QToolBar>
#include <QToolButton>
#include <algorithm>
#include <utility>

namespace {

constexpr int mostNotes = 1000;

struct FileType
{
    QString name;
    QString suffix;
};

/// Asks the user for a file. Returns an empty path when he cancels.
std::filesystem::path AskForFile(QWidget* parent, QFileDialog::AcceptMode mode,
                                 const FileType& type = {"Instances", "instance"})
{
    auto dialog = std::make_unique<QFileDialog>(parent);
    dialog->setAcceptMode(mode);
    dialog->setFileMode(mode == QFileDialog::AcceptOpen ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
    dialog->setNameFilters({QString("%1 (*.%2)").arg(type.name, type.suffix), "All files (*)"});
    dialog->setDefaultSuffix(type.suffix);
    std::filesystem::path file;
    QObject::connect(dialog.get(), &QFileDialog::fileSelected,
                     [&](const QString& selected) { file = selected.toStdString(); });
    EventLoop::RunModal(std::move(dialog));
    return file;
}

/// Makes the field with the focus enter its typed text, as it does when the user leaves it.
void EnterTypedText(const QWidget& window)
{
    const QPointer field(window.focusWidget());
    if (!field)
        return;
    field->clearFocus();
    if (field)
        field->setFocus();
}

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
    auto* const corner = new QWidget; // keeps the place, as the menu bar doesn't notice when the progress appears
    corner->setFixedSize(m_progress->size());
    m_progress->setParent(corner);
    menuBar()->setCornerWidget(corner);

    AddActions();
    m_functions->setMovable(false);
    addToolBar(m_functions);
    ListenToInstance();
}

MainWindow::~MainWindow()
{
    // Releasing the instance takes a while. Requests that still arrive meanwhile must not run.
    m_isBusy = true;
    m_frame->reactions.clear();
    m_controls.clear();
    m_instance = nullptr;
}

void MainWindow::AddActions()
{
    QToolBar& device = *addToolBar("Device");
    QMenu& instanceMenu = *menuBar()->addMenu("&Instance");
    QMenu& deviceMenu = *menuBar()->addMenu("&Device");
    const auto add = [this](QMenu& menu, const QString& name, const Step& step) {
        QAction* const action = menu.addAction(name);
        connect(action, &QAction::triggered, this, [this, action, step] {
            EnterTypedText(*this);
            Run(action->text().remove("..."), step);
        });
        return action;
    };

    add(instanceMenu, "Load from file...", [this] { return LoadUserFile(); })->setShortcut(QKeySequence::Open);
    m_save = add(instanceMenu, "Save to file...", [this] { return SaveToUserFile(); });
    m_save->setShortcut(QKeySequence::Save);
    instanceMenu.addSeparator();
    instanceMenu.addAction(static_cast<QDockWidget*>(m_notes->parentWidget())->toggleViewAction());
    instanceMenu.addAction("Quit", QKeySequence::Quit, this, &QWidget::close);

    m_connection = add(deviceMenu, "Connect", [this] { return IsConnected() ? m_instance->Disconnect() : Connect(); });
    m_transfers->addAction(add(deviceMenu, "Read from device", [this] { return m_instance->BeginUpload(); }));
    m_transfers->addAction(add(deviceMenu, "Write to device", [this] { return m_instance->BeginDownload(); }));
    m_cancel = add(deviceMenu, "Cancel transfer", [this] {
        m_instance->CancelTransfer();
        return true;
    });
    device.addActions(deviceMenu.actions());
    device.addSeparator();
    device.setMovable(false);
}

void MainWindow::AddSwitch(const QString& menu, const QString& name, std::function<void(bool)> handler)
{
    const auto menus = menuBar()->findChildren<QMenu*>(Qt::FindDirectChildrenOnly);
    const auto found = std::ranges::find(menus, menu, &QMenu::title);
    QAction* const action = (found != menus.end() ? *found : menuBar()->addMenu(menu))->addAction(name);
    action->setCheckable(true);
    connect(action, &QAction::toggled, this, std::move(handler));
}

void MainWindow::ListenToInstance()
{
    auto& reactions = m_frame->reactions;
    const auto& arguments = m_frame->arguments;
    reactions["OnErrorMessage"] = [this, &arguments] { ShowNote(ToQt(arguments[1])); };
    reactions["OnProgress"] = [this, &arguments] {
        m_progress->setFormat(ToQt(arguments[1]) + " %p %");
        m_progress->setValue(ToQt(arguments[2]).toInt());
        m_progress->setVisible(arguments[3] == u"yes");
    };
    reactions["UserDialog"] = [this, &arguments] {
        m_hasShownDialog = true;
        if (m_closingWindow) // what it asks is about what it shows
            m_tabs->setCurrentWidget(m_closingWindow);
        const Fdt::DefaultButton answer = ShowUserMessage(arguments[1], this);
        m_frame->pressedButtons = {answer};
    };
    reactions["SaveRequest"] = [this, &arguments] {
        const Text systemTag = arguments[0]; // a copy, as the instance calls the frame while it is stored
        const bool isStored =
            SaveToFile(m_frame->instances.at(systemTag.ToString()), m_folder.Path() / ToUtf8(systemTag));
        m_frame->answers["SaveRequest"] = ToVariantBool(isStored);
    };
    reactions["OnPrint"] = [this, &arguments] {
        RunLater("Printing", [this, functionCall = arguments[1]] { return Print(functionCall); });
    };
    reactions["OnFunctionChanged"] = [this] { ShowStateLater(); };
    for (const char* const end : {"OnUploadFinished", "OnDownloadFinished"}) {
        reactions[end] = [this, &arguments] {
            if (m_instance)
                m_instance->OnTransferFinished(arguments[0]);
            ShowStateLater();
        };
    }
    reactions["OnInvokedFunctionFinished"] = [this, &arguments] {
        if (arguments[1] == u"no")
            ShowNote("The function has failed.");
    };
    reactions["OpenActiveXControlRequest"] = [this, &arguments] {
        RunLater("Opening the user interface", [this, functionCall = arguments[1]] { return Open(functionCall); });
    };
    reactions["CloseActiveXControlRequest"] = [this, &arguments] {
        RunLater("Closing the user interface", [this, invokeId = arguments[0]] { return Close(invokeId); });
    };
}

bool MainWindow::Run(const QString& name, const Step& step)
{
    if (m_isBusy)
        return false;
    m_isBusy = true;
    m_hasShownDialog = false;
    const bool hasSucceeded = Try(step);
    if (!hasSucceeded && !m_hasShownDialog)
        ShowNote(name + ": this was not done.");
    Try([this] { return ShowState(); });
    m_isBusy = false;
    for (std::function<void()>& function : std::exchange(m_postponed, {}))
        QMetaObject::invokeMethod(this, std::move(function), Qt::QueuedConnection);
    return hasSucceeded;
}

bool MainWindow::Try(const Step& step)
try {
    return step();
} catch (...) {
    ShowNote(ToQt(CaptureCurrentException().GetErrorText()));
    return false;
}

void MainWindow::RunLater(const QString& name, Step step)
{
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
    RunLater("Showing the state", [] { return true; });
}

bool MainWindow::Start()
{
    return Run("Creating the instance",
               [this] { return CreateInstance(nullptr) && Connect() && m_instance->Upload() && OpenFirst(); });
}

bool MainWindow::CreateInstance(IStream* stored)
{
    const auto dtm = ClassRegistry::Instance().CreateInstance<IDtm>(m_driver);
    auto created = std::make_unique<Instance>(m_frame, dtm, Format(u"DEVICE%d", ++m_lastNumber));
    const bool isReady = stored ? created->Load(*stored)
                                : created->StartNew() && created->SetDeviceType(created->GetDeviceTypes().at(0));
    if (!isReady || !created->Configure() || !Release())
        return false;
    VariantBool isEnabled = VARIANT_FALSE;
    dtm->PrivateDialogEnabled(VARIANT_TRUE, &isEnabled);
    m_instance = std::move(created);
    return true;
}

bool MainWindow::Release()
{
    if (!m_instance)
        return true;
    if (!CloseAll() || !m_instance->Release())
        return false;
    m_instance = nullptr;
    return true;
}

bool MainWindow::Connect()
{
    return m_instance->Connect(m_channel.Get());
}

bool MainWindow::SaveToUserFile()
{
    const std::filesystem::path file = AskForFile(this, QFileDialog::AcceptSave);
    return file.empty() || SaveToFile(m_instance->Get<IUnknown>(), file);
}

bool MainWindow::LoadUserFile()
{
    const std::filesystem::path file = AskForFile(this, QFileDialog::AcceptOpen);
    if (file.empty())
        return true;
    const bool wasConnected = IsConnected();
    return CreateInstance(OpenFileStream(PathText(file), FileStreamMode::Read).Get()) && (!wasConnected || Connect()) &&
           OpenFirst();
}

bool MainWindow::Print(const Text& functionCall)
{
    Text documentation;
    ThrowIfFailed(m_instance->Get<IDtmDocumentation>()->GetDocumentation(functionCall, &documentation));
    if (documentation.IsEmpty())
        return false;
    const std::filesystem::path file = AskForFile(this, QFileDialog::AcceptSave, {"PDF files", "pdf"});
    return file.empty() || SavePrintout(documentation, file);
}

bool MainWindow::OpenFirst()
{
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
    connect(closeButton, &QToolButton::clicked, this,
            [this, invokeId] { Run("Closing the user interface", [&] { return Close(invokeId); }); });
    return true;
}

bool MainWindow::Close(const Text& invokeId)
{
    const auto found =
        std::ranges::find(m_controls, invokeId, [](const auto& control) { return control->GetInvokeId(); });
    if (found == m_controls.end())
        return true;
    m_closingWindow = (*found)->GetWindow();
    const bool isReady = (*found)->PrepareToClose();
    m_closingWindow = nullptr;
    if (!isReady)
        return true; // the user goes on with it
    m_tabs->removeTab(m_tabs->indexOf((*found)->GetWindow()));
    m_controls.erase(found);
    return true;
}

bool MainWindow::CloseAll()
{
    while (!m_controls.empty()) {
        const std::size_t count = m_controls.size();
        Close(m_controls.back()->GetInvokeId());
        if (m_controls.size() == count)
            return false;
    }
    return true;
}

void MainWindow::closeEvent(QCloseEvent* event)
{
    // The user may refuse to close a user interface. An instance that can't be released doesn't keep the window open.
    const bool isClosed =
        !m_isBusy && (!m_instance || Run("Closing", [this] { return CloseAll(); })) && m_controls.empty();
    event->setAccepted(isClosed);
}

void MainWindow::ShowFunctions()
{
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
        connect(action, &QAction::triggered, this, [this, function] {
            Run("Opening " + ToQt(function.name), [&] {
                return function.hasUserInterface ? Open(MakeFunctionCall(function.id))
                                                 : !m_instance->BeginFunction(function.id).IsEmpty();
            });
        });
    }
}

bool MainWindow::ShowState()
{
    m_save->setEnabled(m_instance != nullptr);
    m_connection->setEnabled(m_instance != nullptr);
    m_connection->setText(IsConnected() ? "Disconnect" : "Connect");
    const bool isTransferring = m_instance && m_instance->IsTransferring();
    m_transfers->setEnabled(IsConnected() && !isTransferring);
    m_cancel->setEnabled(isTransferring);
    ShowFunctions();
    return true;
}

void MainWindow::ShowNote(const QString& text)
{
    m_notes->appendPlainText(text);
    auto* const dock = static_cast<QDockWidget*>(m_notes->parentWidget());
    if (!dock->isVisible()) {
        dock->show();
        resizeDocks({dock}, {110}, Qt::Vertical);
    }
    m_notes->moveCursor(QTextCursor::End);
}
