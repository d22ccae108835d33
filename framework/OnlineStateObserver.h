#pragma once

#include "framework/StateObserver.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/FdtInterfaceAccess.h"

/// Tells the frame and the user interfaces how the connection to the device stands.
class COnlineStateObserver : public IStateObserver
{
public:
    COnlineStateObserver(const IDTMStatus& status, IFdtInterfaceAccess& frame, IControlNotifier& controls);

    void OnStateChanged(DtmState from, DtmState to, const Text& note) override;

private:
    void UseIDtmEvents(DtmState from, DtmState to);
    void UseIDtmEvents2(DtmState from, DtmState to, const Text& note);

    const IDTMStatus& m_status;
    IFdtInterfaceAccess& m_frame;
    IControlNotifier& m_controls;
};
