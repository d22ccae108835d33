#pragma once

#include "frame/window/HostedControl.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "platform/files/ScratchFolder.h"

#include <QMainWindow>
#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

class QActionGroup;
class QPlainTextEdit;
class QProgressBar;
class QTabWidget;
class QToolBar;

/// An engineering tool for one device: it connects its instance, moves values to and fro, stores it, and shows the user
/// interfaces of its functions, a tab each.
class MainWindow : public QMainWindow
{
public:
    /// The class is that of the driver. The channel leads to the device.
    MainWindow(const Guid& driver, ComPtr<IFdtCommunication> channel);
    ~MainWindow() override;

    /// Creates the instance, connects it, and opens its first function. Returns false when there is none.
    bool Start();

    /// Runs after the user has pressed the entry, with its new state.
    void AddSwitch(const QString& menu, const QString& name, std::function<void(bool)> handler);

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    using Step = std::function<bool()>;

    void ListenToInstance();
    void AddActions();
    /// Does what the user has chosen. A failure is noted, unless a dialog has told the user why. Meanwhile nothing else
    /// can be chosen.
    bool Run(const QString& name, const Step& step);
    /// Errors end here: Qt's event loop takes none.
    bool Try(const Step& step);
    /// What the instance asks for. It is done once the instance has its answer, and nothing else is going on.
    void RunLater(const QString& name, Step step);

    /// Takes the place of the present one.
    bool CreateInstance(IStream* stored);
    bool Connect();
    bool Disconnect();
    bool SaveToUserFile();
    bool LoadUserFile();
    bool Release();
    /// As a PDF file that the user names.
    bool Print(const Text& functionCall);

    bool Open(const Text& functionCall);
    /// Returns false when no function has a user interface.
    bool OpenFirst();
    bool Close(const Text& invokeId);
    bool CloseAll();

    void ShowFunctions();
    bool ShowState();
    void ShowNote(const QString& text);

    const Guid m_driver;
    const ComPtr<IFdtCommunication> m_channel;
    const ScratchFolder m_folder;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    std::unique_ptr<Instance> m_instance;
    std::vector<std::unique_ptr<HostedControl>> m_controls;
    int m_lastNumber = 0;
    bool m_isConnected = false;
    bool m_isBusy = false;
    bool m_hasShownDialog = false;
    QWidget* m_closingWindow = nullptr;
    std::vector<std::function<void()>> m_postponed;

    QTabWidget* const m_tabs;
    QToolBar* const m_functions;
    QProgressBar* const m_progress;
    QPlainTextEdit* const m_notes;
    /// Those that need the device.
    QActionGroup* const m_deviceActions;
    QAction* m_connection = nullptr;
};
