/*
 * Keeps functions in two forms: as objects that know their availability and texts, and as entries
 * of an XML document for the frame. The functionId attribute ties the two together. GetXML brings
 * the entries up to date from the objects for one operation phase, and the checks before execution
 * read the entries, not the objects. Execution then goes to the object if it is a command, or else
 * to the callback.
 */
#include "framework/FunctionManager.h"

#include "framework/DTMBaseCallback.h"
#include "interfaces/DTMNotification.h"
#include "platform/com/ClassRegistry.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/Translator.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>
#include <initializer_list>
#include <utility>
#include <vector>

namespace {

constexpr std::u16string_view emptyDocument =
    u"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
    u"xmlns:appId='x-schema:FDTApplicationIdSchema.xml' >\t<Functions label='{dtmFunctions}' fdt:name='' help=''>\t"
    u"</Functions></FDT>";

std::vector<Xml::Node> SelectFunction(const Xml::Document& document, std::int32_t id)
{
    return document.SelectNodes(Format(u"//*[@functionId='%d']", id));
}

using Attributes = std::initializer_list<std::pair<std::u16string_view, std::u16string_view>>;

Xml::Node CreateElement(std::u16string_view name, Attributes attributes)
{
    Xml::Node element = Xml::Document::Create().CreateElement(name, u"x-schema:DTMFunctionsSchema.xml");
    for (const auto& [attribute, value] : attributes)
        element.SetAttribute(attribute, value);
    return element;
}

// All flags start at 0, so CheckFunctionEnabled refuses a newly added function until GetXML has
// written its real state.
Xml::Node CreateStatus()
{
    return CreateElement(
        u"Status",
        {{u"toggle", u"0"}, {u"checked", u"0"}, {u"hidden", u"0"}, {u"enabled", u"0"}, {u"separator", u"0"}});
}

// The label is empty but has to exist, since UpdateStatus fills in only attributes that are
// already there.
Xml::Node CreateFunctionEntry(std::u16string_view label, Printable printable, bool hasUserInterface)
{
    Xml::Node entry =
        CreateElement(u"Function", {{u"fdt:name", label},
                                    {u"help", u""},
                                    {u"printable", CConversions::bool_to_string(printable == Printable::Yes)},
                                    {u"label", u""},
                                    {u"hasGUI", CConversions::bool_to_string(hasUserInterface)}});
    if (hasUserInterface)
        entry.SetAttribute(u"resizable", u"1");
    entry.AppendChild(CreateStatus());
    return entry;
}

// The printable flag has another name here than in a function entry, which is why
// CheckFunctionPrintable tries two names.
Xml::Node CreateStandardFunctionEntry(Fdt::ApplicationId application, Printable printable)
{
    const std::u16string_view applicationId = ApplicationIdToString(application);
    Xml::Node entry =
        CreateElement(u"StandardFunction",
                      {{u"fdt:name", applicationId},
                       {u"help", u""},
                       {u"printableStandardFunction", CConversions::bool_to_string(printable == Printable::Yes)}});
    entry.AppendChild(CreateStatus());
    CXMLUtilities::AddElement(entry, u"appId:ApplicationId", {{u"applicationId", applicationId}});
    return entry;
}

Fdt::OperationPhase ReadOperationPhase(std::u16string_view xml)
{
    CXMLLoader& loader = GetXMLLoader();
    const Xml::Document document = loader.LoadFromString(xml, Validation::On);
    loader.CheckNamespace(document, u"x-schema:FDTOperationPhaseSchema.xml");
    return StringToOperationPhase(CXMLUtilities::GetNodeValue(document, u"//@operationPhase"));
}

} // namespace

CFunctionManager::CFunctionManager(const IDTMStatus& status, IDTMNotification& notification,
                                   const CUIManager& uiManager, IDTMBaseCallback& callback)
    : m_status(status)
    , m_notification(notification)
    , m_uiManager(uiManager)
    , m_callback(callback)
    , m_document(GetXMLLoader().LoadFromString(emptyDocument))
{
}

CFunctionManager::~CFunctionManager() = default;

Xml::Document CFunctionManager::GetDocument() const
{
    const std::lock_guard lock(m_lock);
    return m_document;
}

void CFunctionManager::SetDocument(Xml::Document document)
{
    const std::lock_guard lock(m_lock);
    m_document = std::move(document);
}

/// Changes a copy of the document and then replaces the document, as other threads may be reading it.
template <typename Work>
void CFunctionManager::ChangeDocument(const Work& work)
{
    // The work runs on a deep copy and without the lock, so it doesn't hold up readers, however
    // long the callback in GetXML takes. If it throws, the copy is dropped and the old document
    // stays.
    Xml::Document document = GetDocument().Clone(true).OwnerDocument();
    work(document);
    SetDocument(std::move(document));
}

