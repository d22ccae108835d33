#include "ui/common/shell/UICtrl.h"

#include "interfaces/Proxies.h"
#include "interfaces/fdt/Dtm.h"
#include "platform/files/Paths.h"
#include "platform/window/EventLoop.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/Settings.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/shell/ControlWindow.h"
#include "ui/common/shell/IdentificationArea.h"
#include "ui/common/shell/NavigationArea.h"

#include <algorithm>
#include <utility>

namespace {

/// Each control library has its own log, in the same folder as the core's.
void StartLog(std::u16string_view progId)
{
    const std::filesystem::path folder = GetModulePath(reinterpret_cast<const void*>(&StartLog)).parent_path();
    LogSettings settings = ReadSettings(PathText(folder / "XML" / "DTMSettings.xml")).log;
    if (!settings.fileName.empty())
        settings.fileName = std::u16string(CStringUtilities::GetBeforeFirst(progId, u".")) + u".log";
    InitializeLogging(settings);
}

} // namespace

CUICtrl::CUICtrl(const ControlIdentity& identity, std::unique_ptr<IUIEditModel> editModel)
    : m_identity(identity)
    , m_dispatcher(static_cast<IDtmActiveXControl&>(*this))
    , m_controller(m_dispatcher, m_texts)
    , m_editModel(std::move(editModel))
{
}

CUICtrl::~CUICtrl()
{
    m_dispatcher.Close();
    delete m_window.data();
}

HRESULT CUICtrl::CreateIn(QWidget* parent, QWidget** window)
{
    if (!window)
        return E_POINTER;
    *window = nullptr;
    if (m_window)
        return E_UNEXPECTED;
    try {
        EventLoop::Join();
        m_window = new CControlWindow(
            m_controller, [this] { OnWindowDeleted(); }, parent);
        *window = m_window;
        return S_OK;
    } catch (const ComError& error) {
        return error.Result();
    }
}

HRESULT CUICtrl::Init(const Text& invokeId, const Text& functionCall, IDtm* dtm, VariantBool* result)
{
    if (!result)
        return E_POINTER;
    *result = VARIANT_FALSE;
    if (!m_window || m_services || !dtm ||
        !CStringUtilities::Contains(functionCall, u"x-schema:DTMFunctionCallSchema.xml"))
        return S_OK;

    StartLog(m_identity.progId);
    m_invokeId = invokeId;
    // Notifications that arrive during the start wait until the pages exist.
    const bool isStarted = m_dispatcher.Handle([&] { return Start(functionCall, dtm); });
    if (!isStarted)
        Detach();
    *result = ToVariantBool(isStarted);
    return S_OK;
}

bool CUICtrl::Start(const Text& functionCall, IDtm* dtm)
{
    const ComPtr<IUnknown> instance(dtm);
    m_services = instance.Query<IDTMBaseServices>();
    if (!m_services)
        return false;
    RegisterProxies();
    m_texts.SetServices(m_services);

    VariantBool isLocked = VARIANT_FALSE;
    ThrowIfFailed(m_services->RegisterActiveXControl(m_identity.progId, m_invokeId, this, VARIANT_TRUE, &isLocked));
    m_controller.SetDataSetLocked(IsTrue(isLocked));
    ShowInstance();

    m_editModel->Init({.controller = m_controller,
                       .texts = m_texts,
                       .dtm = instance,
                       .invokeId = m_invokeId.ToString(),
                       .progId = std::u16string(m_identity.progId),
                       .functionCall = functionCall.ToString()});
    m_controller.SetEditModel(m_editModel.get());
    m_editModel->OnInitialized();

    CNavigationArea& navigation = m_controller.GetNavigationArea();
    if (!navigation.GetSelectedItem())
        navigation.Select(navigation.GetFirstItem());
    m_window->FocusFirst();
    return true;
}

/// Errors are only logged, as the control also works without this information.
void CUICtrl::ShowInstance()
try {
    Text information;
    ThrowIfFailed(m_services->GetDTMInfo(&information));
    m_controller.ApplyDtmInfo(information);

    const Xml::Document document = Xml::Parse(information).document;
    CIdentificationArea& identification = m_controller.GetIdentificationArea();
    identification.SetDeviceName(m_texts.Translate(CXMLUtilities::GetNodeValue(document, u"//@name")));
    if (const auto description = CXMLUtilities::GetNodeValue(document, u"//@deviceDescription"); !description.empty())
        identification.SetDeviceDescription(m_texts.Translate(description));
} catch (...) {
    LogCurrentException(m_identity.progId, SourceLocation(u"CUICtrl::ShowInstance"));
}

HRESULT CUICtrl::PrepareToRelease(VariantBool* result)
{
    if (!result)
        return E_POINTER;
    *result = ToVariantBool(!m_services || MayClose());
    if (IsTrue(*result))
        Detach();
    return S_OK;
}

bool CUICtrl::MayClose()
{
    if (!m_window)
        return true;
    return m_dispatcher.Handle([this] {
        // Enter the last typed text, too. Whoever writes elsewhere in the tool stays there.
        const QPointer field(m_controller.IsInUse() ? m_window->focusWidget() : nullptr);
        if (field)
            field->clearFocus();
        const bool mayClose = m_editModel->CanClose();
        if (!mayClose && field)
            field->setFocus();
        return mayClose;
    });
}

void CUICtrl::OnWindowDeleted()
{
    m_controller.Shutdown();
    // The frame may not have asked. Detaching calls it and waits for deliveries, which a destructor must not do.
    m_dispatcher.Post([this] { Detach(); });
}

void CUICtrl::Detach()
{
    const ComPtr<IDTMBaseServices> services = std::exchange(m_services, nullptr);
    if (!services)
        return;
    m_dispatcher.Handle([&] {
        m_controller.SetEditModel(nullptr);
        m_editModel->Shutdown();
        return true;
    });
    VariantBool isDone = VARIANT_FALSE;
    services->UnregisterActiveXControl(m_invokeId, ToVariantBool(m_controller.IsDataSetLocked()), &isDone);
    m_dispatcher.Close();
}

HRESULT CUICtrl::Update(UpdateCode code, const Text& text)
{
    UpdateNote next{code, text};
    if (std::ranges::any_of(m_notes, [&](UpdateNote& waiting) { return Merge(waiting, next); }))
        return S_OK;
    m_notes.push_back(std::move(next));
    m_dispatcher.Post([this] {
        const UpdateNote note = std::move(m_notes.front());
        m_notes.pop_front();
        m_controller.UpdateUI(note.code, note.text.ToString());
    });
    return S_OK;
}
