#include "device_model/methods/BuiltInLibraryBase.h"

#include "device_model/EnumParameter.h"
#include "device_model/ICommonServices.h"
#include "device_model/INameLookup.h"
#include "device_model/IParameters.h"
#include "device_model/methods/IMethod.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodPage.h"
#include "device_model/methods/MethodStore.h"
#include "device_model/services/IHARTCommunication.h"
#include "device_model/ui/IMenuBuilder.h"
#include "device_model/ui/IUIService.h"
#include "device_model/ui/MenuNode.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Wait.h"
#include "runtime/Conversions.h"
#include "runtime/StaticData.h"
#include "runtime/Translator.h"
#include "runtime/XMLLoader.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr std::chrono::seconds tick = 1s;

/// Cuts off the fraction. Returns 0 for numbers that don't fit into 64 bits, and for not-a-number.
std::uint64_t Truncate(double value)
{
    constexpr double limit = 9223372036854775808.0; // 2 to the power of 63
    return std::abs(value) < limit ? static_cast<std::uint64_t>(static_cast<std::int64_t>(value)) : 0;
}

} // namespace

/// Lets the page accept answers until the end of the scope.
class CBuiltInLibraryBase::OpenPage
{
public:
    /// The user may answer before the wait begins, so the page must be open before it is sent.
    OpenPage(CBuiltInLibraryBase& library, const CMethodPage& page) : m_library(library)
    {
        {
            const CAutoLock lock(m_library.m_lock);
            m_library.m_answer.reset();
            m_library.m_isAnswered.Reset();
            m_library.m_isPageOpen = true;
        }
        m_library.SendPage(page);
    }
    ~OpenPage()
    {
        const CAutoLock lock(m_library.m_lock);
        m_library.m_isPageOpen = false;
    }
    OpenPage(const OpenPage&) = delete;
    OpenPage& operator=(const OpenPage&) = delete;

private:
    CBuiltInLibraryBase& m_library;
};

CBuiltInLibraryBase::CBuiltInLibraryBase(IMethod& method, CHARTMethodEnvironment& environment)
    : m_method(method), m_environment(environment)
{
}

void CBuiltInLibraryBase::BeginRun(IVirtualMemory& dataSet)
{
    m_dataSet = &dataSet;
    m_message.clear();
    m_localVariables.emplace(m_environment.services, u"MethodLocalVariables");
}

void CBuiltInLibraryBase::Acknowledge(const MethodMessage& message)
{
    CMethodPage page = CreatePage();
    page.AddText(ExpandMessage(message), {.width = 600, .lineHeight = 16});
    page.AddOkButton(3);
    page.AddCancelButton(4);
    Ask(page);
}

void CBuiltInLibraryBase::PutMessage(const MethodMessage& message)
{
    CMethodPage page = CreatePage();
    m_message = ExpandMessage(message);
    page.AddText(m_message, {.width = 400});
    page.GetLayout().SetGroupType(1);
    SendPage(page);
}

std::size_t CBuiltInLibraryBase::SelectFromList(const MethodMessage& prompt, std::u16string_view options)
{
    CMethodPage page = CreatePage();
    page.AddChoice(ExpandMessage(prompt), options);
    page.AddOkButton(3);
    page.AddCancelButton(4);
    const Xml::Node value = Ask(page).SelectSingleNode(u"//Value/@value");
    return CConversions::to_ulong(value ? value.Value() : u"");
}

bool CBuiltInLibraryBase::GetDevVarValue(const MethodMessage& prompt, std::int32_t parameterId)
{
    CPrimitiveParameter& parameter = GetDataSet().GetPrimitiveParameter(parameterId);
    CMethodPage page = CreatePage();
    page.AddParameter(ExpandMessage(prompt), parameter);
    page.AddOkButton(4);
    page.AddCancelButton(5);
    const Xml::Node value = Ask(page).SelectSingleNode(u"//Response/Value/@value");
    const bool isAccepted = value && !parameter.SetFromEngineeringValue(value.Value());
    // An edit that stayed open would be written with the next "Apply" of the user.
    if (isAccepted) {
        parameter.GetValueWrapper().CommitEdit();
    } else {
        parameter.ForgetRefusedText();
        parameter.GetValueWrapper().EditBytes(parameter.GetValueWrapper().GetBytes(ImageView::Stored));
        parameter.GetValueWrapper().DropEdit();
    }
    return isAccepted;
}

