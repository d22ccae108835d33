/*
 * Checks CChannel and CLinkedDTMList between a frame and the instance that owns the channel. Calls
 * come in as the frame would make them; the channel tests state, protocol and parameters itself
 * and passes the rest on to Handler for communication or to Owner for questions about children and
 * parameters. The fixture's TestInstance supplies the implementation, its repository and a
 * FrameHost, in which a Child is registered as "PUMP". The tests read the outcome from the
 * accepted flags, the returned documents, the mocks and the calls recorded by the frame.
 */
#include "framework/channels/Channel.h"
#include "framework/channels/ChannelInterfaces.h"
#include "framework/channels/DTMProxy.h"
#include "framework/channels/DtmDeviceList.h"
#include "framework/channels/LinkedDTMList.h"
#include "interfaces/FdtProtocols.h"
#include "interfaces/fdt/DtmParameter.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/Repository.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/framework/TestInstance.h"

#include <gmock/gmock.h>

using testing::_;
using testing::HasSubstr;
using testing::NiceMock;
using testing::Return;

namespace {

// Receives the communication calls that the channel lets through. Without a set action each one
// answers false, which the channel's caller sees as a refusal.
struct Handler : IChannelCommunicationHandler
{
    MOCK_METHOD(bool, ConnectRequest, (IFdtCommunicationEvents*, const Text&, const Text&, const Text&), (override));
    MOCK_METHOD(bool, DisconnectRequest, (const Text&, const Text&), (override));
    MOCK_METHOD(bool, TransactionRequest, (const Text&, const Text&), (override));
    MOCK_METHOD(void, Abort, (const Text&), (override));
    MOCK_METHOD(bool, SequenceBegin, (const Text&), (override));
    MOCK_METHOD(bool, SequenceStart, (const Text&), (override));
    MOCK_METHOD(bool, SequenceEnd, (const Text&), (override));
    MOCK_METHOD(bool, ScanRequest, (const Text&), (override));
    MOCK_METHOD(bool, ChannelScanRequest, (const Text&, const Text&), (override));
    MOCK_METHOD(bool, CancelAction, (const Text&), (override));
};

// Decides about parameters and children. Its answers are false by default, so a test that expects
// acceptance has to set an action.
struct Owner : IChannelOwner
{
    MOCK_METHOD(Text, GetChannelParameters, (const Text&, const Text&), (override));
    MOCK_METHOD(bool, AcceptChannelParameters, (const Text&, const Text&, const Text&), (override));
    MOCK_METHOD(bool, ValidateChild, (const Text&, CDTMProxy&, ChildChange), (override));
    MOCK_METHOD(void, OnChildChanged, (const Text&, CDTMProxy&, ChildChange), (override));
    MOCK_METHOD(void, SetChildrenAddresses, (const Text&, CDtmDeviceList&), (override));
};

/// An instance below the channel.
class Child : public ComObject<IDtmParameter>
{
public:
    // The tests rely on these values: the tag P-1, the name Pump, the slave address 7 and the HART
    // identifier as the one bus category.
    Text parameters = u"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                      u"<fdt:DtmDeviceType><fdt:VersionInformation name='Pump'/><fdt:BusCategories><fdt:BusCategory "
                      u"busCategory='036d1498-387b-11d4-86e1-00e0987270b9'/></fdt:BusCategories></fdt:DtmDeviceType>"
                      u"<DtmDevice fdt:tag='P-1'><BusInformation><SlaveAddress slaveAddress='7'/></BusInformation>"
                      u"</DtmDevice></FDT>";
    // The answer to SetParameters. It is independent of keeps, so a child can accept a document
    // without storing it, or store one that it refuses.
    VariantBool accepts = VARIANT_TRUE;
    bool keeps = true;

    HRESULT GetParameters(const Text&, Text* xml) override
    {
        *xml = parameters;
        return S_OK;
    }
    HRESULT SetParameters(const Text&, const Text& xml, VariantBool* accepted) override
    {
        if (keeps)
            parameters = xml;
        *accepted = accepts;
        return S_OK;
    }
};

class ChannelTests : public testing::Test
{
protected:
    ChannelTests()
    {
        // Puts the instance into Online right after its setup, as the channel turns down
        // transactions in Configured.
        instance.InitNew();
        (*instance).GetStateMachine().SetState(DtmState::Online, {}, StateChange::Forced);
        instance.frame->instances[u"PUMP"] = child;
    }

