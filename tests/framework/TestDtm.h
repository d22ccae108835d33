/*
 * Supplies a DTM whose behaviour a test steers through a map of functions. The base class calls
 * the overrides; most of those with a decision to make look up their name through Run, which
 * agrees if the test has entered nothing, while others return fixed texts. Configure takes a new
 * instance through the calls that a frame makes.
 */
#pragma once

#include "framework/DTMBase.h"
#include "platform/com/ComObject.h"

#include <functional>
#include <map>
#include <string>

/// A concrete DTM without a device. It agrees to everything unless the test says otherwise.
class TestDtm final : public ComObjectOn<CDTMBase, IDtm, IDtmActiveXInformation, IDTMBaseServices, IDtmInformation,
                                         IDtmParameter, IFdtEvents, IDtmChannel, IDtmInformation2, IPersistStreamInit>
{
public:
    static constexpr std::u16string_view DeviceType =
        u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><fdt:VersionInformation name=\"Valve\"/>"
        u"<fdt:BusCategories><fdt:BusCategory busCategory=\"HART\"/></fdt:BusCategories></fdt:DtmDeviceType>";
    static constexpr std::u16string_view Operator =
        u"<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\"><FDTUserInformation userLevel=\"operator\"/></FDT>";

    // Terminate must run here, while the overrides and the members they use still exist; in the
    // base class's destructor they would be gone.
    ~TestDtm() override { Terminate(); }

    /// Brings a new instance into use, as a frame does it.
    bool Configure(IFdtContainer* frame)
    {
        VariantBool answer = VARIANT_FALSE;
        // The order matters: first the empty instance, then frame and system tag, then device
        // type, then user. The result is the answer that stands after the last step.
        InitNew();
        Environment(u"SYSTEM", frame, &answer);
        InitNew(DeviceType, &answer);
        Config(Operator, &answer);
        return IsTrue(answer);
    }

    /// What a callback does, by its name. It may throw; its answer is that of the callback.
    std::map<std::string, std::function<bool()>> callbacks;
    /// The collection of channels that it brings.
    const ComPtr<CChannelDictionary> channels = MakeCom<CChannelDictionary>();

    // The callback's answer is dropped, but it still runs and may throw.
    void Callback_SetLanguage(const Text&) override { Run("SetLanguage"); }
    Text Callback_GetTag() const override { return u"VALVE"; }
    bool Callback_IsDeviceTypeSupported(const CDeviceType&) override { return Run("IsDeviceTypeSupported"); }
    bool Callback_SetCommunication() override { return Run("SetCommunication"); }
    bool Callback_ReleaseCommunication() override { return Run("ReleaseCommunication"); }
    bool Callback_PrepareToRelease() override { return Run("PrepareToRelease"); }
    bool Callback_PrepareToDelete() override { return Run("PrepareToDelete"); }
    CommunicationRelease Callback_PrepareToReleaseCommunication() override
    {
        return Run("PrepareToReleaseCommunication") ? CommunicationRelease::Done : CommunicationRelease::Refused;
    }
    bool Callback_SetParameterDocument(CDTMParameterDocument&) override { return Run("SetParameterDocument"); }
    Text Callback_GetInformation() override { return u"<FDT xmlns=\"x-schema:DTMInformationSchema.xml\"/>"; }
    Text Callback_GetDeviceIdentificationInformation(const CDeviceType&, const Text&) override
    {
        return u"<identification/>";
    }
    FunctionResult Callback_InvokeFunction(std::int32_t, const Text&) override
    {
        return Run("InvokeFunction") ? FunctionResult::Succeeded : FunctionResult::Failed;
    }
    // Hands out the same collection each time, so a test can fill it beforehand.
    ComPtr<CChannelDictionary> OnCreateChannelCollection() override { return channels; }
    Text GetDeviceDescription() const override { return u"Positioner"; }
    Variant Callback_GetItem(const Text& name) override
    {
        // Runs for its effects or an exception; the item's value is simply its name.
        Run("GetItem");
        return name;
    }

private:
    // A name without an entry means true, so a misspelt one goes unnoticed. Entering a function
    // for "PrepareToRelease" that returns false makes the DTM refuse its release.
    bool Run(const std::string& name) const
    {
        const auto callback = callbacks.find(name);
        return callback == callbacks.end() || callback->second();
    }
};
