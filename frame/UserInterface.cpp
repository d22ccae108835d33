#include "frame/UserInterface.h"

#include "frame/MethodPage.h"
#include "frame/ServeUntil.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UpdateUI.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "interfaces/fdt/DtmActiveXInformation.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/com/ComObject.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <functional>
#include <set>
#include <utility>

namespace {

void AddPages(const Xml::Node& parent, std::u16string_view path, std::vector<PageLink>& pages)
{
    for (const Xml::Node& entry : parent.SelectNodes(u"Entry")) {
        const auto viewId = ParseNumber<std::int32_t>(entry.GetAttribute(u"assignedApplicationViewId")).value;
        const std::u16string entryPath = std::u16string(path).append(entry.GetAttribute(u"label"));
        pages.push_back({viewId, entryPath});
        AddPages(entry, entryPath + u"/", pages);
    }
}

} // namespace

/// Records the notifications of the instance.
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

    /// Returns false when no notification arrives within `LongestWait`.
    bool WaitUntil(const std::function<bool()>& condition)
    {
        while (!condition()) {
            if (!ServeUntil([this] { return std::exchange(m_hasNews, false); }))
                return false;
        }
        return true;
    }

    HRESULT Update(UpdateCode code, const Text& text) override
    {
        notes.push_back({code, text});
        m_hasNews = true;
        return S_OK;
    }
    HRESULT Init(const Text&, const Text&, IDtm*, VariantBool*) override { return E_NOTIMPL; }
    HRESULT PrepareToRelease(VariantBool*) override { return E_NOTIMPL; }

private:
    bool m_hasNews = false;
};

UserInterface::UserInterface(const Instance& instance, std::int32_t functionId)
    : m_services(instance.Get<IDTMBaseServices>())
    , m_parameters(instance.Get<IParameterAccess>())
    , m_methods(instance.Get<IMethodInteraction>())
    , m_control(MakeCom<Control>())
    , m_functionId(functionId)
    , m_invokeId(Format(u"Function%d", functionId))
{
    const Text functionCall = MakeFunctionCall(functionId);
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
    const auto get = [this](std::u16string_view property) {
        Variant value;
        ThrowIfFailed(m_services->GetProperty(property, &value));
        return value;
    };
    const auto isNeeded = [&](std::u16string_view property) { return get(property) == Variant(Text(u"1")); };
    const auto isReady = [&] {
        return !isNeeded(Ui::Property::IsIdentityCheckNeeded) && !isNeeded(Ui::Property::IsConsistencyUploadNeeded);
    };
    if (isReady())
        return true;
    const bool areValuesKnown = !isNeeded(Ui::Property::IsConsistencyUploadNeeded);
    m_control->notes.clear();
    VariantBool isAccepted = VARIANT_FALSE;
    m_parameters->ManageEditSession(m_dataSet, EditSessionAction::CheckConsistency, {}, &isAccepted);
    if (!IsTrue(isAccepted))
        return false;
    // The values are read only if another device answers, so no notification tells the end for sure.
    if (areValuesKnown)
        return ServeUntil([this] { return !IsWorking(); }) && isReady();
    // If it is the wrong device, the check ends after the identification.
    const auto hasHeard = [&](UpdateCode code, const Text& text) {
        return std::ranges::count(m_control->notes, Control::Note{code, text}) > 0;
    };
    m_control->WaitUntil([&] {
        return m_control->Count(UpdateCode::ConsistencyCheckFinished) > 0 ||
               hasHeard(UpdateCode::IdentityCheckFinished, u"2");
    });
    return hasHeard(UpdateCode::ConsistencyCheckFinished, u"success");
}

std::vector<PageLink> UserInterface::GetPages() const
{
    Text layout;
    ThrowIfFailed(m_parameters->GetLayoutDescription(m_progId, m_dataSet, &layout));
    std::vector<PageLink> pages;
    AddPages(Xml::Parse(layout).document.SelectSingleNode(u"//NavigationArea"), std::u16string(GetName()) + u"/",
             pages);
    return pages;
}

std::vector<PageLink> UserInterface::FindPages(std::u16string_view name) const
{
    const std::u16string ending = Format(u"/%s", CStringUtilities::ToLower(name));
    std::vector<PageLink> found;
    for (const PageLink& page : GetPages()) {
        const bool isNamed = Format(u"/%s", CStringUtilities::ToLower(page.path)).ends_with(ending);
        if (isNamed && std::ranges::find(found, page.viewId, &PageLink::viewId) == found.end())
            found.push_back(page);
    }
    return found;
}

std::vector<PageLine> UserInterface::GetPage(std::int32_t viewId) const
{
    Text layout;
    ThrowIfFailed(m_parameters->GetViewLayoutDescription(m_progId, m_dataSet, viewId, &layout));
    const std::vector<Xml::Node> controls =
        Xml::Parse(layout).document.SelectNodes(Format(u"//GenericView[@viewId='%d']/*", viewId));

    return GetLines(controls);
}

std::vector<PageLine> UserInterface::GetParameters(std::span<const std::int32_t> ids) const
{
    std::u16string list;
    for (const std::int32_t id : ids)
        list += Format(u"<Control tag='%d'/>", id);
    return GetLines(Xml::Parse(u"<Page>" + list + u"</Page>").document.SelectNodes(u"/Page/Control"));
}

