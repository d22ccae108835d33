/*
 * Gives framework tests a real CDTMBaseImpl that runs against a FrameHost, with the test in the
 * place of the concrete DTM. The implementation calls back into TestInstance, which answers from
 * its public members, so a test steers it by setting them and finds the reported changes in
 * events. The constructor hands over the frame and the tag; InitNew then registers the stored
 * objects and publishes them.
 */
#pragma once

#include "frame/FrameHost.h"
#include "framework/DTMBaseImpl.h"
#include "framework/SlaveAddressInfo.h"
#include "framework/StringObject.h"
#include "platform/threads/Apartment.h"

#include <functional>
#include <memory>

/// What a device would store. The test may run something when it is read or written, to make it fail.
class StoredText : public CStringObject
{
public:
    // Runs after the base has taken the text, so a throw leaves the new value in place. A throw
    // from onWrite comes before any text is made.
    std::function<void()> onRead;
    std::function<void()> onWrite;

    void ReadFromXML(std::u16string_view text) override
    {
        CStringObject::ReadFromXML(text);
        if (onRead)
            onRead();
    }
    std::u16string WriteToXML() const override
    {
        if (onWrite)
            onWrite();
        return CStringObject::WriteToXML();
    }
};

/// An instance below the calls of the frame: a tag, an address and some data, which it stores.
class TestInstance : public IDTMBaseCallback
{
public:
    static constexpr std::u16string_view DeviceType =
        u"<fdt:DtmDeviceType xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><fdt:VersionInformation name=\"Valve\"/>"
        u"<fdt:BusCategories><fdt:BusCategory busCategory=\"HART\"/></fdt:BusCategories></fdt:DtmDeviceType>";

    CStringObject tag;
    CSlaveAddressInfo address;
    StoredText data;
    std::vector<StatusChange> events;
    std::function<void(CDTMParameterDocument&)> fillParameters;
    // Must be set before a function is invoked. Unlike fillParameters it is called unchecked, and
    // an empty std::function throws std::bad_function_call.
    std::function<FunctionResult()> invokeFunction;

    const ComPtr<FrameHost> frame = MakeCom<FrameHost>();

    TestInstance()
    {
        m_impl->Initialize();
        m_impl->GetFrameInterfaces().SetFdtContainer(frame.Get());
        m_impl->GetStatus().SetSystemTag(u"FV");
    }
    // Terminate runs in the destructor's body, while the members and the callbacks it may reach
    // still exist.
    ~TestInstance() override { m_impl->Terminate(); }

    CDTMBaseImpl& operator*() { return *m_impl; }
    CPersistenceManager& Persistence() { return m_impl->GetPersistenceManager(); }

    /// As the frame's first call does it.
    void InitNew()
    {
        const CDeviceType deviceType(DeviceType, &m_impl->GetStatus());
        // Comes before Publish, so that the objects are registered by then.
        Callback_InitNew(deviceType);
        m_impl->GetDeviceType() = deviceType;
        Persistence().Publish(CPersistenceManager::Serialise::Always, CPersistenceManager::SaveRequest::None);
    }

    Text Callback_GetTag() const override { return tag.GetValue(); }
    bool Callback_IsDeviceTypeSupported(const CDeviceType& deviceType) override
    {
        return deviceType.GetVerInfo_Name() == u"Valve";
    }
    void Callback_InitNew(const CDeviceType&) override
    {
        // These are members declared before m_impl, so they outlive its reference to the
        // implementation.
        for (IPersistence* object : std::initializer_list<IPersistence*>{&tag, &address, &data})
            Persistence().AddPersistentObject(*object);
        address.SetSlaveAddress(0);
    }
    void Callback_OnStatusChanged(StatusChange event) override { events.push_back(event); }
    void Callback_FillParameterDocument(CDTMParameterDocument& document) override
    {
        document.SetBusInformation(address);
        if (fillParameters)
            fillParameters(document);
    }
    FunctionResult Callback_InvokeFunction(std::int32_t, const Text&) override { return invokeFunction(); }

private:
    // Stands before m_impl, so that the implementation is created inside the apartment.
    const Threading::ApartmentScope m_apartment;
    const std::shared_ptr<CDTMBaseImpl> m_impl = std::make_shared<CDTMBaseImpl>(*this);
};
