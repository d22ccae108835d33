#pragma once

#include <cstdint>

class CUIEventBase;
class CustomDialog;
class ITextResource;

/// Gives views and controls access to their user interface.
class IUIController
{
public:
    virtual ~IUIController() = default;

    /// Passes the event to the edit model before it returns. The edit model may refresh the whole view meanwhile,
    /// including the control that raised the event. Returns whether the event was dealt with.
    virtual bool HandleEvent(CUIEventBase& event) = 0;

    virtual bool IsEditAllowed() const = 0;
    /// Returns whether the user has the right to edit. He keeps it while the device can't be reached.
    virtual bool HasEditRight() const { return IsEditAllowed(); }
    /// Returns whether controls may open other windows or programs.
    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual const ITextResource& GetTextResource() const = 0;

    /// Returns null when there is no dialog with the id.
    virtual CustomDialog* FindDialog(std::int32_t) const { return nullptr; }

    /// Call it when the state of a view has changed.
    virtual void UpdateViewState(std::int32_t viewId) = 0;
    virtual void ShowHelp(std::int32_t viewId, std::uint32_t helpContextId) = 0;
};
