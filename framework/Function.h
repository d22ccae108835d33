#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/text/Text.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

class CUIManager;
class IDTMNotification;
class IDTMStatus;

/// Tells when a function is offered.
enum class Availability
{
    WithCommunication,
    WithoutCommunication,
    Always,
};

/// Carries out a function in place of the concrete DTM.
class IFunctionCommand
{
public:
    virtual ~IFunctionCommand() = default;
    /// Must also report the end to the frame.
    virtual void Execute(const Text& invokeId, IDTMNotification& notification) = 0;
};

/// Tells how a frame shows a function.
struct FunctionPresentation
{
    /// A disabled function is never offered.
    bool isEnabled = true;
    /// The function is offered in these phases, or in all when there are none.
    std::vector<Fdt::OperationPhase> operationPhases = {};
    bool isVisible = true;
    bool isChecked = false;
    /// This is a text or a key. The label is shown when it is empty.
    std::u16string name = {};
};

/// Describes one of the functions that an instance offers to the frame.
class CFunction
{
public:
    CFunction(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label);
    virtual ~CFunction() = default;

    std::int32_t GetId() const { return m_id; }
    virtual bool IsAvailable(Fdt::OperationPhase phase) const;

    const FunctionPresentation& GetPresentation() const { return m_presentation; }
    void SetPresentation(FunctionPresentation presentation) { m_presentation = std::move(presentation); }

    // These return a text of the current language when a key was set.
    Text GetLabel() const;
    Text GetName() const;

private:
    std::int32_t m_id;
    const IDTMStatus& m_status;
    Availability m_availability;
    std::u16string m_label;
    FunctionPresentation m_presentation;
};

/// Opens a user interface. The function is offered while that is not open.
class CFunctionActiveX : public CFunction, public IFunctionCommand
{
public:
    CFunctionActiveX(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label,
                     std::u16string progId, const CUIManager& uiManager);

    bool IsAvailable(Fdt::OperationPhase phase) const override;
    /// Asks the frame to open the user interface.
    void Execute(const Text& invokeId, IDTMNotification& notification) override;
    const std::u16string& GetProgId() const { return m_progId; }

private:
    std::u16string m_progId;
    const CUIManager& m_uiManager;
};
