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

/// What a page says to the user: a language text, or a text as it stands.
///
/// "%{0}" in it is the value of the first parameter of the list, "%{name}" that of a local variable of the run.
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
    /// The values on the page are read again each second.
    On,
};

/// The functions with which methods are written: pages for the user, waits and values. An exception ends the method
/// early; see MethodExceptions.h.
///
/// It belongs to one method. Everything runs on the method's thread except `Cancel` and `HandleResponse`.
class CBuiltInLibraryBase
{
public:
    CBuiltInLibraryBase(IMethod& method, CHARTMethodEnvironment& environment);

    CHARTMethodEnvironment& GetEnvironment() { return m_environment; }

    // Pages. The user can cancel the method on each that has such a button.

    /// Waits until the user has read it.
    void Acknowledge(const MethodMessage& message);
    /// The method goes on while the user reads it.
    void PutMessage(const MethodMessage& message);
    /// Returns the position of the option that the user has chosen. The options are one text: "Yes;No".
    std::size_t SelectFromList(const MethodMessage& prompt, std::u16string_view options);
    /// Lets the user edit a parameter. Returns false when the new value was refused; the old one then stays.
    bool GetDevVarValue(const MethodMessage& prompt, std::int32_t parameterId);
    /// Returns the position of the button that the user has pressed. The buttons are one text, as the options are.
    std::size_t MenuDisplay(std::int32_t menuId, std::u16string_view buttons, MenuRefresh refresh);

    // Waits. All end at once when the instance is closed.

    void Delay(std::chrono::seconds duration, const MethodMessage& message);
    void DelayWithoutCancel(std::chrono::seconds duration, const MethodMessage& message);
    /// The last message stays on the page.
    void DelayTime(std::chrono::seconds duration) { Delay(duration, std::u16string(m_message)); }
    /// Without a page.
    void Sleep(std::chrono::milliseconds duration);
    /// For methods without pages: throws when the user has cancelled, or the instance is closed.
    void ThrowIfCancelled();

    // Values

    IVirtualMemory& GetDataSet() const { return *m_dataSet; }
    /// The local variables of the run.
    CMethodVariableVM& GetLocalVariables() { return *m_localVariables; }
    /// What the user has entered or the method has assigned.
    double GetValue(std::int32_t parameterId) const;
    /// The value that was read from the device.
    double GetDeviceValue(std::int32_t parameterId) const;
    /// Stores a number, so that the next command carries it. An integer type cuts off the fraction, and the high bits
    /// for which it has no room.
    void ValueAssign(std::int32_t parameterId, double value);
    /// The same with a text.
    void ValueAssign(std::int32_t parameterId, std::u16string_view text);

    // The end

    /// Runs the given method when this one ends early.
    void AddAbortMethod(std::int32_t methodId);
    [[noreturn]] static void method_abort();
    /// Ends the method after the user has read why.
    [[noreturn]] void AbortWith(const MethodMessage& message);
    /// For messages that must reach the user even when no page can be shown.
    void ReportError(const MethodMessage& message);

    // For the method itself

    /// The data set is the active one.
    void BeginRun(IVirtualMemory& dataSet);
    /// Forgets a cancel that came after the last run had ended.
    void ForgetCancel() { m_isCancelled.Reset(); }

    // For other threads. Without a waiting page they do nothing, except that a cancel ends the next one.

    void Cancel() { m_isCancelled.Set(); }
    /// Throws when the text is no answer. The page then keeps waiting.
    void HandleResponse(std::u16string_view response);

protected:
    /// A page with the method's title.
    CMethodPage CreatePage() const;
    /// Shows the page until the user has answered it.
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

    void SendPage(const CMethodPage& page);
    /// Nothing when the time was up.
    std::optional<Xml::Document> WaitForAnswer(std::chrono::milliseconds timeout = Forever);
    std::optional<Xml::Document> TakeAnswer();

    /// Inserts the values that the text names.
    std::u16string ExpandMessage(const MethodMessage& message) const;
    std::u16string GetReferredValue(std::u16string_view reference, std::span<const std::int32_t> parameterIds) const;

    IMethod& m_method;
    CHARTMethodEnvironment& m_environment;
    IVirtualMemory* m_dataSet = nullptr;
    std::optional<CMethodVariableVM> m_localVariables;
    /// Of the page that was put up last, until the user is asked something.
    std::u16string m_message;

    Threading::CEvent m_isCancelled{Threading::CEvent::Mode::AutoReset};
    Threading::CEvent m_isAnswered{Threading::CEvent::Mode::AutoReset};
    Threading::CCriticalSection m_lock;
    // Under the lock
    bool m_isPageOpen = false;
    std::optional<Xml::Document> m_answer;
};
