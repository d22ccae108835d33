#include "core/DocumentationService.h"

#include "core/LayoutDocumentation.h"
#include "core/UploadForPrinting.h"
#include "device_model/IDeviceModel.h"
#include "device_model/IParameters.h"
#include "framework/DTMBaseImpl.h"
#include "framework/Documentation.h"
#include "framework/LogFailure.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"
#include "runtime/ProgressTicker.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

#include <optional>

using namespace std::chrono_literals;

void CDocumentationService::RequestPrinting(std::int32_t functionId)
{
    LogFailure(m_instance.GetStatus(), SourceLocation(), [&] {
        m_instance.GetFunctionManager().CheckFunctionPrintable(functionId);
        m_instance.GetNotification().SignalPrint(functionId, true);
    });
}

bool CDocumentationService::RegisterUserDocumentation(std::int32_t functionId, std::u16string_view documentation)
{
    return m_userDocumentations.emplace(functionId, documentation).second;
}

bool CDocumentationService::RegisterLayoutDocumentation(std::int32_t functionId, DataSetId dataSet,
                                                        std::u16string_view title)
{
    return m_layoutDocumentations.try_emplace(functionId, dataSet, std::u16string(title)).second;
}

std::u16string CDocumentationService::GetDocumentationForFunctionCall(std::u16string_view functionCall, UserRoles roles,
                                                                      UploadBeforePrint upload)
try {
    const std::int32_t functionId = CFunctionManager::GetFunctionId(functionCall);
    if (const auto found = m_userDocumentations.find(functionId); found != m_userDocumentations.end()) {
        // The log tells of a faulty one. The frame may still be able to print it.
        GetXMLLoader().IsValid(u"user documentation", found->second, Validation::On);
        return found->second;
    }

    const auto found = m_layoutDocumentations.find(functionId);
    if (found == m_layoutDocumentations.end())
        return {};
    const std::u16string progId = m_instance.GetFunctionManager().FindActiveXProgId(functionCall);
    return BuildLayoutDocumentation(found->second, progId, roles, upload);
} catch (...) {
    LogCurrentException(m_instance.GetStatus().GetTag(), SourceLocation(u"CDocumentationService::GetDocumentation"));
    m_instance.GetNotification().SignalError(GetLanguageText(TextKey{u"DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR"}));
    return {};
}

std::u16string CDocumentationService::BuildLayoutDocumentation(const LayoutDocumentation& documentation,
                                                               std::u16string_view progId, UserRoles roles,
                                                               UploadBeforePrint upload)
{
    CProgressTicker progress;
    progress.Initialize(m_instance.GetNotification(), {}, true);
    progress.RunProgress(1500ms, 1, GetLanguageText(TextKey{u"DOCUMENTATION_PREPARE_DOCUMENTATION_PROGRESS_TITLE"}));

    const CDeviceType& deviceType = m_instance.GetDeviceType();
    CDocumentation document;
    document.Initialize(documentation.title,
                        {.name = deviceType.GetVerInfo_Name(),
                         .vendor = deviceType.GetVerInfo_Vendor(),
                         .version = deviceType.GetVerInfo_Version(),
                         .date = deviceType.GetVerInfo_Date()},
                        m_instance.GetStatus().GetTag());

    std::optional<CUploadForPrinting> reader;
    if (upload == UploadBeforePrint::Yes && documentation.dataSet == DataSetId::Online)
        reader.emplace(m_model, m_instance.GetNotification());
    CLayoutDocumentation({.userInterfaces = m_model.GetUIService(),
                          .progId = progId,
                          .roles = roles,
                          .dataSet = m_model.GetParameters().GetVirtualMemory(documentation.dataSet)},
                         document, reader ? &*reader : nullptr)
        .AddEntries();
    return document.GetXML();
}
