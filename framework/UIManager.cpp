/*
 * Keeps the list of open controls and passes update notes to them through one worker queue. A
 * control is registered in the GIT, and the queue carries only its cookie. Notes are pushed while
 * the list's lock is held, so a control that has left the list gets no new ones; unregistering
 * then drops the waiting notes and waits for a running delivery before it revokes the cookie.
 * Shutdown stops the queue, asks the container to close what is open and waits briefly for the
 * list to become empty.
 */
#include "framework/UIManager.h"

#include "framework/FunctionManager.h"
#include "interfaces/ContainerServices.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "runtime/GIT.h"
#include "runtime/InvokeDecoupler.h"
#include "runtime/Logger.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/WorkerQueue.h"

#include <algorithm>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

namespace {

constexpr auto closingTime = std::chrono::milliseconds(100);
constexpr std::u16string_view functionKeyEnd = u"=FunctionId";

struct RegisteredControl
{
    Text key;
    Text invokeId;
    InterfaceCookie cookie = 0;

    /// Returns whether the control is the one that was asked for. Without a function id, that is the one that has
    /// registered under its ProgID alone.
    bool IsFor(std::u16string_view progId, std::optional<std::int32_t> functionId) const
    {
        // The key "Prog.7=FunctionId" matches only "Prog" together with the id 7. A key without
        // this ending is compared with the ProgID alone, so "Prog" also answers a query for
        // function 7.
        if (!CStringUtilities::EndsWith(key, functionKeyEnd))
            return key == progId;
        return functionId && key == Format(u"%s.%d%s", progId, *functionId, functionKeyEnd);
    }
};

struct Notification
{
    InterfaceCookie control = 0;
    UpdateNote note;
};

using NotificationQueue = Threading::CWorkerQueue<Notification>;

void Deliver(const Notification& notification)
{
    const auto control = GetGIT().GetInterface<IDtmActiveXControl>(notification.control);
    // A control that doesn't offer IUpdateUI is skipped without an error.
    if (const auto userInterface = control.Query<IUpdateUI>())
        userInterface->Update(notification.note.code, notification.note.text);
}

} // namespace

// The state is shared so that the destructor can hand it to a thread that outlives the manager.
struct CUIManager::Members
{
    std::weak_ptr<IContainerServices> container;

    // Guards the list and the shutdown flag. The event is also changed under it, so that it agrees
    // with the list.
    mutable std::mutex lock;
    std::vector<RegisteredControl> controls;
    bool isShuttingDown = false;
    Threading::CEvent areAllClosed{Threading::CEvent::Mode::ManualReset, true};

    NotificationQueue queue;

    // Call this with the lock held. The pointer leads into the vector and is valid only until the
    // list changes.
    const RegisteredControl* Find(std::u16string_view progId, std::optional<std::int32_t> functionId) const
    {
        const auto control = std::ranges::find_if(
            controls, [&](const RegisteredControl& candidate) { return candidate.IsFor(progId, functionId); });
        return control == controls.end() ? nullptr : &*control;
    }

    void Push(const RegisteredControl& control, UpdateCode code, const Text& text)
    {
        // Two notes become one only when they are for the same control and Merge accepts them.
        queue.PushOrMerge(std::make_unique<Notification>(Notification{control.cookie, {code, text}}),
                          [](Notification& waiting, const Notification& next) {
                              return waiting.control == next.control && Merge(waiting.note, next.note);
                          });
    }
};

CUIManager::CUIManager(IDTMNotification& notification)
    : m_members(std::make_shared<Members>()), m_notification(notification)
{
}

CUIManager::~CUIManager()
{
    try {
        m_members->queue.Stop(NotificationQueue::Pending::Remove);
    } catch (...) {
        // This call is part of a delivery, which can't end before this call returns. So another thread waits for the
        // delivery.
        CInvokeDecoupler::StartDecoupledThread(
            [members = std::move(m_members)] { members->queue.Stop(NotificationQueue::Pending::Remove); });
    }
}

void CUIManager::Initialize(std::weak_ptr<IContainerServices> container)
{
    m_members->container = std::move(container);
    m_members->queue.Start(Deliver);
}

