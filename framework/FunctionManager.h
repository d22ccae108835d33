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

/// The functions of an instance: the document in which the frame finds them, and what happens when it calls one.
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
    /// For a function whose entry comes from a template.
    CFunction& RegisterFunction(std::unique_ptr<CFunction> function);
    void SetDefaultFunctionId(std::int32_t id);

    // Replace the functions document; keys in braces become texts of the current language.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(std::u16string_view path);
    /// Read only. Later changes don't appear in it.
    Xml::Document GetDocument() const;

    /// The functions document with the current state of each function.
    std::u16string GetXML(std::u16string_view operationPhase);
    /// The frame hears of the end by an event. A function with a user interface is not executed, but refused.
    void ExecuteFunction(const Text& invokeId, std::u16string_view functionCall);

    /// Throws FunctionNotFound unless the last functions document has shown the function as enabled.
    void CheckFunctionEnabled(std::int32_t id) const;
    /// Throws FunctionNotFound unless the function can be printed.
    void CheckFunctionPrintable(std::int32_t id) const;

    // The control that is the user interface of a function.
    std::u16string FindActiveXProgId(std::u16string_view functionCall) const;
    /// As a text without braces.
    std::u16string FindActiveXClassId(std::u16string_view functionCall) const;

    /// The document by which the frame is asked to run or print a function.
    static std::u16string BuildFunctionCall(std::int32_t id,
                                            Fdt::OperationPhase phase = Fdt::OperationPhase::NotSupported,
                                            std::optional<Fdt::ApplicationId> application = std::nullopt);
    /// The function that such a document names; 0 when it names none.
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
