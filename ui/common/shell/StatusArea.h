#pragma once

#include "ui/common/shell/Strip.h"

#include <array>
#include <cstdint>
#include <string_view>

class IUIController;
class QLabel;
class QProgressBar;
class QTimer;

/// The state of the connection as the status area shows it. It follows from the state of the instance.
enum class ShownDeviceState : std::int32_t
{
    Connected = 0,
    Disconnected = 1,
    Connecting = 2,
    Disconnecting = 3,
    StandBy = 4,
    Disturbed = 5,
};

/// "Online" means connected, for example. Unknown names mean disconnected.
ShownDeviceState ShownDeviceStateOf(std::u16string_view dtmState);

/// The line at the bottom of the window: connection, data source, states, user, progress, and a free text.
class CStatusArea : public CStrip
{
public:
    /// Where the shown values come from.
    enum class DataSource
    {
        DataSet = 0,
        LockedDataSet = 1,
        Device = 2,
        LockedDevice = 3,
        Both = 4,
        BothLocked = 5,
    };

    /// The worst state of all views.
    enum class ViewsState
    {
        Insecure = 0,
        Invalid = 1,
        Modified = 2,
        None = 3,
    };

    CStatusArea(IUIController& controller, QWidget* parent);

    void SetText(std::u16string_view text);
    /// Clears the text after a few seconds, unless there is a new one by then.
    void ClearTextSoon();
    void SetDeviceState(ShownDeviceState state);
    void SetDataSource(DataSource source);
    void SetDataState(ViewsState state);
    /// "validModified", for example, means that the data set differs from the device.
    void SetDataSetStateByName(std::u16string_view name);
    /// Clears the state of the data set.
    void HideDataSetState();
    /// Each call changes the icon, so that it blinks.
    void SetCommunicating(bool isCommunicating);
    void SetDirectMode(bool isDirect);
    /// Shows one of the six NE 107 states. Other numbers clear the pane.
    void SetDiagnosisState(std::int32_t state);
    void EnableDiagnosisClick(bool enable);
    void SetUserLevelByName(std::u16string_view name);

    void ShowProgress(bool show);
    void SetProgressRange(std::int32_t low, std::int32_t high);
    void SetProgressPos(std::int32_t position);
    /// Moves the bar by so much, but not beyond its range. Returns the former position.
    std::int32_t DeltaProgressPos(std::int32_t delta);

protected:
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    enum PaneId
    {
        Connection,
        Communication,
        Source,
        DataSetState,
        WorstState,
        DirectMode,
        Diagnosis,
        UserLevel,
        Progress,
        FreeText,
        PaneCount,
    };

    struct Pane
    {
        QWidget* area;
        QLabel* icon;
        QLabel* text;
    };

    /// What a pane shows for a value.
    struct Content
    {
        std::int32_t icon;
        std::int32_t textId;
    };
    static constexpr std::int32_t Nothing = -1;

    /// Shows the text beside the icon if the pane has room, and otherwise as a tooltip.
    void Show(PaneId pane, Content content);
    template <std::size_t count>
    void Show(PaneId pane, const Content (&contents)[count], std::int32_t value);
    void UpdateDiagnosisCursor();

    IUIController& m_controller;
    std::array<Pane, PaneCount> m_panes;
    QProgressBar* m_progress;
    /// Keeps the communication icon for a moment, so that even short communication is visible.
    QTimer* m_endOfCommunication;
    QTimer* m_endOfText;
    std::int32_t m_communicationIcon = Nothing;
    std::int32_t m_diagnosisState = Nothing;
    bool m_isDiagnosisClickEnabled = true;
    bool m_showsDataSetState = true;
};
