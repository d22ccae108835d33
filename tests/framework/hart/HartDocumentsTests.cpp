/*
 * Checks the XML that HART requests and responses are made of, and the channel that answers them.
 * Built requests are compared as text and, like the channel's responses, held against the schemas
 * of two versions. Responses written by hand show what the extractor accepts and what it throws
 * on. The last tests replace the line by a list, so that they decide themselves when an answer
 * arrives, and check how long a telegram takes.
 */
#include "frame/HartChannel.h"
#include "frame/LineTime.h"
#include "framework/hart/HARTXMLBuilder.h"
#include "framework/hart/HARTXMLExtractor.h"
#include "framework/hart/SchemaVersion.h"
#include "interfaces/FdtProtocols.h"
#include "platform/threads/Apartment.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/framework/hart/HartInstance.h"
#include "tests/support/Hex.h"

#include <gtest/gtest.h>

namespace {

std::string ContentOf(std::u16string_view xml)
{
    // Leaves out the outer element and gives its first child, which is where the request itself
    // stands.
    return ToUtf8(Xml::Parse(xml).document.DocumentElement().FirstChild().ToXml());
}

/// Notes the answers of a channel.
class Listener : public ComObject<IFdtCommunicationEvents>
{
public:
    Text response;

    HRESULT OnAbort(const Text&) override { return S_OK; }
    HRESULT OnConnectResponse(const Text&, const Text& xml) override { return Note(xml); }
    HRESULT OnDisconnectResponse(const Text&, const Text& xml) override { return Note(xml); }
    HRESULT OnTransactionResponse(const Text&, const Text& xml) override { return Note(xml); }

private:
    // Keeps only the latest response, so it has to be read before the next request.
    HRESULT Note(const Text& xml)
    {
        response = xml;
        return S_OK;
    }
};

} // namespace

TEST(HartDocumentsTests, RequestsCarryWhatTheChannelNeeds)
{
    // Begins and ends with a blank, as it is put between the name of an element and its first
    // attribute.
    const std::string namespaces =
        " xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" ";
    // The ampersand of the tag has to come out escaped, and the empty last argument must leave no
    // attribute behind.
    EXPECT_EQ(ContentOf(CHartXMLBuilder::BuildConnectRequest(u"A&B", 63, u"")),
              "<ConnectRequest" + namespaces +
                  "fdt:tag=\"A&amp;B\"><ShortAddress shortAddress=\"63\"/></ConnectRequest>");
    EXPECT_EQ(ContentOf(CHartXMLBuilder::BuildDataExchangeRequest(3, u"R1", FromHex(u"0A1B"))),
              "<DataExchangeRequest" + namespaces +
                  "commandNumber=\"3\" communicationReference=\"R1\"><fdt:CommunicationData byteArray=\"0A1B\"/>"
                  "</DataExchangeRequest>");
}

TEST(HartDocumentsTests, FitTheSchemasOfOldAndNewFrames)
{
    const Threading::ApartmentScope joined;
    EchoDevice device;
    const auto channel = MakeCom<HartChannel>(device);
    const auto listener = MakeCom<Listener>();
    for (const auto version : {"1.2", "1.2.1"}) {
        const FrameSchemas schemas(version);
        // One for each of the three requests below. The answers come within the calls, so the
        // listener has them when a call returns and nothing needs to be pumped.
        channel->SetReactions(std::deque(3, HartChannel::Reaction::AnswerWithinRequest));
        VariantBool accepted = VARIANT_FALSE;
        // Only the newer version gets the last argument. The comparison needs the std::string: two
        // plain literals would be compared by address.
        const Text connect =
            CHartXMLBuilder::BuildConnectRequest(u"FV-1", 0, version == std::string("1.2") ? u"" : u"F");
        EXPECT_EQ(schemas.FindFault(connect), "");
        channel->ConnectRequest(listener.Get(), u"", Fdt::HartProtocol, connect, &accepted);
        EXPECT_EQ(schemas.FindFault(listener->response), "");
        // Copied, because the next answer overwrites the response that it was read from.
        const std::u16string reference(
            Xml::Parse(listener->response).document.SelectSingleNode(u"//@communicationReference").Value());

        const Text exchange = CHartXMLBuilder::BuildDataExchangeRequest(3, reference, FromHex(u"0A1B"));
        EXPECT_EQ(schemas.FindFault(exchange), "");
        channel->TransactionRequest(u"", exchange, &accepted);
        EXPECT_EQ(schemas.FindFault(listener->response), "");

        const Text disconnect = CHartXMLBuilder::BuildDisconnectRequest(reference);
        EXPECT_EQ(schemas.FindFault(disconnect), "");
        channel->DisconnectRequest(u"", disconnect, &accepted);
        EXPECT_EQ(schemas.FindFault(listener->response), "");
        // Only held against the schema; the connection is already closed by now.
        EXPECT_EQ(schemas.FindFault(CHartXMLBuilder::BuildAbort(reference)), "");
    }
}

