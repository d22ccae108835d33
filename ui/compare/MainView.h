#pragma once

#include "ui/common/views/ApplicationViewBase.h"
#include "ui/compare/GraphFiles.h"

class ChoiceList;
class CoreAccess;
class CUIController;
class Dispatcher;
class PushButton;
class QGroupBox;
class QLabel;

namespace Compare {

class CGraphView;

/// The page of the compare control. It shows the baseline above the valve's current response, and the test beside them.
class CMainView : public CApplicationViewBase
{
public:
    CMainView(CUIController& controller, const CoreAccess& core);

    /// Enables what needs the device only while it is connected.
    void EnableControls(bool isOnline);
    /// Shows the current values of the test's parameters.
    void RequestViewData();
    void ShowTestParameters();

    bool OnNotification(UpdateCode code, const std::u16string& text) override;

private:
    PushButton* AddButton(const QString& label, int left, void (CMainView::*action)());
    /// Runs the action as an event, so that notifications from the core wait until it has ended.
    void Handle(void (CMainView::*action)());
    void OnTestTypeChanged();
    void StartTest();
    void OnTestEnded();
    /// Shows an axis or a sample of the running test.
    void ShowResponse(UpdateCode code, const std::u16string& text);
    void SaveBaseline();
    void SaveCurrent();
    void PrintReport();

    /// Returns the chosen test.
    const TestType& GetTest() const;
    std::filesystem::path GetFile(GraphKind kind) const;
    void LoadGraphs();
    void LoadGraph(GraphKind kind);
    /// Returns whether the current graph may be saved. Tells the user why not, or asks him about an existing file.
    bool MaySave(const std::filesystem::path& file, std::u16string_view kind) const;
    /// Returns whether the current graph was saved. Tells the user about a failure.
    bool SaveGraph(const std::filesystem::path& file);

    Dispatcher& m_dispatcher;
    const CoreAccess& m_core;
    QLabel* m_baselineLabel;
    QLabel* m_currentLabel;
    CGraphView* m_baseline;
    CGraphView* m_current;
    ChoiceList* m_testTypes;
    QGroupBox* m_parameters;
    PushButton* m_start;
    PushButton* m_saveBaseline;
    PushButton* m_saveCurrent;
    PushButton* m_print;
    bool m_isOnline = false;
    bool m_isTestRunning = false;
    /// The folder with the graphs of the current or last connected valve.
    std::u16string m_folder;
};

} // namespace Compare