void CUIManager::Shutdown()
{
    // This comes first because it throws within a delivery. The shutdown flag is still false then,
    // so a later call can do the whole work.
    m_members->queue.Stop(NotificationQueue::Pending::Remove);

    // The ids are copied so that the lock is free during the requests. The frame may unregister a
    // control from within one, which takes the same lock.
    std::vector<Text> invokeIds;
    {
        const std::lock_guard lock(m_members->lock);
        // A second call ends here, so the frame gets the requests only once.
        if (std::exchange(m_members->isShuttingDown, true))
            return;
        for (const RegisteredControl& control : m_members->controls)
            invokeIds.push_back(control.invokeId);
    }
    if (invokeIds.empty()) {
        GetLogger().Log(LogLevel::LibraryTrace, {}, SourceLocation(u"CUIManager::CloseAll"),
                        u"No ActiveX control is left open!");
        return;
    }
    if (const auto container = m_members->container.lock()) {
        for (const Text& invokeId : invokeIds)
            container->CloseActiveXRequest(invokeId);
        // Gives the controls up to 100 ms. The outcome isn't checked, since a control may still
        // unregister later.
        WaitForHandlePumping(m_members->areAllClosed, closingTime);
    }
}

void CUIManager::RegisterControl(const Text& key, const Text& invokeId, IDtmActiveXControl* control)
{
    // The cookie must exist before the entry is in the list, because a note for it can be queued
    // from then on.
    const InterfaceCookie cookie = GetGIT().RegisterInterface(control);
    {
        const std::lock_guard lock(m_members->lock);
        m_members->controls.push_back({key, invokeId, cookie});
        m_members->areAllClosed.Reset();
    }
    // Sent after the lock is released, so that a listener can ask for the registered controls
    // without a deadlock.
    m_notification.SignalFunctionChanged();
}

void CUIManager::UnregisterControl(const Text& invokeId)
{
    RegisteredControl closed;
    bool isLast = false;
    bool isShuttingDown = false;
    {
        const std::lock_guard lock(m_members->lock);
        auto& controls = m_members->controls;
        const auto control = std::ranges::find_if(controls, [&](const RegisteredControl& candidate) {
            return CStringUtilities::AreEqual(candidate.invokeId, invokeId, true);
        });
        // An unknown id, or one that was already unregistered, changes nothing and sends no
        // signal.
        if (control == controls.end())
            return;
        // The cookie and the id, in the letter case of its registration, are still needed after
        // the entry is erased.
        closed = std::move(*control);
        controls.erase(control);
        isLast = controls.empty();
        if (isLast)
            m_members->areAllClosed.Set();
        isShuttingDown = m_members->isShuttingDown;
    }

    auto& queue = m_members->queue;
    queue.RemoveIf([&](const Notification& notification) { return isLast || notification.control == closed.cookie; });
    // Waits until a delivery to the control has ended.
    queue.Pause(NotificationQueue::PauseMode::WaitForWorker);
    // Deliver looks the control up by this cookie, so it is revoked only while the worker is
    // paused.
    GetGIT().RevokeInterface(closed.cookie);
    queue.Resume();

    m_notification.SignalApplicationClosed(closed.invokeId);
    GetLogger().Log(LogLevel::LibraryTrace, {}, SourceLocation(u"CUIManager::DestroyControl"), u"ActiveX is released");
    if (!isShuttingDown)
        m_notification.SignalFunctionChanged();
}

bool CUIManager::IsControlRegistered(std::u16string_view progId, std::int32_t functionId) const
{
    const std::lock_guard lock(m_members->lock);
    return m_members->Find(progId, functionId) != nullptr;
}

bool CUIManager::HasOpenControls() const
{
    const std::lock_guard lock(m_members->lock);
    return !m_members->controls.empty();
}

void CUIManager::NotifyControl(const Text& progId, UpdateCode code, const Text& text)
{
    // Held until the note is queued. Otherwise the control could unregister between the search and
    // the push, and its note would carry a revoked cookie.
    const std::lock_guard lock(m_members->lock);
    // Only a control under the bare ProgID is found here. Controls of a single function are
    // reached through NotifyAllControls.
    if (const RegisteredControl* control = m_members->Find(progId, std::nullopt))
        m_members->Push(*control, code, text);
}

void CUIManager::NotifyAllControls(UpdateCode code, const Text& text)
{
    const std::lock_guard lock(m_members->lock);
    for (const RegisteredControl& control : m_members->controls)
        m_members->Push(control, code, text);
}

bool CUIManager::OpenActiveXRequest(std::int32_t functionId) const
{
    const auto container = m_members->container.lock();
    return container && container->OpenActiveXRequest(CFunctionManager::BuildFunctionCall(functionId));
}

bool CUIManager::CloseActiveXRequest(const Text& invokeId)
{
    auto container = m_members->container.lock();
    // The thread owns the container and a copy of the id, so both outlast this call. The result
    // comes from starting the thread, not from the frame's answer.
    return container && CInvokeDecoupler::StartDecoupledThread(
                            [container = std::move(container), invokeId] { container->CloseActiveXRequest(invokeId); });
}