    ComPtr<CChannel> MakeChannel(std::uint32_t flags)
    {
        // The channel shares ownership of the implementation but gets plain pointers to handler
        // and owner. Those are members of the fixture and outlive the channels that a test holds
        // locally.
        return MakeCom<CChannel>(flags, (*instance).shared_from_this(), &handler, &owner);
    }
    // Drops the HRESULT, so a failed call shows up as a wrong or empty text.
    static std::string TextOf(HRESULT (CChannel::*method)(Text*), CChannel& channel)
    {
        Text text;
        (channel.*method)(&text);
        return ToUtf8(text);
    }

    // TestInstance creates its frame before it enters its own apartment scope, so the fixture
    // joins the apartment ahead of it.
    const Threading::ApartmentScope joined;
    TestInstance instance;
    const ComPtr<Child> child = MakeCom<Child>();
    NiceMock<Handler> handler;
    NiceMock<Owner> owner;
};

// The id and the tag are pasted in unescaped and must contain no quotes or markup.
std::u16string Parameters(std::u16string_view id, std::u16string_view tag)
{
    return u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTBasicChannel fdt:id='" + std::u16string(id) +
           u"' fdt:tag='" + std::u16string(tag) + u"'/></FDT>";
}

} // namespace

TEST_F(ChannelTests, OffersWhatItsTypeSays)
{
    const auto offers = [&](std::uint32_t flags, const Guid& iid) {
        void* object = nullptr;
        const auto channel = MakeChannel(flags);
        if (Failed(channel->QueryInterface(iid, &object)))
            return false;
        // A successful QueryInterface adds a reference, which is given back here so that the
        // channel can end with its ComPtr.
        static_cast<IUnknown*>(object)->Release();
        return true;
    };
    // Communication is offered by both SubTopology and Communication channels, but not by one that
    // is merely Assignable.
    for (const Guid& iid : {IFdtCommunication::Iid, IFdtFunctionBlockData::Iid}) {
        EXPECT_FALSE(offers(CChannel::Assignable, iid));
        EXPECT_TRUE(offers(CChannel::SubTopology, iid));
        EXPECT_TRUE(offers(CChannel::Communication, iid));
    }
    for (const Guid& iid : {IFdtChannelSubTopology::Iid, IFdtChannelSubTopology2::Iid, IFdtChannelScan::Iid}) {
        EXPECT_TRUE(offers(CChannel::SubTopology, iid));
        EXPECT_FALSE(offers(CChannel::Communication, iid));
    }
    // The basic channel interface does not depend on any flag.
    EXPECT_TRUE(offers(0, IFdtChannel::Iid));
}

TEST_F(ChannelTests, KeepsItsTagWithTheInstance)
{
    const auto channel = MakeChannel(CChannel::SubTopology);
    Text xml;
    // Without an id the channel has no parameters to give and reports NotInitialized.
    EXPECT_EQ(channel->GetParameterXML(&xml), ToResult(ErrorCode::NotInitialized));
    channel->SetChannelId(u"CH1");
    // The id can be set once. The second call is ignored, and CH1 stays.
    channel->SetChannelId(u"CH2");
    EXPECT_EQ(TextOf(&CChannel::GetChannelId, *channel.Get()), "CH1");
    // The path joins the instance's system tag, "FV" from TestInstance, and the id with a slash.
    EXPECT_EQ(TextOf(&CChannel::GetChannelPath, *channel.Get()), "FV/CH1");
    // No tag has been stored yet, so the default text is returned.
    EXPECT_EQ(TextOf(&CChannel::GetChannelTag, *channel.Get()), "CHANNEL_TAG");

    // A slash separates the parts of a channel path, and a tag containing one is refused.
    EXPECT_EQ(channel->SetParameterXML(Parameters(u"CH1", u"a/b")), ToResult(ErrorCode::InvalidXml));
    EXPECT_EQ(channel->SetParameterXML(Parameters(u"CH1", u"Valve 7")), S_OK);
    // The tag lives in the instance's repository under a key with the channel's id, so it is
    // stored with the instance rather than in the channel object.
    EXPECT_EQ(ToText((*instance).GetPersistenceManager().GetRepository().GetItem(u"ChannelProperty::CH1::tag")),
              u"Valve 7");
    channel->SetChannelTag(u"Valve 8");
    EXPECT_THAT(TextOf(&CChannel::GetParameterXML, *channel.Get()), HasSubstr("fdt:tag=\"Valve 8\""));
}