std::vector<PageLine> UserInterface::GetLines(const std::vector<Xml::Node>& controls) const
{
    std::u16string request = u"<ListOfControls>";
    for (const Xml::Node& control : controls)
        request += Format(u"<Control tag='%s'/>", control.GetAttribute(u"tag"));
    Text values;
    ThrowIfFailed(m_parameters->GetViewData(m_dataSet, request + u"</ListOfControls>", &values));
    return GetPageLines(controls, Xml::Parse(values).document.SelectNodes(u"/ViewData/ControlData"));
}

bool UserInterface::ReadValues(std::int32_t viewId)
{
    if (m_functionId != OnlineFunction)
        return true;

    // What is still being read can't be read again.
    if (!ServeUntil([this] { return !IsWorking(); }))
        return false;
    m_control->notes.clear();
    VariantBool isDone = VARIANT_FALSE;
    m_services->SetProperty(Ui::Property::RefreshCustomView, viewId, &isDone); // Histograms are read as a whole.
    std::set<std::int32_t> parameterIds;
    for (const PageLine& line : GetPage(viewId)) {
        if (line.parameterId)
            parameterIds.insert(*line.parameterId);
    }
    std::vector<Control::Note> expected;
    for (const std::int32_t parameterId : parameterIds) {
        VariantBool isAccepted = VARIANT_FALSE;
        m_parameters->RequestParameterRead(m_dataSet, m_invokeId, parameterId, VARIANT_FALSE, &isAccepted);
        // Refused parameters arrive together with accepted ones, some of them after the notification.
        if (IsTrue(isAccepted))
            expected.push_back({UpdateCode::ValueRefreshed, Format(u"%d", parameterId)});
    }
    return m_control->WaitUntil([&] {
        return std::ranges::all_of(expected,
                                   [&](const auto& note) { return std::ranges::count(m_control->notes, note) > 0; }) &&
               std::ranges::all_of(GetPage(viewId), &PageLine::isAvailable);
    });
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
    if (!BeginApply())
        return false;
    if (m_functionId != OnlineFunction)
        return true;

    const auto& notes = m_control->notes;
    m_control->WaitUntil([&] { return m_control->Count(UpdateCode::WritingFinished) > 0; });
    const auto start = std::ranges::find(notes, UpdateCode::WritingStarted, &Control::Note::code);
    return start != notes.end() &&
           ParseNumber<std::ptrdiff_t>(start->text).value == m_control->Count(UpdateCode::WritingProgress);
}

bool UserInterface::BeginApply()
{
    return ManageEdit(EditSessionAction::Commit);
}

void UserInterface::Cancel()
{
    ManageEdit(EditSessionAction::Cancel);
}

void UserInterface::Discard()
{
    ManageEdit(EditSessionAction::ConfirmClose);
}

bool UserInterface::IsWorking() const
{
    Variant isWorking;
    ThrowIfFailed(m_services->GetProperty(Ui::Property::IsWorking, &isWorking));
    return isWorking == Variant(true);
}

bool UserInterface::ManageEdit(EditSessionAction action)
{
    VariantBool unused = VARIANT_FALSE;
    return Succeeded(m_parameters->ManageEditSession(m_dataSet, action, {}, &unused));
}

bool UserInterface::RunMethod(const Text& name, const std::function<void(const MethodPage&)>& read)
{
    m_control->notes.clear();
    VariantBool isStarted = VARIANT_FALSE;
    m_methods->RunMethod(m_progId, name, &isStarted);
    if (!IsTrue(isStarted))
        return false;

    std::size_t seen = 0;
    const auto readUntilEnd = [&] {
        for (; seen < m_control->notes.size(); ++seen) {
            const Control::Note note = m_control->notes[seen];
            if (note.code != UpdateCode::MethodPage)
                continue;
            const MethodPage page(note.text);
            read(page);
            VariantBool isTaken = VARIANT_FALSE;
            if (page.IsQuestion())
                m_methods->SetMethodResponse(page.Answer({}), &isTaken);
        }
        return m_control->Count(UpdateCode::MethodFinished) > 0;
    };
    return m_control->WaitUntil(readUntilEnd);
}

std::vector<ResponseSample> UserInterface::RunTest(std::int32_t methodId)
{
    const auto tell = [this](std::u16string_view property, const Variant& value) {
        VariantBool isAccepted = VARIANT_FALSE;
        ThrowIfFailed(m_services->SetProperty(property, value, &isAccepted));
    };
    m_control->notes.clear();
    tell(Ui::Property::SetCompareViewStatus, VARIANT_TRUE);
    tell(Ui::Property::RunStepTest, methodId);
    m_control->WaitUntil([&] { return m_control->Count(UpdateCode::GraphTestFinished) > 0; });
    tell(Ui::Property::SetCompareViewStatus, VARIANT_FALSE);

    std::vector<ResponseSample> samples;
    for (const auto& [code, text] : m_control->notes) {
        if (code != UpdateCode::TestResponseData)
            continue;
        const Xml::Node sample = Xml::Parse(text).document.DocumentElement();
        samples.push_back({ParseNumber<double>(sample.GetAttribute(u"tp")).value,
                           ParseNumber<double>(sample.GetAttribute(u"ap")).value});
    }
    return samples;
}
