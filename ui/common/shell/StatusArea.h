#pragma once

#include "interfaces/UpdateUI.h"

#include <QWidget>
#include <cstdint>
#include <string_view>

class IUIController;

/// The connection, as the status area shows it; the state of the instance says which.
enum class ShownDeviceState : std::int32_t
{
    Connected = 0,
    Disconnected = 1,
    Connecting = 2,
    Disconnecting = 3,
    StandBy = 4,
    Disturbed = 5,
};

/// "Online" is connected, for example; a name that is not known is disconnected.
ShownDeviceState ShownDeviceStateOf(std::u16string_view dtmState);

/// The line at the very bottom: connection, data source, states, user, progress, and a free text.
class CStatusArea : public QWidget
{
public:
    /// What the pages show.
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

    /// Takes what it shows from a `DTMInfo` note; ignores all other notifications.
    void UpdateUI(UpdateCode code, const std::u16string& text);

    void SetText(std::u16string_view text);
    void SetDeviceState(ShownDeviceState state);
    void SetDataSource(DataSource source);
    void SetDataState(ViewsState state);
    void SetDataSetStateByName(std::u16string_view name);
    /// From now on notes don't change what is said of the data set.
    void HideDataSetState();
    /// Each call blinks.
    void SetCommunicating(bool isCommunicating);
    void SetDirectMode(bool isDirect);
    void SetDiagnosisState(std::int32_t state);
    void EnableDiagnosisClick(bool enable);
    void SetUserLevelByName(std::u16string_view name);

    void ShowProgress(bool show);
    void SetProgressRange(std::int32_t low, std::int32_t high);
    void SetProgressPos(std::int32_t position);
};