// Stores just the object. Without an entry of the same ID, from Add or from a template, the
// function doesn't show in the document and can't be executed, since CheckFunction finds nothing.
CFunction& CFunctionManager::RegisterFunction(std::unique_ptr<CFunction> function)
{
    // The ID is read before the pointer moves, because std::move is just a cast and try_emplace
    // takes the pointer only when it inserts. When the ID is taken, the first function stays and
    // the new one is destroyed.
    const auto [position, isNew] = m_functions.try_emplace(function->GetId(), std::move(function));
    if (!isNew)
        throw CBaseException(SourceLocation(u"CFunctionManager::RegisterFunction"), ErrorCode::InvalidKey);
    return *position->second;
}

CFunction& CFunctionManager::Add(std::unique_ptr<CFunction> function, Xml::Node entry)
{
    // Registering comes first, so that a duplicate ID throws before the document has changed.
    CFunction& added = RegisterFunction(std::move(function));
    entry.SetAttribute(u"functionId", added.GetId());
    ChangeDocument(
        [&](const Xml::Document& document) { CXMLUtilities::InsertChildAt(document, u"//Functions", entry); });
    return added;
}

// A plain CFunction is no command, so ExecuteFunction passes its ID on to Callback_InvokeFunction.
CFunction& CFunctionManager::AddFunction(std::int32_t id, std::u16string_view label, Availability availability,
                                         Printable printable)
{
    return Add(std::make_unique<CFunction>(id, m_status, availability, std::u16string(label)),
               CreateFunctionEntry(label, printable, false));
}

// The ProgID isn't written to the entry. It is kept in the object, where FindActiveXProgId looks
// it up.
CFunction& CFunctionManager::AddActiveXFunction(std::int32_t id, std::u16string_view label, std::u16string_view progId,
                                                Availability availability, Printable printable)
{
    return Add(std::make_unique<CFunctionActiveX>(id, m_status, availability, std::u16string(label),
                                                  std::u16string(progId), m_uiManager),
               CreateFunctionEntry(label, printable, true));
}

CFunction& CFunctionManager::AddStandardFunction(std::int32_t id, Fdt::ApplicationId application,
                                                 std::u16string_view progId, Availability availability,
                                                 Printable printable)
{
    // The word for an application in documents is also the key of its name.
    return Add(std::make_unique<CFunctionActiveX>(id, m_status, availability,
                                                  std::u16string(ApplicationIdToString(application)),
                                                  std::u16string(progId), m_uiManager),
               CreateStandardFunctionEntry(application, printable));
}

void CFunctionManager::SetDefaultFunctionId(std::int32_t id)
{
    ChangeDocument([&](const Xml::Document& document) {
        document.SelectSingleNode(u"//FDT").SetAttribute(u"defaultFunctionId", id);
    });
}

// Replaces the whole document, including entries that Add has made and the default function, but
// leaves the registered objects. Such a function shows up again only if the template has an entry
// with its ID. Translation comes before SetDocument, so that readers don't see untranslated
// values.
void CFunctionManager::LoadTemplate(std::u16string_view xml)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(xml);
    CTranslator::TranslateAttributeValues(document);
    SetDocument(document);
}

void CFunctionManager::LoadTemplateFromFile(std::u16string_view path)
{
    const Xml::Document document = GetXMLLoader().LoadFromFile(path, Validation::Off);
    CTranslator::TranslateAttributeValues(document);
    SetDocument(document);
}

/// Updates the attributes that the entries have, but adds none. Names follow the language.
void CFunctionManager::UpdateStatus(const Xml::Document& document, Fdt::OperationPhase phase) const
{
    // Entries without a registered object, as a template may have, are not touched here and keep
    // their flags unless the callback changes them.
    for (const auto& [id, function] : m_functions) {
        const FunctionPresentation& presentation = function->GetPresentation();
        const std::pair<std::u16string_view, Text> values[] = {
            {u"Status/@enabled", CConversions::bool_to_string(function->IsAvailable(phase))},
            {u"Status/@visible", CConversions::bool_to_string(presentation.isVisible)},
            {u"Status/@checked", CConversions::bool_to_string(presentation.isChecked)},
            {u"@label", function->GetLabel()},
            {u"@fdt:name", function->GetName()},
        };
        for (const Xml::Node& entry : SelectFunction(document, id)) {
            for (const auto& [attribute, value] : values)
                CXMLUtilities::SetNodeValue(entry, attribute, value);
        }
    }
}

std::u16string CFunctionManager::GetXML(std::u16string_view operationPhase)
{
    const Fdt::OperationPhase phase = ReadOperationPhase(operationPhase);
    ChangeDocument([&](Xml::Document& document) {
        // The callback comes second, so it can overrule what the functions say. Its changes are
        // stored too, and CheckFunctionEnabled goes by them.
        UpdateStatus(document, phase);
        m_callback.Callback_UpdateFunctionStatus(document, phase);
    });
    return GetDocument().ToXml();
}

// Goes by the stored document, so after GetXML the answer holds for the phase and state of that
// call, not for the present moment.
void CFunctionManager::CheckFunctionEnabled(std::int32_t id) const
{
    CheckFunction(id, {u"Status/@enabled"});
}

void CFunctionManager::CheckFunctionPrintable(std::int32_t id) const
{
    CheckFunction(id, {u"@printable", u"@printableStandardFunction"});
}

