/*
 * Checks the XML documents that instances produce against the schemas of FDT 1.2 and 1.2.1. Write
 * builds an instance with nearly everything it can hold and returns its parameter, information and
 * function documents in the form for 1.2.1. These must be valid there as they are, and for 1.2
 * only after the tag filter has been through them. Function calls, documentation and user dialogs
 * are checked against both versions unfiltered, and the last test takes its documents from a DTM
 * through the calls a frame uses.
 */
#include "framework/DTMInformationDocument.h"
#include "framework/Documentation.h"
#include "framework/XMLTagFilter.h"
#include "interfaces/ChannelConfiguration.h"
#include "interfaces/fdt/FdtChannel.h"
#include "runtime/UserDialog.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/framework/TestDtm.h"
#include "tests/framework/TestInstance.h"

#include <gtest/gtest.h>

namespace {

/// A channel that says what it can do.
class Channel : public ComObject<IFdtChannel, IChannelConfiguration>
{
public:
    // The slash and the apostrophe are there to test the writing: an apostrophe can end an
    // attribute value or a quoted text in a query.
    HRESULT GetChannelPath(Text* path) override
    {
        *path = u"FV/channel'1";
        return S_OK;
    }
    HRESULT GetChannelTypeFlags(std::uint32_t* flags) override
    {
        *flags = 5;
        return S_OK;
    }
    HRESULT GetSupportedProtocolsXML(Text* protocols) override
    {
        // Takes the protocols from a real device type, so the channel answers with XML in the form
        // the framework itself writes.
        CDeviceType deviceType(TestInstance::DeviceType, nullptr);
        *protocols = deviceType.ExtractRequiredProtocols();
        return S_OK;
    }
    // The calls from here on are not implemented, so the documents must become valid with what the
    // three above answer.
    HRESULT GetChannelParameters(const Text&, const Text&, Text*) override { return E_NOTIMPL; }
    HRESULT SetChannelParameters(const Text&, const Text&, const Text&, VariantBool*) override { return E_NOTIMPL; }
    HRESULT SetParameterXML(const Text&) override { return E_NOTIMPL; }
    HRESULT GetParameterXML(Text*) override { return E_NOTIMPL; }
    HRESULT IsChannelProtected(VariantBool*) override { return E_NOTIMPL; }
    HRESULT GetChannelId(Text*) override { return E_NOTIMPL; }
    HRESULT SetChannelId(const Text&) override { return E_NOTIMPL; }
    HRESULT GetChannelTag(Text*) override { return E_NOTIMPL; }
    HRESULT SetChannelTag(const Text&) override { return E_NOTIMPL; }
    HRESULT AddSupportedProtocol(const Text&, const Text&) override { return E_NOTIMPL; }
};

/// With all that version 1.2 doesn't know.
void Extend(CDeviceType& deviceType)
{
    using enum Fdt::DeviceGraphicState;
    deviceType.SetVersionInfo({.name = u"Valve", .vendor = u"Maker", .version = u"1.0", .date = u"2024-05-01"});
    deviceType.SetDeviceTypeId(233);
    deviceType.SetDtmDevTypeID(u"valve");
    deviceType.SetDtmDevTypeIDVersion(1);
    // Pictures for two states, a language and both kinds of communication: details that make the
    // document richer than the bare test device type.
    deviceType.AddDeviceIcon(Device, u"device.ico");
    deviceType.AddDeviceIcon(Diagnosis, u"diagnosis.ico");
    deviceType.AddDeviceBitmap(Device, u"device.bmp");
    deviceType.AddDtmDocument(Fdt::DocumentClassification::Help, 9, {.label = u"Help", .path = u"help.html"});
    deviceType.AddBusCategory(u"HART", u"HART", CDeviceType::Communication::Both);
    // The current format has to come first, as a supported one is dropped while there is no
    // current one.
    deviceType.AddCurrentDataSetFormat(u"2", u"");
    deviceType.AddSupportedDataSetFormat(u"1", Fdt::LevelOfSupport::Full, u"old");
}

struct Documents
{
    std::u16string parameters;
    std::u16string information;
    std::u16string functions;
};

// Fills a fresh instance and collects what it writes. The same instance serves all three
// documents, but the information document gets a device type of its own.
Documents Write(TestInstance& instance)
{
    CDTMBaseImpl& parts = *instance;
    // Set before anything is written, because the version decides what goes into the documents:
    // release and build, for example, are left out for 1.2.
    parts.GetStatus().SetFdtVersion(Fdt::Version::V1_2_1);
    instance.InitNew();
    // The setters fail on a device type that has no element, so this waits until the instance is
    // set up.
    Extend(parts.GetDeviceType());
    parts.GetChannels().Add(u"1", MakeCom<Channel>().Query<IFdtChannel>());
    // The device type and the channel are complete at this point; what is added to them later
    // would need another fill.
    parts.GetParameterDocument().FillTemplate(
        {parts.GetStatus(), parts.GetPersistenceManager(), parts.GetDeviceType(), parts.GetChannels(), instance});

    CDTMInformationDocument information(parts.GetStatus());
    // The version elements and the list of device types are there but empty, to be filled by the
    // calls below.
    information.LoadTemplate(
        u"<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
        u"<DtmInfo><FDTVersion/><fdt:VersionInformation/><DtmDeviceTypes/></DtmInfo></FDT>");
    information.SetVersionInformation({.name = u"Valves"});
    information.SetFdtVersion({.major = 1, .minor = 2, .release = 1, .build = 42});
    information.AddSchemaPath(u"HART", u"schemas");
    // Not the instance's device type, since one that is added stays tied to the document and
    // shares its element.
    CDeviceType deviceType(TestInstance::DeviceType, nullptr);
    Extend(deviceType);
    information.AddDeviceType(deviceType);

    CFunctionManager& functions = parts.GetFunctionManager();
    functions.AddFunction(1, u"Report", Availability::Always, Printable::No);
    functions.AddActiveXFunction(2, u"About", u"About.Control", Availability::Always, Printable::No);
    functions.AddStandardFunction(3, Fdt::ApplicationId::Diagnosis, u"A", Availability::Always, Printable::Yes);
    functions.AddStandardFunction(4, Fdt::ApplicationId::Calibration, u"B", Availability::Always, Printable::Yes);
    functions.SetDefaultFunctionId(2);

    return {
        .parameters = parts.GetParameterDocument().GetXML(),
        .information = information.GetXML(),
        .functions = functions.GetXML(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml' operationPhase='runtime'/>"),
    };
}

} // namespace

TEST(DocumentSchemasTests, NewFramesKnowAllThatInstancesWrite)
{
    const FrameSchemas schemas("1.2.1");
    TestInstance instance;
    const Documents documents = Write(instance);
    // FindFault answers with an empty text when the document is valid, and otherwise with the
    // fault, which then shows in the test output.
    EXPECT_EQ(schemas.FindFault(documents.parameters), "");
    EXPECT_EQ(schemas.FindFault(documents.information), "");
    EXPECT_EQ(schemas.FindFault(documents.functions), "");
}

TEST(DocumentSchemasTests, OldFramesKnowWhatTheFilterLeaves)
{
    const FrameSchemas schemas("1.2");
    TestInstance instance;
    const Documents documents = Write(instance);
    const CXMLTagFilter filter(u"FV");
    // Each document is first shown to be invalid for 1.2. Without that, the check after the filter
    // would also pass if the sample held nothing to be filtered.
    EXPECT_NE(schemas.FindFault(documents.parameters), "");
    EXPECT_EQ(schemas.FindFault(filter.FilterParameterDocument(documents.parameters)), "");
    EXPECT_NE(schemas.FindFault(documents.information), "");
    EXPECT_EQ(schemas.FindFault(filter.FilterInformationDocument(documents.information)), "");
    EXPECT_NE(schemas.FindFault(documents.functions), "");
    EXPECT_EQ(schemas.FindFault(filter.FilterFunctionsDocument(documents.functions)), "");
}

TEST(DocumentSchemasTests, AllFramesKnowTheOtherDocuments)
{
    for (const auto* version : {"1.2", "1.2.1"}) {
        SCOPED_TRACE(version);
        const FrameSchemas schemas(version);
        EXPECT_EQ(schemas.FindFault(CFunctionManager::BuildFunctionCall(3)), "");
        // The phase and the application are optional, so the call is checked with and without
        // them.
        EXPECT_EQ(schemas.FindFault(CFunctionManager::BuildFunctionCall(3, Fdt::OperationPhase::Runtime,
                                                                        Fdt::ApplicationId::Observe)),
                  "");

        CDocumentation documentation;
        documentation.Initialize(u"Valve", {.name = u"Valve"}, u"FV-101");
        // The variable below goes into this list. The list is never closed here, and GetXML has to
        // give a complete document all the same.
        documentation.PushVariableList(u"Control");
        documentation.AddDocumentVariable(u"Setpoint", u"50", Fdt::StatusFlag::Warning);
        // The empty texts here and in the graphic variable are edge cases: leaving them out must
        // not make the document invalid.
        documentation.AddRange(u"0", u"");
        documentation.AddUnit(u"%");
        documentation.AddGraphicDocumentVariable(u"", u"valve.png");
        EXPECT_EQ(schemas.FindFault(documentation.GetXML()), "");

        TestInstance instance;
        // It throws when the message is not valid.
        CUserDialog((*instance).GetContainerServices()).ShowDialog(Fdt::MessageType::Stop, u"FV-101", u"No air.");
    }
}

/// The frame gets what it knows, by its own calls.
TEST(DocumentSchemasTests, OldFramesGetTheirOwnDocuments)
{
    // Joins the thread to a COM apartment before the first object is made, and outside the loop,
    // so that it outlives each DTM.
    const Threading::ApartmentScope joined;
    for (const std::string version : {"1.2", "1.2.1"}) {
        SCOPED_TRACE(version);
        const FrameSchemas schemas(version);
        const auto dtm = MakeCom<TestDtm>();
        ASSERT_TRUE(dtm->Initialize());
        dtm->GetDeviceType().ReadFromXML(TestDtm::DeviceType);
        // Comes after the read, which gives the device type the element that the setters need.
        Extend(dtm->GetDeviceType());
        dtm->GetFunctionManager().AddStandardFunction(1, Fdt::ApplicationId::Calibration, u"A", Availability::Always,
                                                      Printable::Yes);
        // Forced, to reach Configured directly without the legal steps that lead there.
        dtm->GetStatus().SetState(DtmState::Configured, {}, StateChange::Forced);

        Text parameters;
        Text functions;
        EXPECT_EQ(S_OK, dtm->GetParameters({}, &parameters));
        EXPECT_EQ(S_OK, dtm->GetFunctions(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &functions));
        EXPECT_EQ(schemas.FindFault(parameters), "");
        EXPECT_EQ(schemas.FindFault(functions), "");
        const bool isNew = version == "1.2.1";
        // Being valid is not enough, since a document with too much taken out would be valid too.
        // The search ties the presence of the newer elements to the version.
        EXPECT_EQ(parameters.View().find(u"DeviceBitmap") != std::u16string_view::npos, isNew);
        EXPECT_EQ(functions.View().find(u"StandardFunction") != std::u16string_view::npos, isNew);
    }
}
