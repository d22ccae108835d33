#pragma once

#include "platform/text/Text.h"

#include <cstdint>
#include <string>

class CUIManager;
class IDTMStatus;

/// When a function is offered.
enum class Availability
{
    WithCommunication,
    WithoutCommunication,
    Always,
};

/// One of the functions that an instance offers to the frame.
class CFunction
{
public:
    CFunction(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label);
    virtual ~CFunction() = default;

    std::int32_t GetId() const { return m_id; }
    virtual bool IsAvailable() const;

    /// In the current language, when the label is a key.
    Text GetLabel() const;

private:
    std::int32_t m_id;
    const IDTMStatus& m_status;
    Availability m_availability;
    std::u16string m_label;
};

/// A function that opens a user interface. It is offered while that is not open.
class CFunctionActiveX : public CFunction
{
public:
    CFunctionActiveX(std::int32_t id, const IDTMStatus& status, Availability availability, std::u16string label,
                     std::u16string progId, const CUIManager& uiManager);

    bool IsAvailable() const override;
    const std::u16string& GetProgId() const { return m_progId; }

private:
    std::u16string m_progId;
    const CUIManager& m_uiManager;
};