TEST_F(ChannelTests, RefusesChangesWhenItIsProtected)
{
    (*instance).GetPersistenceManager().GetRepository().SetItem(u"ChannelProperty::CH1::protectedByChannelAssignment",
                                                                Text(u"1"));
    // The stored protection is heeded by an Assignable channel and ignored by one without that
    // flag. Each round makes a new channel, which finds the property in the repository through its
    // id CH1.
    for (const std::uint32_t assignable : {0u, std::uint32_t(CChannel::Assignable)}) {
        const auto channel = MakeChannel(CChannel::SubTopology | assignable);
        channel->SetChannelId(u"CH1");
        EXPECT_EQ(channel->SetParameterXML(Parameters(u"CH1", u"T")),
                  assignable ? ToResult(ErrorCode::ChannelProtected) : S_OK);
    }
}

TEST_F(ChannelTests, TakesParametersOfTheFrameForItsOwnProtocolsOnly)
{
    const auto channel = MakeChannel(CChannel::SubTopology);
    channel->SetChannelId(u"CH1");
    channel->AddSupportedProtocol(Fdt::HartProtocol, u"HART");
    // The owner agrees unless the document contains "unwanted", which lets one of the cases below
    // fail on its answer alone.
    ON_CALL(owner, AcceptChannelParameters).WillByDefault([](const Text&, const Text&, const Text& xml) {
        return xml.View().find(u"unwanted") == xml.View().npos;
    });
    const auto set = [&](std::u16string_view protocol, const std::u16string& parameters) {
        VariantBool accepted = VARIANT_FALSE;
        // Discards what the frame has recorded so far, so that the search below sees the calls of
        // this attempt alone.
        instance.frame->TakeCalls();
        EXPECT_EQ(channel->SetChannelParameters(u"", protocol, parameters, &accepted), S_OK);
        const auto calls = instance.frame->TakeCalls();
        const bool isReported =
            std::ranges::any_of(calls, [](auto& call) { return call.starts_with("OnErrorMessage"); });
        // A refusal must come with an error message to the frame, and an acceptance without one.
        // The HRESULT is S_OK in both cases.
        EXPECT_NE(isReported, IsTrue(accepted));
        return IsTrue(accepted);
    };
    EXPECT_TRUE(set(Fdt::HartProtocol, Parameters(u"CH1", u"new")));
    EXPECT_EQ(TextOf(&CChannel::GetChannelTag, *channel.Get()), "new");
    // Three refusals with different reasons: the id of another channel, the owner's answer, and a
    // protocol that the channel does not support. None of them may change the tag.
    EXPECT_FALSE(set(Fdt::HartProtocol, Parameters(u"CH2", u"other")));
    EXPECT_FALSE(set(Fdt::HartProtocol, Parameters(u"CH1", u"unwanted")));
    EXPECT_FALSE(set(Fdt::ProfibusProtocol, Parameters(u"CH1", u"other")));
    EXPECT_EQ(TextOf(&CChannel::GetChannelTag, *channel.Get()), "new");
}