/// Throws unless one of these attributes of the function is "1".
void CFunctionManager::CheckFunction(std::int32_t id, std::initializer_list<std::u16string_view> attributes) const
{
    const auto entries = SelectFunction(GetDocument(), id);
    // An unknown ID and a flag of 0 end in the same error. When several entries share the ID, the
    // first one decides.
    const bool isAvailable = !entries.empty() && std::ranges::any_of(attributes, [&](std::u16string_view attribute) {
        return CXMLUtilities::GetNodeValue(entries.front(), attribute) == u"1";
    });
    if (!isAvailable) {
        throw CBaseException(SourceLocation(u"CFunctionManager::CheckFunctionAvailable"), ErrorCode::FunctionNotFound,
                             CConversions::long_to_string(id));
    }
}

CFunction* CFunctionManager::FindFunction(std::int32_t id) const
{
    const auto function = m_functions.find(id);
    return function == m_functions.end() ? nullptr : function->second.get();
}

void CFunctionManager::ExecuteFunction(const Text& invokeId, std::u16string_view functionCall)
{
    const SourceLocation location(u"CFunctionManager::ExecuteFunction");
    const std::int32_t id = GetFunctionId(functionCall);
    CheckFunctionEnabled(id);
    CFunction* const function = FindFunction(id);
    // This test must come before the next one, since CFunctionActiveX is a command as well and
    // would be executed there. A null function fails both casts, so an ID known only from a
    // template reaches the callback.
    if (dynamic_cast<const CFunctionActiveX*>(function))
        throw CBaseException(location, ErrorCode::FunctionNotFound, Format(u"%d (is user interface!)", id));
    // A command reports its own end, so it runs outside the try block below, which would signal a
    // second time.
    if (auto* const command = dynamic_cast<IFunctionCommand*>(function))
        return command->Execute(invokeId, m_notification);

    try {
        // With Deferred nothing is signalled here, as the end is still to be reported under the
        // invokeId that the callback was given.
        const FunctionResult result = m_callback.Callback_InvokeFunction(id, invokeId);
        if (result != FunctionResult::Deferred)
            m_notification.SignalFunctionFinished(invokeId, result == FunctionResult::Succeeded);
    } catch (...) {
        // The frame is told that the call has ended before the error goes on to the caller.
        // Otherwise the invokeId would stay open.
        const CBaseException error = CaptureCurrentException(location);
        m_notification.SignalFunctionFinished(invokeId, false);
        throw error;
    }
}

std::u16string CFunctionManager::FindActiveXProgId(std::u16string_view functionCall) const
{
    // Casting null gives null, so an unknown ID and a function without user interface fail alike.
    const auto* function = dynamic_cast<const CFunctionActiveX*>(FindFunction(GetFunctionId(functionCall)));
    if (!function) {
        throw CBaseException(ErrorCode::FunctionNotFound, functionCall);
    }
    return function->GetProgId();
}

std::u16string CFunctionManager::FindActiveXClassId(std::u16string_view functionCall) const
{
    const std::u16string progId = FindActiveXProgId(functionCall);
    const auto control = ClassRegistry::Instance().Find(progId);
    if (!control) {
        throw CBaseException(ErrorCode::InvalidActiveXProgId, progId);
    }
    const std::u16string classId = control->classId.ToString();
    // Cuts off the first and last character, the braces around a class ID. The usual 38 characters
    // become 36: start at 1, length 38 - 2.
    return classId.substr(1, classId.size() - 2);
}

std::int32_t CFunctionManager::GetFunctionId(std::u16string_view functionCall)
{
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"func", u"x-schema:DTMFunctionsSchema.xml");
    CXMLLoader& loader = GetXMLLoader();
    const Xml::Document document = loader.LoadFromString(functionCall, Validation::On, namespaces);
    loader.CheckNamespace(document, u"x-schema:DTMFunctionCallSchema.xml");
    const auto id = CXMLUtilities::GetNodeValue(document, u"//@func:functionId");
    // An empty ID counts as 0, which then fails like an unknown one unless a function has that ID.
    return id.empty() ? 0 : CConversions::to_long(id);
}

// Writes the form that GetFunctionId reads back: ID 7 becomes func:functionId='7'. The application
// is an extra child element and is left out when there is none.
std::u16string CFunctionManager::BuildFunctionCall(std::int32_t id, Fdt::OperationPhase phase,
                                                   std::optional<Fdt::ApplicationId> application)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(
        u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMFunctionCallSchema.xml' "
        u"xmlns:func='x-schema:DTMFunctionsSchema.xml' xmlns:appId='x-schema:FDTApplicationIdSchema.xml' "
        u"xmlns:ops='x-schema:FDTOperationPhaseSchema.xml' ><FDTFunctionCall func:functionId='' "
        u"ops:operationPhase='' /></FDT>");
    Xml::Node call = document.SelectSingleNode(u"//FDTFunctionCall");
    call.SetAttribute(u"func:functionId", id);
    call.SetAttribute(u"ops:operationPhase", OperationPhaseToString(phase));
    if (application) {
        CXMLUtilities::AddElement(call, u"appId:ApplicationId",
                                  {{u"applicationId", ApplicationIdToString(*application)}});
    }
    return document.ToXml();
}
