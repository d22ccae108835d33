#pragma once

#include "device_model/DataSet.h"
#include "interfaces/UserRoles.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CDocumentation;
class CDTMBaseImpl;
class IDeviceModel;

enum class UploadBeforePrint
{
    No,
    /// If the device can't be read, the values that were known before are printed, and the frame is told so.
    Yes,
    /// If the device can't be read, there is no document.
    Demanded,
};

/// Documents the functions of an instance for the printer. Layouts are registered at the start. Call everything else on
/// the worker thread, except `RequestPrinting` and `AllowReading`.
class CDocumentationService
{
public:
    CDocumentationService(CDTMBaseImpl& instance, IDeviceModel& model) : m_instance(instance), m_model(model) {}

    /// Asks the frame to print the function. A failure is logged.
    void RequestPrinting(std::int32_t functionId);

    /// Sets a complete document in place of the one that would be built. Returns false when the function has one
    /// already.
    bool RegisterUserDocumentation(std::int32_t functionId, std::u16string_view documentation);
    /// Removes that document, so that the function is documented as before. Returns false when there was none.
    bool UnregisterUserDocumentation(std::int32_t functionId) { return m_userDocumentations.erase(functionId) > 0; }
    /// Documents a function as its user interface shows it. Returns false when the function already has a
    /// documentation.
    bool RegisterLayoutDocumentation(std::int32_t functionId, DataSetId dataSet, std::u16string_view title);

    /// Documents a function by offline parameters, in sections. There is a general section, number 0, from the start.
    /// Without a title, the document is named after the device type and its version. Returns false when the function
    /// already has a documentation.
    bool RegisterFunctionDocumentation(std::int32_t functionId, std::u16string_view title,
                                       std::u16string_view generalSectionName);

    // These return false when there is nothing to change, or when the section exists already.

    bool AddDocumentSection(std::int32_t functionId, std::int32_t sectionId, std::u16string_view name);
    bool RemoveDocumentSection(std::int32_t functionId, std::int32_t sectionId);
    bool SetGeneralSectionName(std::int32_t functionId, std::u16string_view name);

    /// A parameter that is added twice is printed twice. Removing it once removes both. Returns false only when the
    /// function has no documentation of this kind; without the section, nothing is added.
    bool AddParameterToSection(std::int32_t functionId, std::int32_t sectionId, std::int32_t parameterId);
    /// Returns false only when there is no such section.
    bool RemoveParameterFromSection(std::int32_t functionId, std::int32_t sectionId, std::int32_t parameterId);

    /// Returns the documentation for a user with these roles. It is empty when there is none, or when it can't be
    /// built. The frame is told when it can't be built.
    std::u16string GetDocumentationForFunctionCall(std::u16string_view functionCall, UserRoles roles,
                                                   UploadBeforePrint upload);
    /// Does the same, but throws when the documentation can't be built.
    std::u16string BuildDocumentation(std::u16string_view functionCall, UserRoles roles, UploadBeforePrint upload);
    /// When it isn't allowed, a document that is being built reads no further. Any thread may call it.
    void AllowReading(bool isAllowed) { m_isReadingAllowed = isAllowed; }

private:
    struct Section
    {
        std::int32_t id;
        std::u16string name;
        std::vector<std::int32_t> parameterIds{};
    };
    struct FunctionDocumentation
    {
        std::u16string title;
        /// The user interface of this data set is documented. Without a data set, the sections are.
        std::optional<DataSetId> shownDataSet;
        std::vector<Section> sections;
    };

    /// Returns null when the function or the section doesn't exist.
    Section* FindSection(std::int32_t functionId, std::int32_t sectionId);
    void StartDocument(CDocumentation& document, std::u16string_view title, std::u16string_view rootListName) const;
    std::u16string BuildLayoutDocumentation(const FunctionDocumentation& documentation, std::u16string_view progId,
                                            UserRoles roles, UploadBeforePrint upload);
    std::u16string BuildSectionDocumentation(const FunctionDocumentation& documentation);

    CDTMBaseImpl& m_instance;
    IDeviceModel& m_model;
    std::map<std::int32_t, std::u16string> m_userDocumentations;
    std::map<std::int32_t, FunctionDocumentation> m_functionDocumentations;
    std::atomic<bool> m_isReadingAllowed = true;
};
