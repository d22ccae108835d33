#include "frame/UserInterface.h"

#include "interfaces/DTMBaseServices.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UpdateUI.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "interfaces/fdt/DtmActiveXInformation.h"
#include "platform/com/ComObject.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "platform/xml/Document.h"

#include <algorithm>
#include <functional>

/// Notes what the instance says.
class UserInterface::Control : public ComObject<IDtmActiveXControl, IUpdateUI>
{
public:
    struct Note
    {
        UpdateCode code;
        Text text;
        friend bool operator==(const Note&, const Note&) = default;
    };
    std::vector<Note> notes;

    std::ptrdiff_t Count(UpdateCode code) const { return std::ranges::count(notes, code, &Note::code); }

    /// False when no news come for long.
    bool WaitUntil(const std::function<bool()>& condition)
    {
        while (!condition()) {
            if (!WaitForHandlePumping(m_hasNews, std::chrono::seconds(30)))
                return false;
        }
        return true;
    }

    HRESULT Update(UpdateCode code, const Text& text) override
    {
        notes.push_back({code, text});
        m_hasNews.Set();
        return S_OK;
    }
    HRESULT Init(const Text&, const Text&, IDtm*, VariantBool*) override { return E_NOTIMPL; }
    HRESULT PrepareToRelease(VariantBool*) override { return E_NOTIMPL; }

private:
    Threading::CEvent m_hasNews{Threading::CEvent::Mode::AutoReset};
};

UserInterface::UserInterface(const Instance& instance, std::int32_t functionId)
    : m_services(instance.Get<IDTMBaseServices>())
    , m_parameters(instance.Get<IParameterAccess>())
    , m_control(MakeCom<Control>())
    , m_functionId(functionId)
    , m_invokeId(Format(u"Function%d", functionId))
{
    const Text functionCall = Format(u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
                                     u"xmlns:func=\"x-schema:DTMFunctionsSchema.xml\">"
                                     u"<FDTFunctionCall func:functionId=\"%d\"/></FDT>",
                                     functionId);
    ThrowIfFailed(instance.Get<IDtmActiveXInformation>()->GetActiveXProgId(functionCall, &m_progId));
    ThrowIfFailed(m_parameters->GetFunctionId(functionCall, &m_dataSet));
    VariantBool isRegistered = VARIANT_FALSE;
    ThrowIfFailed(
        m_services->RegisterActiveXControl(m_progId, m_invokeId, m_control.Get(), VARIANT_FALSE, &isRegistered));
}

UserInterface::~UserInterface()
{
    VariantBool isDone = VARIANT_FALSE;
    m_services->UnregisterActiveXControl(m_invokeId, VARIANT_FALSE, &isDone);
}

bool UserInterface::CheckDevice()
{
    VariantBool isAccepted = VARIANT_FALSE;
    m_parameters->ManageEditSession(m_dataSet, EditSessionAction::CheckConsistency, {}, &isAccepted);
    if (!IsTrue(isAccepted))
        return false;
    // The check of another device ends with its identity.
    const auto hasHeard = [&](UpdateCode code, const Text& text) {
        return std::ranges::count(m_control->notes, Control::Note{code, text}) > 0;
    };
    m_control->WaitUntil([&] {
        return m_control->Count(UpdateCode::ConsistencyCheckFinished) > 0 ||
               hasHeard(UpdateCode::IdentityCheckFinished, u"2");
    });
    return hasHeard(UpdateCode::ConsistencyCheckFinished, u"success");
}

std::vector<ShownValue> UserInterface::GetPage(std::u16string_view title) const
{
    Text text;
    ThrowIfFailed(m_parameters->GetLayoutDescription(m_progId, m_dataSet, &text));
    const Xml::Document layout = Xml::Parse(text).document;
    const auto entries = layout.SelectNodes(u"//Entry");
    const auto entry = std::ranges::find(entries, title, [](const auto& page) { return page.GetAttribute(u"label"); });
    if (entry == entries.end())
        return {};

    const auto viewId = ParseNumber<std::int32_t>(entry->GetAttribute(u"assignedApplicationViewId")).value;
    ThrowIfFailed(m_parameters->GetViewDataByViewId(m_progId, m_dataSet, viewId, &text));
    const Xml::Document data = Xml::Parse(text).document;
    std::vector<ShownValue> values;
    for (const Xml::Node& control : data.SelectNodes(u"//ControlData")) {
        const auto id = ParseNumber<std::int32_t>(control.GetAttribute(u"parameterID"));
        // Several controls may show different bits of the same one.
        if (id && std::ranges::find(values, id.value, &ShownValue::parameterId) == values.end()) {
            values.push_back({id.value, std::u16string(control.GetAttribute(u"label")),
                              std::u16string(control.GetAttribute(u"value")),
                              std::u16string(control.GetAttribute(u"unit"))});
        }
    }
    return values;
}

std::vector<ShownValue> UserInterface::ReadPage(std::u16string_view title)
{
    m_control->notes.clear();
    std::vector<Control::Note> expected;
    for (const ShownValue& shown : GetPage(title)) {
        VariantBool isAccepted = VARIANT_FALSE;
        m_parameters->RequestParameterRead(m_dataSet, m_invokeId, shown.parameterId, VARIANT_FALSE, &isAccepted);
        // The others come with these.
        if (IsTrue(isAccepted))
            expected.push_back({UpdateCode::ValueInvalidated, Format(u"%d", shown.parameterId)});
    }
    const bool isRead = m_control->WaitUntil([&] {
        return std::ranges::all_of(expected,
                                   [&](const auto& note) { return std::ranges::count(m_control->notes, note) > 0; });
    });
    return isRead ? GetPage(title) : std::vector<ShownValue>();
}

Text UserInterface::SetValue(std::int32_t parameterId, const Text& value)
{
    Text refusal;
    ThrowIfFailed(m_parameters->SetParameterValue(m_dataSet, parameterId, value, &refusal));
    return refusal;
}

bool UserInterface::Apply()
{
    m_control->notes.clear();
    VariantBool unused = VARIANT_FALSE;
    if (Failed(m_parameters->ManageEditSession(m_dataSet, EditSessionAction::Commit, {}, &unused)))
        return false;
    if (m_functionId != OnlineFunction)
        return true;

    const auto& notes = m_control->notes;
    m_control->WaitUntil([&] { return m_control->Count(UpdateCode::WritingFinished) > 0; });
    const auto start = std::ranges::find(notes, UpdateCode::WritingStarted, &Control::Note::code);
    return start != notes.end() &&
           ParseNumber<std::ptrdiff_t>(start->text).value == m_control->Count(UpdateCode::WritingProgress);
}
