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

/// When a function is offered.
enum class Availability
{
    WithCommunication,
    WithoutCommunication,
    Always,
};

/// A function that carries itself out.
class IFunctionCommand
{
public:
    virtual ~IFunctionCommand() = default;
    /// Reports the end to the frame, too.
    virtual void Execute(const Text& invokeId, IDTMNotification& notification) = 0;
};

/// How a frame shows a function.
struct FunctionPresentation
{
    /// The phases in which it is offered; all when there are none.
    std::vector<Fdt::OperationPhase> operationPhases;
    bool isVisible = true;
    bool isChecked = false;
    /// A text or a key. The label takes its place when it is empty.
    std::u16string name = {};
};

/// One of the functions that an instance offers to the frame.
class CFunction
{
public:
    CFunction(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label);
    virtual ~CFunction() = default;

    std::int32_t GetId() const { return m_id; }
    virtual bool IsAvailable(Fdt::OperationPhase phase) const;

    const FunctionPresentation& GetPresentation() const { return m_presentation; }
    void SetPresentation(FunctionPresentation presentation) { m_presentation = std::move(presentation); }

    // In the current language, when they are keys.
    Text GetLabel() const;
    Text GetName() const;

private:
    std::int32_t m_id;
    const IDTMStatus& m_status;
    Availability m_availability;
    std::u16string m_label;
    FunctionPresentation m_presentation;
};

/// A function that opens a user interface. It is offered while that is not open.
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
