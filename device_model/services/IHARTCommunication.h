#pragma once

#include "device_model/services/ICommandBasedCommunication.h"
#include "interfaces/HartAccess.h"

#include <string>
#include <vector>

/// Sends all HART commands to the positioner, except for its identification.
class IHARTCommunication : public ICommandBasedCommunication
{
public:
    /// Sends the command with the stored values, and stores the values that come back. While the device is busy, the
    /// command is repeated, and the status is that of the last answer. A response code doesn't throw, but is shown to
    /// the user. If another device has taken the place of the current one, this throws and sends it nothing.
    virtual CDataExchangeStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;
    /// Sends a command to whichever device is there, without repeating it. The caller checks the device and the answer,
    /// and reports failures himself. The number can't be higher than 255.
    virtual HartResponse ExecuteCommandWithResponse(const CCommandIdentifier& identifier) = 0;

    /// While it is on, the user gets no messages about response codes and lost answers, because the running method
    /// handles them. He still hears of a parameter that can't be read or written.
    virtual void SetMethodMode(bool isOn) = 0;
    /// While it is on, a command without an answer only throws, because the caller tells the user. Returns whether it
    /// was on before.
    virtual bool LeaveLostAnswersToCaller(bool isOn) = 0;
    /// Collects the reasons why something fails, instead of showing a message for each of them. Null ends this.
    virtual void CollectFailures(std::vector<std::u16string>* reasons) = 0;
    /// When it is on, the additional status is read whenever an answer says that there is some. It is on at first.
    virtual void SetAutoMoreStatus(bool isOn) = 0;
    virtual bool GetAutoMoreStatus() const = 0;
};