TEST(HartDocumentsTests, ResponsesTellWhatTheDeviceOrTheLineSays)
{
    using Kind = CDataExchangeStatus::Kind;
    const auto read = [](std::u16string_view status) {
        const std::u16string xml =
            u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml'><DataExchangeResponse commandNumber='48'>" +
            std::u16string(status) + u"</DataExchangeResponse></FDT>";
        return CHartXMLExtractor(xml);
    };
    // A response without data is valid: the data is empty, and the status is read on its own.
    const auto answered = read(u"<Status deviceStatus='64'><CommandResponse value='7'/></Status>");
    EXPECT_EQ(answered.GetCommandNumber(), 48);
    EXPECT_TRUE(answered.GetResponseData().empty());
    EXPECT_EQ(answered.GetStatus().deviceStatus, 64);
    EXPECT_EQ(answered.GetStatus().kind, Kind::CommandResponse);
    EXPECT_EQ(answered.GetStatus().value, 7);

    EXPECT_EQ(read(u"<CommunicationData byteArray='0A1B'/>").GetResponseData(), FromHex(u"0A1B"));
    // Three hex digits don't make whole bytes. This has to throw, not drop or fill up the odd
    // digit.
    EXPECT_ANY_THROW(read(u"<CommunicationData byteArray='0A1'/>").GetResponseData());

    // The same place in the document tells of the line instead of the device; the kind keeps the
    // two apart, since their values mean different things.
    const auto damaged = read(u"<Status deviceStatus='0'><CommunicationStatus value='136'/></Status>").GetStatus();
    EXPECT_EQ(damaged.kind, Kind::CommunicationStatus);
    EXPECT_EQ(damaged.value, 136);

    // In turn: no status at all, a status without a result, one without the device's byte, and a
    // result without its value. None of them may pass as zero.
    for (const auto incomplete : {u"", u"<Status deviceStatus='0'/>", u"<Status><CommandResponse value='7'/></Status>",
                                  u"<Status deviceStatus='0'><CommandResponse/></Status>"})
        EXPECT_THROW(read(incomplete).GetStatus(), CBaseException);
    // One more than a byte can hold; cut down to a byte it would read as 0.
    EXPECT_ANY_THROW(read(u"<Status deviceStatus='256'><CommandResponse value='7'/></Status>").GetStatus());
}

