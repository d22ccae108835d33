/*
 * Keeps what can be printed for each function and builds the document when the frame asks for it.
 * A function has either a finished user document, a list of sections with parameter ids, or a
 * reference to its window layout and a data set. `BuildDocumentation` looks for them in this order
 * and passes on to the builder that fits. Both builders begin with `StartDocument`, fill the lists
 * and return the XML. The functions that register and edit entries return false instead of
 * throwing when an id is already taken or unknown.
 */
#include "core/DocumentationService.h"

#include "core/DocumentVariables.h"
#include "core/LayoutDocumentation.h"
#include "core/UploadForPrinting.h"
#include "device_model/IDeviceModel.h"
#include "device_model/IParameters.h"
#include "framework/DTMBaseImpl.h"
#include "framework/Documentation.h"
#include "framework/LogFailure.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/ProgressTicker.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

// `RegisterFunctionDocumentation` creates the section with this id, so `AddDocumentSection`
// refuses it as a duplicate as long as that section exists.
constexpr std::int32_t generalSection = 0;

} // namespace

void CDocumentationService::RequestPrinting(std::int32_t functionId)
{
    LogFailure(m_instance.GetStatus(), SourceLocation(), [&] {
        // The check comes first: if it throws, the frame gets no print signal, and the failure is
        // only logged.
        m_instance.GetFunctionManager().CheckFunctionPrintable(functionId);
        m_instance.GetNotification().SignalPrint(functionId, true);
    });
}

bool CDocumentationService::RegisterUserDocumentation(std::int32_t functionId, std::u16string_view documentation)
{
    // The first registration stays. A second one for the same function changes nothing and returns
    // false.
    return m_userDocumentations.emplace(functionId, documentation).second;
}

bool CDocumentationService::RegisterLayoutDocumentation(std::int32_t functionId, DataSetId dataSet,
                                                        std::u16string_view title)
{
    // Layout and section documents share one map, so a function can have only one of the two. The
    // data set given here is what later marks the entry as a layout document.
    return m_functionDocumentations.try_emplace(functionId, std::u16string(title), dataSet).second;
}

bool CDocumentationService::RegisterFunctionDocumentation(std::int32_t functionId, std::u16string_view title,
                                                          std::u16string_view generalSectionName)
{
    const Section general{generalSection, std::u16string(generalSectionName)};
    // The empty data set makes `BuildDocumentation` choose the section builder.
    return m_functionDocumentations
        .try_emplace(functionId, std::u16string(title), std::nullopt, std::vector<Section>{general})
        .second;
}

bool CDocumentationService::AddDocumentSection(std::int32_t functionId, std::int32_t sectionId,
                                               std::u16string_view name)
{
    const auto found = m_functionDocumentations.find(functionId);
    if (found == m_functionDocumentations.end() || FindSection(functionId, sectionId))
        return false;
    // Sections are printed in the order in which they were added, whatever their ids are.
    found->second.sections.push_back({sectionId, std::u16string(name)});
    return true;
}

bool CDocumentationService::RemoveDocumentSection(std::int32_t functionId, std::int32_t sectionId)
{
    const auto found = m_functionDocumentations.find(functionId);
    return found != m_functionDocumentations.end() &&
           std::erase_if(found->second.sections, [&](const Section& section) { return section.id == sectionId; }) > 0;
}

bool CDocumentationService::SetGeneralSectionName(std::int32_t functionId, std::u16string_view name)
{
    Section* section = FindSection(functionId, generalSection);
    if (section)
        section->name = name;
    return section;
}

bool CDocumentationService::AddParameterToSection(std::int32_t functionId, std::int32_t sectionId,
                                                  std::int32_t parameterId)
{
    if (Section* section = FindSection(functionId, sectionId))
        section->parameterIds.push_back(parameterId);
    return m_functionDocumentations.contains(functionId);
}

bool CDocumentationService::RemoveParameterFromSection(std::int32_t functionId, std::int32_t sectionId,
                                                       std::int32_t parameterId)
{
    Section* section = FindSection(functionId, sectionId);
    // This removes the parameter wherever it occurs in the section. The result only tells whether
    // the section exists, so it is true even when the parameter wasn't there.
    if (section)
        std::erase(section->parameterIds, parameterId);
    return section;
}

// The pointer leads into the vector of sections. Use it at once, as adding or removing a section
// can make it invalid.
CDocumentationService::Section* CDocumentationService::FindSection(std::int32_t functionId, std::int32_t sectionId)
{
    const auto documentation = m_functionDocumentations.find(functionId);
    if (documentation == m_functionDocumentations.end())
        return nullptr;
    auto& sections = documentation->second.sections;
    const auto found = std::ranges::find(sections, sectionId, &Section::id);
    return found == sections.end() ? nullptr : &*found;
}

std::u16string CDocumentationService::GetDocumentationForFunctionCall(std::u16string_view functionCall, UserRoles roles,
                                                                      UploadBeforePrint upload)
