#pragma once

#include "device_model/methods/HARTMethodEnvironment.h"
#include "device_model/methods/MethodVariableVM.h"
#include "platform/threads/Clock.h"
#include "platform/threads/CriticalSection.h"
#include "platform/threads/Event.h"
#include "platform/xml/Document.h"
#include "runtime/LanguageSupport.h"

#include <chrono>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

class CMethodPage;
class IMethod;
class IVirtualMemory;
struct MenuNode;

/// Holds a message for the user, either a language text or any other text.
///
/// In the text, "%{0}" stands for the value of the first parameter in the list, and "%{name}" for that of a local
/// variable.
struct MethodMessage
{
    MethodMessage(TextKey key, std::span<const std::int32_t> ids = {}) : text(GetLanguageText(key)), parameterIds(ids)
    {
    }
    template <std::convertible_to<std::u16string_view> Words>
    MethodMessage(const Words& words, std::span<const std::int32_t> ids = {})
        : text(std::u16string_view(words)), parameterIds(ids)
    {
    }

    Text text;
    std::span<const std::int32_t> parameterIds;
};

enum class MenuRefresh : bool
{
    Off,
    /// Reads the values on the page again each second.
    On,
};

/// Offers the functions with which methods are written: pages for the user, waits and values. An exception ends the
/// method early; see MethodExceptions.h.
///
/// Each method has a library of its own. Only the method's thread may use it, except for `Cancel` and `HandleResponse`.
class CBuiltInLibraryBase
{
public:
    CBuiltInLibraryBase(IMethod& method, CHARTMethodEnvironment& environment);

    CHARTMethodEnvironment& GetEnvironment() { return m_environment; }

    // Pages. The user can cancel the method on every page with a cancel button.

    /// Shows the message until the user has confirmed it.
    void Acknowledge(const MethodMessage& message);
    /// Shows the message while the method goes on.
    void PutMessage(const MethodMessage& message);
    /// Returns the position of the option that the user has chosen. Separate the options with semicolons: "Yes;No".
    std::size_t SelectFromList(const MethodMessage& prompt, std::u16string_view options);
    /// Lets the user edit a parameter, and stores the new value so that the next command carries it. If the value is
    /// refused, the old one stays, and the result is false.
    bool GetDevVarValue(const MethodMessage& prompt, std::int32_t parameterId);
    /// Shows the page of a menu, and returns the position of the button that the user has pressed. Separate the buttons
    /// with semicolons.
    std::size_t MenuDisplay(std::int32_t menuId, std::u16string_view buttons, MenuRefresh refresh);

    // Waits. They all end at once when the instance is closed.

    void Delay(std::chrono::seconds duration, const MethodMessage& message);
    void DelayWithoutCancel(std::chrono::seconds duration, const MethodMessage& message);
    /// Shows the last message of `PutMessage` during the delay.
    void DelayTime(std::chrono::seconds duration) { Delay(duration, std::u16string(m_message)); }
    /// Waits without a page.
    void Sleep(std::chrono::milliseconds duration);
    /// Throws when the user has cancelled, or the instance is closed. Methods without pages need it. Others
    /// call it before the device begins something.
    void ThrowIfCancelled();

    // Values

    IVirtualMemory& GetDataSet() const { return *m_dataSet; }
    /// Returns the local variables of this run.
    CMethodVariableVM& GetLocalVariables() { return *m_localVariables; }
    /// Returns the value that the user has entered or the method has assigned.
    double GetValue(std::int32_t parameterId) const;
    /// Returns the stored value, which is the device's unless it was changed here.
    double GetDeviceValue(std::int32_t parameterId) const;
    /// Stores a number, so that the next command carries it. For an integer type, the fraction is cut off, and so are
    /// high bits that don't fit.
    void ValueAssign(std::int32_t parameterId, double value);
    /// Stores a text in the same way.
    void ValueAssign(std::int32_t parameterId, std::u16string_view text);
    /// Stores what the method has worked out from the device's values. It then counts as read from the device.
    template <typename Value>
    void StoreResult(std::int32_t parameterId, const Value& value)
    {
        ValueAssign(parameterId, value);
        MarkAsRead(parameterId);
    }
    /// Call it before you work out a new result, so that nobody takes the old one for it.
    void ForgetResult(std::int32_t parameterId);

    // End of the method

    /// Runs the given method when this one ends early.
    void AddAbortMethod(std::int32_t methodId);
    [[noreturn]] static void method_abort();
    /// Shows the message, and ends the method when the user has confirmed it.
    [[noreturn]] void AbortWith(const MethodMessage& message);
    /// Reports an error to the frame. This reaches the user even when no page can be shown.
    void ReportError(const MethodMessage& message);

    // Functions for the class of the method

    /// Starts a run that works on this data set.
    void BeginRun(IVirtualMemory& dataSet);
    /// Forgets the cancel of the former run.
    void ForgetCancel() { m_isCancelled.Reset(); }
    bool IsCancelled() { return m_isCancelled.TryTake(); }

    // Functions for other threads. When no page is waiting, a response is ignored.

    /// From then on, no page is shown, and none waits for an answer.
    void Cancel() { m_isCancelled.Set(); }
    /// Takes the user's answer to a page. Throws when the text can't be read, and then the page keeps waiting.
    void HandleResponse(std::u16string_view response);

protected:
    /// Creates a page with the method's title.
    CMethodPage CreatePage() const;
    /// Shows the page and returns the user's answer.
    Xml::Document Ask(const CMethodPage& page);

private:
    class OpenPage;

    enum class CanCancel : bool
    {
        No,
        Yes,
    };

    void ShowDelay(std::chrono::seconds duration, const MethodMessage& message, CanCancel canCancel);
    void RefreshMenu(const MenuNode& menu);
    void MarkAsRead(std::int32_t parameterId);

    void SendPage(const CMethodPage& page);
    /// Returns nothing when the time is up.
    std::optional<Xml::Document> WaitForAnswer(std::chrono::milliseconds timeout = Forever);
    std::optional<Xml::Document> TakeAnswer();

    /// Replaces the references in the text by their values.
    std::u16string ExpandMessage(const MethodMessage& message) const;
    std::u16string GetReferredValue(std::u16string_view reference, std::span<const std::int32_t> parameterIds) const;

    IMethod& m_method;
    CHARTMethodEnvironment& m_environment;
    IVirtualMemory* m_dataSet = nullptr;
    std::optional<CMethodVariableVM> m_localVariables;
    /// This is the last message of `PutMessage`. It is cleared when a page waits for the user.
    std::u16string m_message;

    Threading::CEvent m_isCancelled{Threading::CEvent::Mode::ManualReset};
    Threading::CEvent m_isAnswered{Threading::CEvent::Mode::AutoReset};
    Threading::CCriticalSection m_lock;
    // The lock protects these.
    bool m_isPageOpen = false;
    std::optional<Xml::Document> m_answer;
};