TEST_F(ChannelTests, HandsOnWhatTheStateAndTheProtocolsAllow)
{
    const auto channel = MakeChannel(CChannel::SubTopology);
    channel->AddSupportedProtocol(Fdt::HartProtocol, u"HART");
    VariantBool accepted = VARIANT_FALSE;
    // The handler may be reached once. The Profibus request below has the same id and text, so
    // passing it on would exceed this expectation.
    EXPECT_CALL(handler, ConnectRequest(_, Text(u"id"), _, Text(u"request"))).WillOnce(Return(true));
    channel->ConnectRequest(nullptr, u"id", u"036d1498-387b-11d4-86e1-00e0987270b9", u"request", &accepted);
    EXPECT_TRUE(IsTrue(accepted));
    channel->ConnectRequest(nullptr, u"id", Fdt::ProfibusProtocol, u"request", &accepted);
    EXPECT_FALSE(IsTrue(accepted));

    EXPECT_CALL(handler, TransactionRequest).Times(0);
    (*instance).GetStateMachine().SetState(DtmState::Configured, {}, StateChange::Forced);
    // Outside Online the request is turned down through the flag while the HRESULT stays S_OK. A
    // missing flag pointer is an error of its own.
    EXPECT_EQ(channel->TransactionRequest(u"id", u"request", &accepted), S_OK);
    EXPECT_FALSE(IsTrue(accepted));
    EXPECT_EQ(channel->TransactionRequest(u"id", u"request", nullptr), E_POINTER);
}

TEST_F(ChannelTests, AsksItsOwnerAboutChildrenThatNeedItsProtocol)
{
    const auto channel = MakeChannel(CChannel::SubTopology);
    const auto isAllowed = [&](const Text& systemTag) {
        VariantBool allowed = VARIANT_FALSE;
        EXPECT_EQ(channel->ValidateAddChild(systemTag, &allowed), S_OK);
        return IsTrue(allowed);
    };
    // Of the three questions below one may reach the owner. The first fails because the channel
    // has no protocol yet, the second because the frame has no instance with that tag.
    EXPECT_CALL(owner, ValidateChild(_, _, ChildChange::Added)).Times(1).WillOnce(Return(true));
    EXPECT_FALSE(isAllowed(u"PUMP"));
    channel->AddSupportedProtocol(Fdt::HartProtocol, u"HART");
    EXPECT_FALSE(isAllowed(u"unknown"));
    EXPECT_TRUE(isAllowed(u"PUMP"));
    // Looking at a child borrows it from the frame, and each borrowed DTM must have been returned,
    // also after a refusal.
    EXPECT_EQ((*instance).GetContainerServices().GetBorrowedDTMCount(), 0);
}

TEST_F(ChannelTests, ReturnsTheDeviceListThatItsOwnerHasAddressed)
{
    const auto channel = MakeChannel(CChannel::SubTopology);
    // The owner writes into the list it is given, numbering the devices 1 and 2 in document order,
    // and the channel returns that same list as text.
    ON_CALL(owner, SetChildrenAddresses).WillByDefault([](const Text&, CDtmDeviceList& devices) {
        int address = 0;
        for (Xml::Node device : devices.GetDevices())
            device.SetAttribute(u"address", ++address);
    });
    Text result;
    channel->SetChildrenAddresses(
        u"<FDT xmlns='x-schema:DTMDeviceListSchema.xml'><DeviceList><Device/><Device/></DeviceList></FDT>", &result);
    EXPECT_THAT(ToUtf8(result), HasSubstr("<Device address=\"1\"/><Device address=\"2\"/>"));
    // A list that cannot be parsed still gives S_OK. The refusal shows in the result, which is
    // emptied although it held the previous list.
    EXPECT_EQ(channel->SetChildrenAddresses(u"<FDT", &result), S_OK);
    EXPECT_TRUE(result.IsEmpty());
}