TEST(HartDocumentsTests, VersionsAreReadAsSchemasWriteThem)
{
    // After the point each digit is a part of its own, so 1.213 is 1, 2, 1, 3, and parts that
    // aren't there are 0. Text with a second point isn't split at it: 1.2.1 gives 1.1.0.0. Without
    // a point, or without a number before it, the version is empty.
    const std::pair<std::u16string_view, SchemaVersion> cases[] = {
        {u"1.21", {1, 2, 1, 0}},
        {u"1.2", {1, 2, 0, 0}},
        {u"1.213", {1, 2, 1, 3}},
        {u"1.2.1", {1, 1, 0, 0}},
        {u"121", {}},
        {u"x.21", {}},
        {u"", {}},
    };
    for (const auto& [text, version] : cases)
        EXPECT_EQ(SchemaVersion::Parse(text), version) << ToUtf8(text);
    // Parts are compared as numbers; as text, 10 would come before 2.
    EXPECT_LT((SchemaVersion{1, 2, 1, 0}), (SchemaVersion{1, 10, 0, 0}));
}

TEST(LineTimeTests, KeepsTheChannelBusyUntilTheAnswerIsThereOrLost)
{
    using namespace std::chrono_literals;
    const Threading::ApartmentScope joined;
    EchoDevice device;
    const auto channel = MakeCom<HartChannel>(device);
    const auto listener = MakeCom<Listener>();
    // Holds the answers that are under way, in the order of the accepted exchanges. Connects are
    // answered within the call and put nothing here.
    std::vector<std::pair<std::chrono::microseconds, std::function<void()>>> line;
    channel->SetLine([&](std::chrono::microseconds duration, const std::function<void()>& send) {
        line.emplace_back(duration, send);
    });
    const auto connect = [&] {
        VariantBool accepted = VARIANT_FALSE;
        channel->SetReactions({HartChannel::Reaction::AnswerWithinRequest});
        channel->ConnectRequest(listener.Get(), u"", Fdt::HartProtocol,
                                CHartXMLBuilder::BuildConnectRequest(u"FV-1", 0, u""), &accepted);
        return std::u16string(
            Xml::Parse(listener->response).document.SelectSingleNode(u"//@communicationReference").Value());
    };
    const auto exchange = [&](std::u16string_view reference) {
        VariantBool accepted = VARIANT_FALSE;
        channel->TransactionRequest(u"", CHartXMLBuilder::BuildDataExchangeRequest(3, reference, {}), &accepted);
        return IsTrue(accepted);
    };
    // Pumps after sending, so that whatever the answer has queued for this thread is done before
    // the next check.
    const auto deliver = [&](std::size_t answer) {
        line.at(answer).second();
        Threading::Apartment::Current()->Pump();
    };

    const std::u16string first = connect();
    EXPECT_TRUE(exchange(first));
    EXPECT_EQ(line.back().first, GetLineTime(3, 0, 0));
    deliver(0);
    channel->SetPluggedIn(false);
    EXPECT_TRUE(exchange(first));
    // Without a device the exchange is still accepted, but takes a full second instead of the time
    // of its bytes. Until then the channel is busy and refuses the next one.
    EXPECT_EQ(line.back().first, 1s);
    EXPECT_FALSE(exchange(first));

    // The answer that is still on its way doesn't end the exchange of the next connection.
    channel->SetPluggedIn(true);
    const std::u16string second = connect();
    EXPECT_TRUE(exchange(second));
    // Answer 1 belongs to the first connection, so the second stays busy. The refused exchanges
    // added nothing to the line, which makes answer 2 the one that frees it.
    deliver(1);
    EXPECT_FALSE(exchange(second));
    deliver(2);
    EXPECT_TRUE(exchange(second));
}

// Checked by the compiler, so nothing happens at run time. In the first case 14 bytes go out and
// 40 come back, 54 * 55'000 / 6 = 495'000 microseconds. Dividing last matters, as 55'000 / 6 isn't
// a whole number.
TEST(LineTimeTests, CountsEveryByteOnTheLine)
{
    // 5 preambles, a delimiter, 5 bytes of address, command, count, 24 bytes of data, 2 of status, checksum.
    static_assert(GetLineTime(3, 0, 24) == std::chrono::microseconds((14 + 40) * 55'000 / 6));
    // The short address is one byte.
    static_assert(GetLineTime(0, 0, 12) == std::chrono::microseconds((10 + 24) * 55'000 / 6));
}
