#pragma once

#include <cstdint>

class CUIEventBase;
class CustomDialog;
class ITextResource;

/// What views and controls need of the user interface that they belong to.
class IUIController
{
public:
    virtual ~IUIController() = default;

    /// Hands the event to the edit model before it returns. The edit model may refresh the whole view meanwhile, the
    /// raising control included. Returns whether the event was dealt with.
    virtual bool HandleEvent(CUIEventBase& event) = 0;

    virtual bool IsEditAllowed() const = 0;
    /// Whether what opens further windows or programs may be used.
    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual const ITextResource& GetTextResource() const = 0;

    /// Null when there is none with the id.
    virtual CustomDialog* FindDialog(std::int32_t) const { return nullptr; }

    /// A view has a new state.
    virtual void UpdateViewState(std::int32_t viewId) = 0;
    virtual void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) = 0;
};