try {
    return BuildDocumentation(functionCall, roles, upload);
} catch (...) {
    // The frame gets an empty document after a failure, just as for a function without
    // documentation. Only the log and the error signal tell the two apart.
    LogCurrentException(m_instance.GetStatus().GetTag(), SourceLocation(u"CDocumentationService::GetDocumentation"));
    m_instance.GetNotification().SignalError(GetLanguageText(TextKey{u"DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR"}));
    return {};
}

std::u16string CDocumentationService::BuildDocumentation(std::u16string_view functionCall, UserRoles roles,
                                                         UploadBeforePrint upload)
{
    const std::int32_t functionId = CFunctionManager::GetFunctionId(functionCall);
    // A user document takes precedence: if the function also has sections or a layout, these
    // aren't printed.
    if (const auto found = m_userDocumentations.find(functionId); found != m_userDocumentations.end()) {
        // This only logs what is wrong. The frame may still be able to print the document.
        GetXMLLoader().IsValid(u"user documentation", found->second, Validation::On);
        return found->second;
    }

    const auto found = m_functionDocumentations.find(functionId);
    if (found == m_functionDocumentations.end())
        return {};
    if (!found->second.shownDataSet)
        return BuildSectionDocumentation(found->second);
    const std::u16string progId = m_instance.GetFunctionManager().FindActiveXProgId(functionCall);
    return BuildLayoutDocumentation(found->second, progId, roles, upload);
}

void CDocumentationService::StartDocument(CDocumentation& document, std::u16string_view title,
                                          std::u16string_view rootListName) const
{
    const CDeviceType& deviceType = m_instance.GetDeviceType();
    // This stands in for the title when the function was registered without one.
    const std::u16string nameAndVersion =
        Format(u"%s %s", deviceType.GetVerInfo_Name(), deviceType.GetVerInfo_Version());
    document.Initialize(title.empty() ? nameAndVersion : title,
                        {.name = deviceType.GetVerInfo_Name(),
                         .vendor = deviceType.GetVerInfo_Vendor(),
                         .version = deviceType.GetVerInfo_Version(),
                         .date = deviceType.GetVerInfo_Date()},
                        rootListName);
}

std::u16string CDocumentationService::BuildSectionDocumentation(const FunctionDocumentation& documentation)
{
    // Section documents show the offline data set and never read from the device, so `roles` and
    // `upload` aren't passed on to them.
    const IVirtualMemory& dataSet = m_model.GetParameters().GetVirtualMemory(DataSetId::Offline);
    const std::vector<Section>& sections = documentation.sections;
    // A single section needs no list of its own. If it is named "Limits", the root list takes that
    // name, and if it has no name, the root list bears the tag. With two sections, the root list
    // bears the tag and each section gets a nested list.
    const bool isNested = sections.size() > 1;
    const bool isRootNamed = sections.size() == 1 && !sections.front().name.empty();

    CDocumentation document;
    StartDocument(document, documentation.title,
                  isRootNamed ? sections.front().name : m_instance.GetStatus().GetTag().ToString());
    for (const auto& [id, name, parameterIds] : sections) {
        // Push and pop depend on the same flag, so that each nested list is closed before the next
        // one opens. Only the general section gets a substitute for an empty name.
        if (isNested)
            document.PushVariableList(id == generalSection && name.empty() ? u"General" : name);
        for (const std::int32_t parameterId : parameterIds)
            InsertDocumentVariable(document, dataSet, parameterId);
        if (isNested)
            document.PopVariableList();
    }
    return document.GetXML();
}

std::u16string CDocumentationService::BuildLayoutDocumentation(const FunctionDocumentation& documentation,
                                                               std::u16string_view progId, UserRoles roles,
                                                               UploadBeforePrint upload)
{
    CProgressTicker progress;
    progress.Initialize(m_instance.GetNotification(), {}, true);
    progress.RunProgress(1500ms, 1, GetLanguageText(TextKey{u"DOCUMENTATION_PREPARE_DOCUMENTATION_PROGRESS_TITLE"}));

    CDocumentation document;
    StartDocument(document, documentation.title, m_instance.GetStatus().GetTag());

    // The reader exists only when the caller wants an upload and the document shows the online
    // data set. Otherwise the null pointer below makes the layout print without one. It is
    // declared out here because it must outlive `AddEntries`.
    std::optional<CUploadForPrinting> reader;
    if (upload != UploadBeforePrint::No && documentation.shownDataSet == DataSetId::Online)
        reader.emplace(m_model, m_instance.GetNotification(), upload, m_isReadingAllowed);
    // The data set can be dereferenced here, because `BuildDocumentation` sends entries without
    // one to the section builder. A new caller must ensure the same.
    CLayoutDocumentation({.userInterfaces = m_model.GetUIService(),
                          .progId = progId,
                          .roles = roles,
                          .dataSet = m_model.GetParameters().GetVirtualMemory(*documentation.shownDataSet)},
                         document, reader ? &*reader : nullptr)
        .AddEntries();
    // Another valve may have told its tag only now.
    document.SetRootListName(m_instance.GetStatus().GetTag());
    return document.GetXML();
}
