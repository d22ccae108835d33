#pragma once

#include "framework/Function.h"
#include "interfaces/FdtEnumerations.h"
#include "platform/xml/Document.h"

#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

class IDTMBaseCallback;
class IDTMNotification;

enum class Printable : bool
{
    No,
    Yes
};

/// Describes the functions of an instance to the frame, and carries them out.
class CFunctionManager
{
public:
    CFunctionManager(const IDTMStatus& status, IDTMNotification& notification, const CUIManager& uiManager,
                     IDTMBaseCallback& callback);
    ~CFunctionManager();

    // The label is a text or a key. Throws InvalidKey when the id is in use.
    CFunction& AddFunction(std::int32_t id, std::u16string_view label, Availability availability, Printable printable);
    CFunction& AddActiveXFunction(std::int32_t id, std::u16string_view label, std::u16string_view progId,
                                  Availability availability, Printable printable);
    CFunction& AddStandardFunction(std::int32_t id, Fdt::ApplicationId application, std::u16string_view progId,
                                   Availability availability, Printable printable);
    /// Adds a function whose entry comes from a template.
    CFunction& RegisterFunction(std::unique_ptr<CFunction> function);
    void SetDefaultFunctionId(std::int32_t id);

    // These replace the functions document. Keys in braces become texts of the current language.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(std::u16string_view path);
    /// Don't change the returned document. Later changes don't appear in it.
    Xml::Document GetDocument() const;

    /// Returns the functions document with the current state of each function.
    std::u16string GetXML(std::u16string_view operationPhase);
    /// An event tells the frame of the end. Throws for a function with a user interface, which the frame has to open
    /// itself.
    void ExecuteFunction(const Text& invokeId, std::u16string_view functionCall);

    /// Throws FunctionNotFound unless the last functions document has shown the function as enabled.
    void CheckFunctionEnabled(std::int32_t id) const;
    /// Throws FunctionNotFound unless the function can be printed.
    void CheckFunctionPrintable(std::int32_t id) const;

    // These return the control that is the user interface of a function.
    std::u16string FindActiveXProgId(std::u16string_view functionCall) const;
    /// Returns the id without braces.
    std::u16string FindActiveXClassId(std::u16string_view functionCall) const;

    /// Returns the document that names a function in calls to and from the frame.
    static std::u16string BuildFunctionCall(std::int32_t id,
                                            Fdt::OperationPhase phase = Fdt::OperationPhase::NotSupported,
                                            std::optional<Fdt::ApplicationId> application = std::nullopt);
    /// Returns the id of the function that such a document names, or 0 when it names none.
    static std::int32_t GetFunctionId(std::u16string_view functionCall);

private:
    template <typename Work>
    void ChangeDocument(const Work& work);
    void SetDocument(Xml::Document document);
    CFunction& Add(std::unique_ptr<CFunction> function, Xml::Node entry);
    void UpdateStatus(const Xml::Document& document, Fdt::OperationPhase phase) const;
    void CheckFunction(std::int32_t id, std::initializer_list<std::u16string_view> attributes) const;
    CFunction* FindFunction(std::int32_t id) const;

    const IDTMStatus& m_status;
    IDTMNotification& m_notification;
    const CUIManager& m_uiManager;
    IDTMBaseCallback& m_callback;
    std::map<std::int32_t, std::unique_ptr<CFunction>> m_functions;

    mutable std::mutex m_lock;
    Xml::Document m_document;
};
