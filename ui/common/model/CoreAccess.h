#pragma once

#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UserInteraction.h"
#include "platform/com/ComPtr.h"
#include "ui/common/controls/ControlData.h"

#include <string>
#include <string_view>

/// Gives an edit model access to the core of its instance, for one data set. Failed calls throw a `ComError`.
class CoreAccess
{
public:
    CoreAccess() = default;
    /// Calls to an interface that the core lacks fail with E_POINTER. The key identifies the control to the core.
    CoreAccess(const ComPtr<IUnknown>& dtm, DataSetCode dataSetCode, std::u16string controlKey);

    // Pages and their values.

    std::u16string GetLayoutDescription() const;
    std::u16string GetViewLayoutDescription(std::int32_t viewId) const;
    ViewData GetViewData(std::u16string_view controls) const;
    /// Returns the data of all parameters in a view without asking the device.
    ViewData GetViewDataByViewId(std::int32_t viewId) const;
    /// Returns the data of one parameter.
    ViewData GetParameterData(std::int32_t parameterId) const;
    /// Returns the same as a document for any data set, and tells the kind of the parameter.
    std::u16string GetParameterDescription(DataSetCode dataSet, std::int32_t parameterId,
                                           ParameterTypeClass& typeClass) const;
    /// Returns why the value was refused, or nothing.
    std::u16string SetParameterValue(std::int32_t parameterId, std::u16string_view value) const;
    void RequestParameterRead(std::int32_t parameterId) const;
    void CancelParameterReads() const;
    bool ManageEditSession(EditSessionAction action, std::u16string_view text = {}) const;

    // Methods of the device.

    bool RunMethod(std::u16string_view name) const;
    void CancelMethod() const;
    void SetMethodResponse(std::u16string_view page) const;

    // The instance.

    std::u16string GetDTMInfo() const;
    Variant GetProperty(std::u16string_view name) const;
    std::u16string GetTextProperty(std::u16string_view name) const { return ToText(GetProperty(name)).ToString(); }
    void SetProperty(std::u16string_view name, const Variant& value) const;
    void CloseRequest(std::u16string_view invokeId) const;

    // Messages to the user, through the frame. They return when the user has answered.

    void ShowMessage(Fdt::MessageType type, std::u16string_view title, std::u16string_view text) const;
    Fdt::PressedButton Ask(std::u16string_view title, std::u16string_view question, Fdt::MessageButtons buttons,
                           Fdt::DefaultButton defaultButton) const;

private:
    ComPtr<IDTMBaseServices> m_services;
    ComPtr<IParameterAccess> m_parameters;
    ComPtr<IMethodInteraction> m_methods;
    ComPtr<IUserInteraction> m_user;
    DataSetCode m_dataSetCode = DataSetCode::Unset;
    std::u16string m_controlKey;
};
