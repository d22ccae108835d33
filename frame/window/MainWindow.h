#pragma once

#include "frame/window/HostedControl.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/com/Variant.h"

#include <QMainWindow>
#include <QMessageBox>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class QActionGroup;
class QPlainTextEdit;
class QProgressBar;
class QTabWidget;
class QToolBar;

/// Plays an engineering tool for one device. It connects the instance, transfers values, saves the instance, and shows
/// its user interfaces on tabs.
class MainWindow : public QMainWindow
{
public:
    /// `driver` is the driver's class id, and `channel` leads to the device.
    MainWindow(const Guid& driver, ComPtr<IFdtCommunication> channel);
    ~MainWindow() override;

    /// Creates the instance, connects it, and opens its first function. Returns false when there is none.
    bool Start();

    /// Adds a menu entry that can be checked. `handler` gets its new state.
    void AddSwitch(const QString& menu, const QString& name, std::function<void(bool)> handler);

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    using Step = std::function<bool()>;

    void ListenToInstance();
    void AddActions();
    /// Runs what the user has chosen, and blocks all other commands meanwhile. If it fails, shows a note, unless the
    /// user already knows why.
    bool Run(const QString& name, const Step& step);
    /// Runs a step. If it throws, tells the user why, as Qt's event loop can't handle exceptions.
    bool Try(const QString& name, const Step& step);
    /// Runs what the instance has asked for, once its call has returned and nothing else is running.
    void RunLater(const QString& name, Step step);
    void ShowStateLater();

    /// Replaces the current instance by a new one, or by that of a file.
    bool CreateInstance(const std::filesystem::path& file = {});
    bool Connect();
    /// Ends the connection and shows what the driver says about it. A note would vanish with the window.
    void DisconnectBeforeClosing();
    bool IsConnected() const { return m_instance && m_instance->IsConnected(); }
    bool SaveToUserFile();
    bool LoadUserFile();
    /// Returns whether the instance stores values that neither a file nor the device has.
    bool HasUnsavedPlan() const;
    /// Offers to save what would be lost without the instance. Returns false when the user wants to keep it.
    bool MayGiveUpInstance();
    /// Returns false when the user cancels, or the instance could not be saved.
    bool OfferToSave(const QString& question);

    // These wait for what must end before the instance may go. They return false when the user wants to keep it.

    /// Waits for what goes on beside the user interfaces. Cancels a transfer if the user doesn't wait for its end.
    bool AwaitTransfer();
    /// Waits for what the closed user interfaces have left to do.
    bool AwaitDevice();
    /// Returns an empty text when no device has to be taken out of a test, or the user has decided to leave it there.
    QString DescribeRestoring() const;
    /// Waits until `describe`, which tells the user what is going on, returns an empty text. The user can go on at
    /// once, or cancel. Returns false when he cancels.
    bool Await(const std::function<QString()>& describe);

    /// Offers to save the instance before the step, which gives it up.
    bool Leave(const QString& name, const Step& step);
    /// Warns the user when he has changed stored values and not applied them. Returns whether to go on.
    bool MayIgnoreEntries(const QString& consequence);
    bool HasUnappliedChanges() const { return GetProperty(Ui::Property::HasUnappliedChanges) == Variant(true); }
    Variant GetProperty(std::u16string_view name) const;
    QMessageBox::StandardButton Ask(const QString& question, QMessageBox::StandardButtons buttons,
                                    QMessageBox::StandardButton defaultButton);
    bool Release();
    /// Prints to a PDF file that the user chooses.
    bool Print(const Text& functionCall);

    bool Open(const Text& functionCall);
    /// Opens the first function that has a user interface. Returns false when there is none.
    bool OpenFirst();
    bool Close(const Text& invokeId);
    bool CloseAll();

    void ShowFunctions();
    bool ShowState();
    bool ShowHelp();
    /// Shows that the window ignores the user for a while.
    void ShowBusy(bool isBusy);
    void EndProgress();
    void ShowNote(const QString& text);
    void NoteWhatWasWritten();

    const Guid m_driver;
    const ComPtr<IFdtCommunication> m_channel;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    std::unique_ptr<Instance> m_instance;
    /// The instance was saved here or comes from here. The path is empty when it is new.
    std::filesystem::path m_file;
    /// Tells whether the user has changed stored values since, or has read them from the device. What was only written
    /// to the device is no loss.
    bool m_isFileOutdated = false;
    /// This is the instance as it is in a file, or as it was when it held the same values as the device.
    std::string m_safeImage;
    std::vector<std::unique_ptr<HostedControl>> m_controls;
    int m_lastNumber = 0;
    bool m_isBusy = false;
    bool m_hasToldReason = false;
    /// Holds what the driver has reported since the last function or the disconnection began.
    QStringList m_complaints;
    bool m_isClosing = false;
    bool m_hasTransferFailed = false;
    /// The user doesn't wait for a device that must be taken out of a test.
    bool m_hasLeftDevice = false;
    QWidget* m_closingWindow = nullptr;
    std::vector<std::function<void()>> m_postponed;

    QTabWidget* const m_tabs;
    QToolBar* const m_functions;
    QProgressBar* const m_progress;
    QPlainTextEdit* const m_notes;
    /// These actions begin a transfer.
    QActionGroup* const m_transfers;
    QAction* m_cancel = nullptr;
    QAction* m_connection = nullptr;
    QAction* m_save = nullptr;
    QAction* m_help = nullptr;
};
