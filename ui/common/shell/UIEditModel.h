#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/com/ComPtr.h"

#include <cstdint>
#include <string>

class CUIController;
class CUIEventBase;
class ITextResource;

/// What an edit model works with. All of it stays valid until `Shutdown` has returned.
struct EditModelContext
{
    CUIController& controller;
    const ITextResource& texts;
    ComPtr<IUnknown> dtm;
    /// The frame's id for the control. The frame needs it to close the control.
    std::u16string invokeId;
    /// The core also uses it to identify the control.
    std::u16string progId;
    std::u16string functionCall;
};

/// Turns the user's actions into changes to the instance's data. Each user interface has its own.
class IUIEditModel
{
public:
    virtual ~IUIEditModel() = default;

    virtual void Init(const EditModelContext& context) = 0;
    /// Called when the user interface is ready. The model builds its views here.
    virtual void OnInitialized() = 0;
    /// The last call to the model.
    virtual void Shutdown() = 0;

    virtual bool HandleEvent(CUIEventBase& event) = 0;
    /// Called for each notification from the core.
    virtual void UpdateUI(UpdateCode code, const std::u16string& text) = 0;

    virtual bool IsEditAllowed() const = 0;
    /// Returns whether the user has the right to edit. What he is entering is kept as long as he has it.
    virtual bool HasEditRight() const = 0;
    /// Returns whether the window may close. May ask the user.
    virtual bool CanClose() = 0;
    /// Called when the state of a view has changed.
    virtual void UpdateDataSetState(std::int32_t viewId) = 0;
    virtual void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) = 0;
};
