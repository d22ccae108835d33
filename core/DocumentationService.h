#pragma once

#include "device_model/services/IDocumentationService.h"

#include <cstdint>
#include <map>
#include <string>

class CDTMBaseImpl;
class ICommunication;
class IParameters;
class IUIService;

/// Prints what the user interfaces show: their navigation becomes nested lists, each control a variable.
class CDocumentationService final : public IDocumentationService
{
public:
    /// Takes the parts of the instance, as the worker thread may still print when the instance itself goes.
    CDocumentationService(CDTMBaseImpl& instance, const IParameters& parameters, ICommunication& communication,
                          IUIService& userInterfaces);

    void RequestPrinting(std::int32_t functionId) override;
    bool RegisterUserDocumentation(std::int32_t functionId, std::u16string_view documentation) override;
    bool RegisterLayoutDocumentation(std::int32_t functionId, DataSetId dataSet, std::u16string_view title,
                                     std::u16string_view generalSectionName) override;
    std::u16string GetDocumentationForFunctionCall(std::u16string_view functionCall, UserRoles roles,
                                                   UploadBeforePrint upload) override;

    /// Throws when the text is no function call.
    static std::int32_t GetFunctionIdFromFunctionCall(std::u16string_view functionCall);

private:
    struct LayoutDocumentation
    {
        DataSetId dataSet;
        std::u16string title;
        std::u16string generalSectionName;
    };

    CDTMBaseImpl& m_instance;
    const IParameters& m_parameters;
    ICommunication& m_communication;
    IUIService& m_userInterfaces;
    std::map<std::int32_t, std::u16string> m_userDocumentations;
    std::map<std::int32_t, LayoutDocumentation> m_layoutDocumentations;
};