std::size_t CBuiltInLibraryBase::MenuDisplay(std::int32_t menuId, std::u16string_view buttons, MenuRefresh refresh)
{
    const std::u16string name = m_environment.services.GetNameLookup().GetNameForID(menuId);
    const MenuNode* const menu = m_environment.menus.FindMenuByName(UserRoles::All, m_method.GetControlKey(), name);
    if (!menu)
        throw std::runtime_error("Menu item not found!");

    CMethodPage page(GetLanguageText(m_method.GetLabel()), menuId);
    m_environment.menus.BuildContainerViewXml(*menu, GetDataSet(),
                                              page.GetDocument().SelectSingleNode(u"//ApplicationArea"));
    CTranslator::TranslateAttributeValues(page.GetDocument());
    const std::vector<std::u16string_view> tags = SplitList(buttons);
    std::uint32_t controlId = 2;
    for (const std::u16string_view tag : tags)
        page.AddButton(controlId++, tag, tag);
    if (tags.empty())
        page.AddOkButton(controlId);

    const OpenPage openPage(*this, page);
    std::optional<Xml::Document> answer;
    while (!(answer = WaitForAnswer(refresh == MenuRefresh::On ? tick : Forever)))
        RefreshMenu(*menu);

    const Xml::Node clicked = answer->SelectSingleNode(u"//@clicked");
    const auto pressed = std::ranges::find(tags, clicked ? clicked.Value() : u"");
    return pressed == tags.end() ? 0 : pressed - tags.begin();
}

void CBuiltInLibraryBase::RefreshMenu(const MenuNode& menu)
{
    for (const MenuItemInfo& item : menu.items) {
        if (item.kind != MenuItemKind::Parameter)
            continue;
        m_environment.communication.ReadParameter(item.id);
        m_environment.controls.NotifyControl(
            m_method.GetControlKey(), UpdateCode::MethodMenu,
            m_environment.userInterfaces.GetParameterDescription(DataSetId::Online, item.id));
    }
}

void CBuiltInLibraryBase::Delay(std::chrono::seconds duration, const MethodMessage& message)
{
    ShowDelay(duration, message, CanCancel::Yes);
}

void CBuiltInLibraryBase::DelayWithoutCancel(std::chrono::seconds duration, const MethodMessage& message)
{
    ShowDelay(duration, message, CanCancel::No);
}

void CBuiltInLibraryBase::ShowDelay(std::chrono::seconds duration, const MethodMessage& message, CanCancel canCancel)
{
    const std::u16string words = ExpandMessage(message);
    const auto getText = [&](std::chrono::seconds remaining) {
        return Format(u"%s\nDelay for %d s", words, remaining.count());
    };
    CMethodPage page = CreatePage();
    page.AddText(getText(duration), {.width = 400, .lineHeight = 20});
    if (canCancel == CanCancel::Yes)
        page.AddCancelButton(5);

    const OpenPage openPage(*this, page);
    for (std::chrono::seconds remaining = duration; remaining > 0s; remaining -= tick) {
        if (remaining != duration) {
            page.SetText(getText(remaining));
            SendPage(page);
        }
        Sleep(tick);
        TakeAnswer();
    }
}

void CBuiltInLibraryBase::Sleep(std::chrono::milliseconds duration)
{
    if (WaitForHandlePumping(m_environment.closing, duration))
        throw cancel_exception();
}

void CBuiltInLibraryBase::ThrowIfCancelled()
{
    if (IsCancelled() || m_environment.closing.TryTake())
        throw cancel_exception();
}

Xml::Document CBuiltInLibraryBase::Ask(const CMethodPage& page)
{
    const OpenPage openPage(*this, page);
    return *WaitForAnswer();
}

std::optional<Xml::Document> CBuiltInLibraryBase::WaitForAnswer(std::chrono::milliseconds timeout)
{
    m_message.clear();
    const Threading::IdleTime idleTime;
    const auto signal = WaitWithMessagePump({&m_isAnswered, &m_isCancelled, &m_environment.closing}, timeout);
    if (signal && signal != 0)
        throw cancel_exception();
    return TakeAnswer();
}

std::optional<Xml::Document> CBuiltInLibraryBase::TakeAnswer()
{
    const CAutoLock lock(m_lock);
    const std::optional<Xml::Document> answer = std::exchange(m_answer, std::nullopt);
    if (answer) {
        const Xml::Node clicked = answer->SelectSingleNode(u"//@clicked");
        if (clicked && clicked.Value() == u"cancel")
            throw cancel_exception();
    }
    return answer;
}

void CBuiltInLibraryBase::HandleResponse(std::u16string_view response)
{
    const Xml::Document answer = GetXMLLoader().LoadFromString(response);
    const CAutoLock lock(m_lock);
    if (!m_isPageOpen)
        return;
    m_answer = answer;
    m_isAnswered.Set();
}

