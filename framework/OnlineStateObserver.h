#pragma once

#include "framework/StateObserver.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/FdtInterfaceAccess.h"
#include "runtime/SourceLocation.h"

#include <string>

/// Tells the frame and the user interfaces about the state of the connection to the device.
class COnlineStateObserver : public IStateObserver
{
public:
    COnlineStateObserver(const IDTMStatus& status, IFdtInterfaceAccess& frame, IControlNotifier& controls);

    void OnStateChanged(DtmState from, DtmState to, const Text& note) override;

private:
    template <typename Interface, typename Call>
    void Send(const SourceLocation& location, const Call& call);
    void UseIDtmEvents(DtmState from, DtmState to);
    void UseIDtmEvents2(DtmState from, DtmState to, const Text& note);
    std::u16string MakeTransitionDocument(DtmState from, DtmState to, const Text& note) const;

    const IDTMStatus& m_status;
    IFdtInterfaceAccess& m_frame;
    IControlNotifier& m_controls;
};
