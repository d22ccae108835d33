#pragma once

#include "ui/common/views/ApplicationViewBase.h"
#include "ui/compare/GraphFiles.h"
#include "ui/compare/GraphView.h"

class ChoiceList;
class CoreAccess;
class CUIController;
class Dispatcher;
class PushButton;
class QGroupBox;
class QLabel;

namespace Compare {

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
    /// Asks the user about a curve that isn't saved. Closing also ends a running test, so it must not wait then.
    bool MayClose() const { return m_isTestRunning || MayDropCurve(); }

    bool OnNotification(UpdateCode code, const std::u16string& text) override;

private:
    PushButton* AddButton(const QString& label, int left, void (CMainView::*action)());
    /// Runs the action as an event, so that notifications from the core wait until it has ended.
    void Handle(void (CMainView::*action)());
    void OnTestTypeChanged();
    void StartTest();
    /// Returns whether the test can start with the shown settings. Tells the user why not.
    bool IsReadyToStart() const;
    /// Returns a line for each setting that the core has refused.
    std::u16string ListRefusedSettings() const;
    void OnTestEnded();
    /// Shows an axis or a sample of the running test.
    void ShowResponse(UpdateCode code, const std::u16string& text);
    void SaveBaseline();
    void SaveCurrent();
    void PrintReport();

    /// Returns what the core has of the results of the last test.
    CGraphView::Results ReadResults() const;
    /// Adds the graph's results to the report, as the window shows them.
    void AddResults(Xml::Node& report, std::u16string_view elementName, const CGraphView& graph) const;

    /// Returns the folder for the graphs of the connected valve.
    std::filesystem::path GetFolderOfValve() const;
    /// The file is that of the valve to which the current graph belongs.
    std::filesystem::path GetFile(GraphKind kind) const;
    /// Shows the saved graphs of the test and the connected valve.
    void LoadGraphs();
    void LoadGraph(GraphKind kind);
    /// Shows the graphs of another valve as soon as the current one is saved.
    void FollowValve();
    void ShowHeading(GraphKind kind, std::u16string_view remark = {});
    /// Returns whether the current graph may be saved. Tells the user why not, or asks him about an existing file.
    bool MaySave(const std::filesystem::path& file, std::u16string_view kind) const;
    /// Returns whether the current graph is saved, or the user doesn't need it.
    bool MayDropCurve() const;
    std::u16string GetText(std::u16string_view key) const;
    void Tell(std::u16string_view title, std::u16string_view text) const;
    /// Returns whether the user has answered "Yes". Throws a `ComError` when he has closed the window instead.
    bool Ask(std::u16string_view title, std::u16string_view question) const;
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
    /// The test that the window shows.
    const TestType* m_test = testTypes;
    bool m_isOnline = false;
    bool m_isTestRunning = false;
};

} // namespace Compare