CMethodPage CBuiltInLibraryBase::CreatePage() const
{
    return CMethodPage(GetLanguageText(m_method.GetLabel()));
}

void CBuiltInLibraryBase::SendPage(const CMethodPage& page)
{
    if (IsCancelled())
        return; // Another window may be there by now, and would take the page for that of its own method.
    const std::u16string controlKey = m_method.GetControlKey();
    if (controlKey.empty())
        m_environment.controls.NotifyAllControls(UpdateCode::MethodPage, page.GetXml());
    else
        m_environment.controls.NotifyControl(controlKey, UpdateCode::MethodPage, page.GetXml());
}

std::u16string CBuiltInLibraryBase::ExpandMessage(const MethodMessage& message) const
{
    std::u16string expanded;
    std::u16string_view rest = message.text;
    for (;;) {
        const std::size_t percent = rest.find(u'%');
        const std::size_t begin = rest.find(u'{', percent);
        const std::size_t end = rest.find(u'}', begin);
        if (end == rest.npos)
            return expanded.append(rest);

        // There may be a format between the last "%" and the brace. It is ignored.
        const std::size_t lastPercent = rest.rfind(u'%', begin);
        expanded.append(rest.substr(0, lastPercent));
        expanded.append(GetReferredValue(rest.substr(begin + 1, end - begin - 1), message.parameterIds));
        rest.remove_prefix(end + 1);
    }
}

std::u16string CBuiltInLibraryBase::GetReferredValue(std::u16string_view reference,
                                                     std::span<const std::int32_t> parameterIds) const
{
    if (const auto position = ParseNumber<std::uint32_t>(reference)) {
        const CPrimitiveParameter* const parameter = position.value < parameterIds.size()
                                                         ? m_environment.parameters.GetVirtualMemory(DataSetId::Online)
                                                               .FindPrimitiveParameter(parameterIds[position.value])
                                                         : nullptr;
        if (!parameter)
            throw invalid_message_exception();
        return IsEnumeration(parameter->GetTypeCode())
                   ? GetLanguageText(static_cast<const CEnumParameter&>(*parameter).GetCurrentValueDescription())
                         .ToString()
                   : parameter->GetEngineeringValue();
    }

    const CPrimitiveParameter* const variable = m_localVariables->GetPrimitiveVariable(reference);
    if (!variable)
        throw invalid_message_exception();
    return variable->GetEngineeringValue();
}

double CBuiltInLibraryBase::GetValue(std::int32_t parameterId) const
{
    return GetDataSet().GetNumericParameter(parameterId).GetValueWrapper().GetDouble();
}

double CBuiltInLibraryBase::GetDeviceValue(std::int32_t parameterId) const
{
    return GetDataSet().GetNumericParameter(parameterId).GetValueWrapper().GetDouble(ImageView::Stored);
}

void CBuiltInLibraryBase::ValueAssign(std::int32_t parameterId, double value)
{
    CValueWrapper& wrapper = GetDataSet().GetNumericParameter(parameterId).GetValueWrapper();
    if (wrapper.GetType().valueClass == ValueClass::Floating) {
        wrapper.StoreNumber(value);
    } else {
        ValueBytes bytes(wrapper.GetSize());
        WriteInteger(Truncate(value), bytes);
        wrapper.StoreBytes(bytes);
    }
}

void CBuiltInLibraryBase::ValueAssign(std::int32_t parameterId, std::u16string_view text)
{
    CPrimitiveParameter& parameter = GetDataSet().GetPrimitiveParameter(parameterId);
    parameter.SetFromEngineeringValue(text);
    parameter.GetValueWrapper().CommitEdit();
}

void CBuiltInLibraryBase::MarkAsRead(std::int32_t parameterId)
{
    GetDataSet().SetParameterRawValue(parameterId, GetDataSet().GetPrimitiveParameter(parameterId).GetRawValue());
}

void CBuiltInLibraryBase::ForgetResult(std::int32_t parameterId)
{
    GetDataSet().GetPrimitiveParameter(parameterId).InvalidateValue();
    GetDataSet().Notify(UpdateCode::ValueRefreshed, parameterId);
}

void CBuiltInLibraryBase::AddAbortMethod(std::int32_t methodId)
{
    if (IMethod* const method = m_environment.methods.GetMethod(methodId))
        m_method.AddAbortMethod(*method);
}

void CBuiltInLibraryBase::method_abort()
{
    throw method_abort_exception();
}

void CBuiltInLibraryBase::AbortWith(const MethodMessage& message)
{
    Acknowledge(message);
    method_abort();
}

void CBuiltInLibraryBase::ReportError(const MethodMessage& message)
{
    m_environment.notification.SignalError(message.text);
}
