#pragma once

#include "device_model/DataSet.h"
#include "interfaces/UserRoles.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

class CDTMBaseImpl;
class IDeviceModel;

enum class UploadBeforePrint : bool
{
    No,
    Yes,
};

/// Documents the functions of an instance for the printer. Layouts are registered at the start; all else but
/// `RequestPrinting` belongs on the worker thread.
class CDocumentationService
{
public:
    CDocumentationService(CDTMBaseImpl& instance, IDeviceModel& model) : m_instance(instance), m_model(model) {}

    /// Has the frame print the function. What fails is logged.
    void RequestPrinting(std::int32_t functionId);

    /// A complete document in place of the one that would be built. The first of a function stays; false for others.
    bool RegisterUserDocumentation(std::int32_t functionId, std::u16string_view documentation);
    /// Documents a function as its user interface shows it. False when the function has a documentation.
    bool RegisterLayoutDocumentation(std::int32_t functionId, DataSetId dataSet, std::u16string_view title);

    /// As the user with these roles sees it. Empty when there is none, and when it can't be built; the frame hears of
    /// that.
    std::u16string GetDocumentationForFunctionCall(std::u16string_view functionCall, UserRoles roles,
                                                   UploadBeforePrint upload);

private:
    struct LayoutDocumentation
    {
        DataSetId dataSet;
        std::u16string title;
    };

    std::u16string BuildLayoutDocumentation(const LayoutDocumentation& documentation, std::u16string_view progId,
                                            UserRoles roles, UploadBeforePrint upload);

    CDTMBaseImpl& m_instance;
    IDeviceModel& m_model;
    std::map<std::int32_t, std::u16string> m_userDocumentations;
    std::map<std::int32_t, LayoutDocumentation> m_layoutDocumentations;
};