TEST_F(ChannelTests, ExchangesDocumentsThatTheFramesKnow)
{
    // The channel's documents have to satisfy the schemas of both frame versions.
    for (const std::string version : {"1.2", "1.2.1"}) {
        const FrameSchemas schemas(version);
        const auto channel = MakeChannel(CChannel::SubTopology);
        channel->SetChannelId(u"CH1");
        Text parameters;
        channel->GetParameterXML(&parameters);
        // An empty string means that no fault was found.
        EXPECT_EQ(schemas.FindFault(parameters), "");
        // Proves that the schemas do find faults, as the check above would otherwise say nothing.
        // The first element lacks its tag, the second has a flag with the value 'perhaps'.
        for (const auto* broken : {u"<FDTBasicChannel fdt:id='CH1'/>", u"<FDTBasicChannel fdt:tag='a' fdt:id='CH1' "
                                                                       u"protectedByChannelAssignment='perhaps'/>"})
            EXPECT_NE(schemas.FindFault(
                          Format(u"<FDT xmlns='x-schema:FDTBasicChannelParameterSchema.xml' "
                                 u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTChannelType><fdt:VersionInformation "
                                 u"name=''/></FDTChannelType>%s</FDT>",
                                 broken)),
                      "");

        // Tells whether the channel took the list, as a refused one leaves the result empty.
        const auto address = [&](std::u16string_view devices) {
            Text result;
            channel->SetChildrenAddresses(Format(u"<FDT xmlns='x-schema:DTMDeviceListSchema.xml'>%s</FDT>", devices),
                                          &result);
            return !result.IsEmpty();
        };
        EXPECT_TRUE(address(u"<DeviceList><Device address='7'/></DeviceList>"));
        // Device is a known element of the list, Pump is not, so the whole document is refused.
        EXPECT_FALSE(address(u"<DeviceList><Pump/></DeviceList>"));
    }
}

TEST_F(ChannelTests, ListsTheInstancesBelowIt)
{
    CLinkedDTMList list((*instance).GetContainerServices());
    instance.frame->children =
        u"<FDT><DtmSystemTag systemTag='PUMP'/><DtmSystemTag systemTag='gone'/><DtmSystemTag systemTag='PUMP'/></FDT>";
    // A protocol that is not known raises an exception instead of giving an empty list.
    EXPECT_THROW(list.Refresh(u"", u"", u"unknown"), CBaseException);
    list.Refresh(u"", u"", Fdt::HartProtocol);
    // The frame names PUMP twice and also a tag for which it has no instance. Two entries result,
    // so the valid indexes are 0 and 1 and GetAt(2) throws.
    ASSERT_EQ(list.GetCount(), 2);
    EXPECT_THROW(list.GetAt(2), CBaseException);
    CLinkedDTM& pump = list.GetAt(0);
    // Both texts come from the child's parameter document: the tag from DtmDevice, the name from
    // VersionInformation.
    EXPECT_EQ(pump.GetTag(), u"P-1");
    EXPECT_EQ(pump.GetName(), u"Pump");

    const auto address = [](std::u16string_view number) {
        return u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml'><SlaveAddress slaveAddress='" +
               std::u16string(number) + u"'/></BusInformation>";
    };
    // The frame takes the instance away as soon as it has its address.
    instance.frame->reactions["ReleaseDtmForSystemTag"] = [&] { instance.frame->instances.clear(); };
    // The instance disappears during the release that belongs to this call. Address 8 can still be
    // read afterwards, so the entry must hold its own copy.
    pump.SetBusInformation(address(u"8"));
    EXPECT_THAT(ToUtf8(pump.GetBusInformation()), HasSubstr("slaveAddress=\"8\""));
    instance.frame->reactions.clear();
    // Brought back for the next steps, which need a child that answers.
    instance.frame->instances[u"PUMP"] = child;

    const auto keptAddress = HasSubstr("slaveAddress=\"9\"");
    pump.SetBusInformation(address(u"9"));
    EXPECT_THAT(ToUtf8(pump.GetBusInformation()), keptAddress);
    // The child now accepts but stores nothing, so it still has 9 when 10 is set. The exception
    // shows that the stored address is compared with the wanted one, and the entry stays at 9.
    child->keeps = false;
    EXPECT_THROW(pump.SetBusInformation(address(u"10")), CBaseException);
    EXPECT_THAT(ToUtf8(pump.GetBusInformation()), keptAddress);
    // Sets the address that the child already has, so a comparison would find no difference. The
    // refusal itself has to raise the exception.
    child->accepts = VARIANT_FALSE;
    EXPECT_THROW(pump.SetBusInformation(address(u"9")), CBaseException);
    // The count is back at zero although two of the calls ended in an exception, so borrowed
    // instances are returned on that path too.
    EXPECT_EQ((*instance).GetContainerServices().GetBorrowedDTMCount(), 0);
}
