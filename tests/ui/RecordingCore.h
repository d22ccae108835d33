#pragma once

#include "interfaces/DTMBaseServices.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/UserInteraction.h"
#include "platform/com/ComObject.h"
#include "platform/text/Utf8.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

inline std::string NameOf(EditSessionAction action)
{
    using enum EditSessionAction;
    static const std::map<EditSessionAction, const char*> names = {
        {CheckConsistency, "CheckConsistency"},
        {CancelConsistencyUpload, "CancelConsistencyUpload"},
        {Commit, "Commit"},
        {Cancel, "Cancel"},
        {ReadParameter, "ReadParameter"},
        {WriteParameter, "WriteParameter"},
        {CancelReads, "CancelReads"},
        {CancelWrites, "CancelWrites"},
        {Print, "Print"},
        {RegisterUserDocumentation, "RegisterUserDocumentation"},
        {ReportUploadFailure, "ReportUploadFailure"},
        {RunPreEditActions, "RunPreEditActions"},
        {RunPostEditActions, "RunPostEditActions"},
        {ConfirmClose, "ConfirmClose"},
        {ApplyValue, "ApplyValue"},
        {RefreshNavigation, "RefreshNavigation"},
        {ExecuteCommand, "ExecuteCommand"}};
    return names.at(action);
}

/// A core for edit models. It records calls that change something, and gives the answers that a test sets.
class RecordingCore : public ComObject<IDTMBaseServices, IParameterAccess, IMethodInteraction, IUserInteraction>
{
public:
    std::vector<std::string> calls;
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

    Text layout = u"<UILayoutDescription/>";
    std::map<std::int32_t, Text> viewLayouts;
    Text viewData = u"<ViewData/>";
    std::map<std::u16string, Variant, std::less<>> properties;
    /// The answers to the next values that are set.
    Text refusal;
    HRESULT resultOfSetting = S_OK;
    Fdt::PressedButton answer = Fdt::PressedButton::Cancel;
    /// What happens while the user is being asked.
    std::function<void(std::string_view question)> onQuestion = [](std::string_view) {};
    VariantBool startsMethods = VARIANT_TRUE;
    /// Whether the device runs an action before or after an edit.
    std::set<EditSessionAction> startedEditActions;
    Text information = u"<DTMInfo/>";
    /// These parameters are recorded by name, and all others by their ids.
    std::map<std::int32_t, std::string> parameterNames;

    // IDTMBaseServices
    HRESULT CloseRequest(const Text&) override { return Note("close"); }
    HRESULT GetText(const Text& key, Text* text) override { return Answer(text, key); }
    HRESULT LockDataSet(VariantBool* locked) override { return Answer(locked, VARIANT_TRUE); }
    HRESULT UnlockDataSet(VariantBool* unlocked) override { return Answer(unlocked, VARIANT_TRUE); }
    HRESULT GetVersionInfo(Text* version) override { return Answer(version, Text()); }
    HRESULT GetDTMInfo(Text* text) override { return Answer(text, information); }
    HRESULT GetProperty(const Text& name, Variant* value) override
    {
        const auto property = properties.find(name.View());
        return Answer(value, property == properties.end() ? Variant() : property->second);
    }
    HRESULT SetProperty(const Text& name, const Variant& value, VariantBool* accepted) override
    {
        Note(ToUtf8(name) + "=" + ToUtf8(ToText(value)));
        return Answer(accepted, VARIANT_TRUE);
    }
    HRESULT RegisterActiveXControl(const Text&, const Text&, IDtmActiveXControl*, VariantBool,
                                   VariantBool* registered) override
    {
        return Answer(registered, VARIANT_TRUE);
    }
    HRESULT UnregisterActiveXControl(const Text&, VariantBool, VariantBool* done) override
    {
        return Answer(done, VARIANT_TRUE);
    }

    // IParameterAccess
    HRESULT GetLayoutDescription(const Text&, DataSetCode, Text* description) override
    {
        return Answer(description, layout);
    }
    HRESULT GetViewDataByViewId(const Text&, DataSetCode, std::int32_t, Text* answered) override
    {
        return Answer(answered, viewData);
    }
    HRESULT GetViewData(DataSetCode, const Text&, Text* answered) override { return Answer(answered, viewData); }
    HRESULT GetParameterDescription(DataSetCode, std::int32_t, ParameterTypeClass*, Text* description) override
    {
        return Answer(description, viewData);
    }
    HRESULT SetParameterValue(DataSetCode, std::int32_t parameterId, const Text& value, Text* reason) override
    {
        Note(NameOfParameter(parameterId) + "=" + ToUtf8(value));
        *reason = refusal;
        return resultOfSetting;
    }
    HRESULT RequestParameterRead(DataSetCode, const Text&, std::int32_t parameterId, VariantBool,
                                 VariantBool* accepted) override
    {
        Note("read " + NameOfParameter(parameterId));
        return Answer(accepted, VARIANT_TRUE);
    }
    HRESULT RequestParameterWrite(DataSetCode, const Text&, std::int32_t, VariantBool, VariantBool* accepted) override
    {
        return Answer(accepted, VARIANT_TRUE);
    }
    HRESULT CancelParameterReads(const Text&, VariantBool, VariantBool* done) override
    {
        return Answer(done, VARIANT_TRUE);
    }
    HRESULT CancelParameterWrites(const Text&, VariantBool, VariantBool* done) override
    {
        return Answer(done, VARIANT_TRUE);
    }
    HRESULT ManageEditSession(DataSetCode, EditSessionAction action, const Text& text, VariantBool* result) override
    {
        Note("session " + NameOf(action));
        if (action == EditSessionAction::ApplyValue || text == RepeatedCheck)
            Note(ToUtf8(text));
        return Answer(result, ToVariantBool(startedEditActions.contains(action)));
    }
    HRESULT GetFunctionId(const Text&, DataSetCode*) override { return S_OK; }
    HRESULT GetViewLayoutDescription(const Text&, DataSetCode, std::int32_t viewId, Text* description) override
    {
        return Answer(description, viewLayouts[viewId]);
    }

    // IMethodInteraction
    HRESULT RunMethod(const Text&, const Text& name, VariantBool* started) override
    {
        Note("run " + ToUtf8(name));
        return Answer(started, startsMethods);
    }
    HRESULT CancelMethod(VariantBool* done) override
    {
        Note("cancel method");
        return Answer(done, VARIANT_TRUE);
    }
    HRESULT SetMethodResponse(const Text& response, VariantBool* done) override
    {
        Note(ToUtf8(response));
        return Answer(done, VARIANT_TRUE);
    }

    // IUserInteraction
    HRESULT ShowMessage(Fdt::MessageType, const Text&, const Text& message) override { return Note(ToUtf8(message)); }
    HRESULT ShowMessageBox(Fdt::MessageType, const Text&, const Text& message, Fdt::MessageButtons, Fdt::DefaultButton,
                           Fdt::PressedButton* pressed) override
    {
        Note(ToUtf8(message));
        onQuestion(ToUtf8(message));
        return Answer(pressed, answer);
    }

private:
    std::string NameOfParameter(std::int32_t id) const
    {
        const auto name = parameterNames.find(id);
        return name == parameterNames.end() ? std::to_string(id) : name->second;
    }
    HRESULT Note(std::string call)
    {
        calls.push_back(std::move(call));
        return S_OK;
    }
    template <typename Value>
    static HRESULT Answer(Value* result, const Value& value)
    {
        *result = value;
        return S_OK;
    }
};
