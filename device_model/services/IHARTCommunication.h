#pragma once

#include "device_model/services/ICommandBasedCommunication.h"
#include "interfaces/HartAccess.h"

#include <string>
#include <vector>

/// Sends all HART commands to the positioner, except for its identification.
class IHARTCommunication : public ICommandBasedCommunication
{
public:
    /// Sends the command with the stored values and stores those that come back. While the device is busy, the command
    /// is repeated; the status is that of the last answer. A response code is no failure, and is shown to the user.
    virtual CDataExchangeStatus ExecuteCommand(const CCommandIdentifier& identifier) = 0;
    /// Exchanges one command up to 255, for callers that check the answer and report failures themselves.
    virtual HartResponse ExecuteCommandWithResponse(const CCommandIdentifier& identifier) = 0;

    /// While it is on, the user hears nothing of response codes and failures, because the running method handles them.
    virtual void SetMethodMode(bool isOn) = 0;
    /// Collects the reasons why the device refuses commands, in place of a message for each of them. Null ends it.
    virtual void CollectRefusals(std::vector<std::u16string>* reasons) = 0;
    /// Whether the additional status is read when an answer says that there is some. It is on at first.
    virtual void SetAutoMoreStatus(bool isOn) = 0;
    virtual bool GetAutoMoreStatus() const = 0;
};
