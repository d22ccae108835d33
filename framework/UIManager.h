#pragma once

#include "interfaces/ControlNotifier.h"
#include "interfaces/fdt/DtmActiveXControl.h"

#include <cstdint>
#include <memory>

class IContainerServices;
class IDTMNotification;

/// Knows the open user interfaces of an instance. Nobody else notifies them.
///
/// A control registers under its ProgID, or under one function of it: "ProgID.7=FunctionId". Any thread may notify. The
/// manager delivers the notifications on a thread of its own, one after the other.
class CUIManager : public IControlNotifier
{
public:
    explicit CUIManager(IDTMNotification& notification);
    ~CUIManager() override;

    /// Starts to deliver. Requests to close a control keep `container` alive until the frame has answered.
    void Initialize(std::weak_ptr<IContainerServices> container);
    /// Ends the delivery, and asks the frame to close the open controls. Controls may still unregister afterwards.
    ///
    /// Throws and changes nothing when it is called from within a delivery, which couldn't end then.
    void Shutdown();

    void RegisterControl(const Text& key, const Text& invokeId, IDtmActiveXControl* control);
    /// The letter case of the invoke id doesn't matter.
    void UnregisterControl(const Text& invokeId);
    bool IsControlRegistered(std::u16string_view progId, std::int32_t functionId) const;
    bool HasOpenControls() const;

    void NotifyControl(const Text& progId, UpdateCode code, const Text& text) override;
    void NotifyAllControls(UpdateCode code, const Text& text) override;

    /// Asks the frame to open the control of a function.
    bool OpenActiveXRequest(std::int32_t functionId) const;
    /// Asks the frame to close a control, on a thread of its own, so that the control's call can return first.
    bool CloseActiveXRequest(const Text& invokeId);

private:
    struct Members;
    std::shared_ptr<Members> m_members;
    IDTMNotification& m_notification;
};
