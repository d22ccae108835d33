#pragma once

#include "device_model/DataSet.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <string>
#include <string_view>

enum class UploadBeforePrint : bool
{
    No,
    Yes,
};

/// Documents a function of the instance for the printer.
class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    /// Has the frame print the function. What fails is logged.
    virtual void RequestPrinting(std::int32_t functionId) = 0;
    /// A complete document in place of the one that would be built. The first of a function stays; false for others.
    virtual bool RegisterUserDocumentation(std::int32_t functionId, std::u16string_view documentation) = 0;
    /// Documents a function as its user interface shows it. False when the function has a documentation.
    virtual bool RegisterLayoutDocumentation(std::int32_t functionId, DataSetId dataSet, std::u16string_view title,
                                             std::u16string_view generalSectionName) = 0;

    /// As the user with these roles sees it. Empty when there is none, and when it can't be built; the frame hears of
    /// that.
    virtual std::u16string GetDocumentationForFunctionCall(std::u16string_view functionCall, UserRoles roles,
                                                           UploadBeforePrint upload) = 0;
};
