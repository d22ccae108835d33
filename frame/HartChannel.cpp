#include "frame/HartChannel.h"

#include "frame/LineTime.h"
#include "interfaces/FdtProtocols.h"
#include "interfaces/fdt/FdtCommunicationEvents2.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Apartment.h"
#include "runtime/CommunicationErrorXml.h"
#include "runtime/Conversions.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"
#include "runtime/XmlBuilder.h"

namespace {

constexpr std::u16string_view communicationSchema = u"x-schema:FDTHARTCommunicationSchema.xml";
constexpr std::u16string_view dataTypesSchema = u"x-schema:FDTDataTypesSchema.xml";

CXmlBuilder BeginResponse(std::u16string_view response, std::u16string_view reference)
{
    CXmlBuilder builder;
    builder.AddElementNS(u"FDT", communicationSchema);
    builder.SetAttribute(u"xmlns:fdt", dataTypesSchema);
    builder.AddElementNS(response, communicationSchema);
    builder.SetAttribute(u"communicationReference", reference);
    return builder;
}

Text MakeDataExchangeResponse(std::u16string_view reference, std::uint8_t command, const HartReply& reply)
{
    CXmlBuilder builder = BeginResponse(u"DataExchangeResponse", reference);
    builder.SetAttribute(u"commandNumber", command);
    if (!reply.data.empty()) {
        builder.AddElementNS(u"fdt:CommunicationData", dataTypesSchema);
        builder.SetAttribute(u"byteArray", CConversions::bytes_to_hex_string(reply.data));
        builder.CloseElement();
    }
    builder.AddElementNS(u"Status", communicationSchema);
    builder.SetAttribute(u"deviceStatus", reply.deviceStatus);
    builder.AddElementNS(u"CommandResponse", communicationSchema);
    builder.SetAttribute(u"value", reply.responseCode);
    return builder.GetXml();
}

/// An answer that takes longer than this counts as lost.
constexpr std::chrono::seconds longestLineTime(1);

Text MakeTimeout()
{
    return CreateCommunicationErrorXml(Fdt::CommunicationError::Timeout, u"Channel");
}

/// Returns the name of the request and its values, without the name of the connection.
std::string Describe(const Xml::Document& request)
{
    std::string text = ToUtf8(request.DocumentElement().FirstChild().Name()) + "(";
    for (const Xml::Node& attribute : request.SelectNodes(u"//@*")) {
        if (attribute.Name() != u"communicationReference")
            text += (text.back() == '(' ? "" : ", ") + ToUtf8(attribute.Value());
    }
    return text + ")";
}

/// Returns what the channel sends in place of the right answer.
Text Distort(HartChannel::Reaction reaction, const Text& response, const Text& wrongResponse)
{
    switch (reaction) {
    case HartChannel::Reaction::AnswerGarbage:
        return u"<FDT";
    case HartChannel::Reaction::AnswerWrongly:
        return wrongResponse;
    case HartChannel::Reaction::ReportError:
        return CreateCommunicationErrorXml(Fdt::CommunicationError::Busy, u"Channel");
    default:
        return response;
    }
}

} // namespace

HartChannel::Reaction HartChannel::TakeReaction()
{
    if (m_reactions.empty())
        return Reaction::Answer;
    const Reaction reaction = m_reactions.front();
    m_reactions.pop_front();
    return reaction;
}

template <typename Prepare>
HRESULT HartChannel::Handle(const Text& request, VariantBool* accepted, const Prepare& prepare)
try {
    const Xml::Document document = GetXMLLoader().LoadFromString(request);
    m_calls.push_back(Describe(document));
    Reaction reaction = TakeReaction();
    if (reaction == Reaction::Fail)
        return E_FAIL;
    const Answer answer = reaction == Reaction::Refuse ? Answer() : prepare(document, reaction);
    *accepted = ToVariantBool(static_cast<bool>(answer.send));
    if (!answer.send)
        return S_OK;

    m_lineTime += answer.duration;
    if (std::exchange(m_isAnswerLost, false))
        reaction = Reaction::AbortConnection;
    switch (reaction) {
    case Reaction::AnswerWithinRequest:
        answer.send();
        break;
    case Reaction::HoldAnswer:
        m_heldAnswers.push_back(answer);
        break;
    case Reaction::AbortConnection:
        SendLater({[this, reference = m_reference] {
                       if (m_reference == reference)
                           EndConnection();
                       m_events->OnAbort(reference);
                   },
                   answer.duration});
        break;
    case Reaction::AnswerTwice:
        SendLater(answer);
        [[fallthrough]];
    default:
        SendLater(answer);
    }
    return S_OK;
} catch (...) {
    return E_INVALIDARG; // The request is no document that a channel understands.
}

void HartChannel::SendLater(const Answer& answer)
{
    const auto send = [self = ComPtr<HartChannel>(this), answer] {
        Threading::Apartment::Current()->Post([self, answer] { answer.send(); });
    };
    if (m_line)
        m_line(answer.duration, send);
    else
        send();
}

void HartChannel::SendHeldAnswers()
{
    for (const Answer& answer : std::exchange(m_heldAnswers, {}))
        answer.send();
}

void HartChannel::EndConnection()
{
    m_reference = {};
    m_exchange = 0;
}

HartChannel::Answer HartChannel::BeginExchange(const Text& invokeId, const Text& response,
                                               std::chrono::microseconds duration)
{
    m_exchange = ++m_exchangeCount;
    const auto send = [this, invokeId, response, exchange = m_exchange] {
        if (m_exchange == exchange) // else the connection has ended, and the next one may be exchanging
            m_exchange = 0;
        m_events->OnTransactionResponse(invokeId, response);
    };
    return {send, duration};
}

HRESULT HartChannel::ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                                    const Text& request, VariantBool* accepted)
{
    return Handle(request, accepted, [&](const Xml::Document& document, Reaction reaction) -> Answer {
        const std::u16string address =
            CXMLUtilities::GetNodeValue(document, u"//ShortAddress/@shortAddress", Presence::Mandatory);
        if (protocolId != Fdt::HartProtocol || !events)
            return {};

        EndConnection();
        m_events = events;
        if (!m_isPluggedIn)
            return {[this, invokeId] { m_events->OnConnectResponse(invokeId, MakeTimeout()); }, longestLineTime};
        if (reaction != Reaction::AbortConnection) // It is aborted before it has a name.
            m_reference = Format(u"Connection%d", ++m_connectionCount);
        CXmlBuilder builder = BeginResponse(u"ConnectResponse", m_reference);
        builder.AddElementNS(u"ShortAddress", communicationSchema);
        builder.SetAttribute(u"shortAddress", address);
        const Text unconnected = BeginResponse(u"ConnectResponse", u"").GetXml();
        return {[this, invokeId, response = Distort(reaction, builder.GetXml(), unconnected)] {
            const auto events2 = m_events.Query<IFdtCommunicationEvents2>();
            if (m_parentInformation.IsEmpty() || !events2)
                m_events->OnConnectResponse(invokeId, response);
            else
                events2->OnConnectResponse2(invokeId, m_parentInformation, response);
        }};
    });
}

HRESULT HartChannel::DisconnectRequest(const Text& invokeId, const Text& request, VariantBool* accepted)
{
    return Handle(request, accepted, [&](const Xml::Document& document, Reaction reaction) -> Answer {
        if (!IsOfConnection(document))
            return {};
        const Text response = BeginResponse(u"DisconnectResponse", m_reference).GetXml();
        if (reaction != Reaction::ReportError && reaction != Reaction::AbortConnection)
            EndConnection();
        return {[this, invokeId, response = Distort(reaction, response, response)] {
            m_events->OnDisconnectResponse(invokeId, response);
        }};
    });
}

HRESULT HartChannel::TransactionRequest(const Text& invokeId, const Text& request, VariantBool* accepted)
{
    return Handle(request, accepted, [&](const Xml::Document& document, Reaction reaction) -> Answer {
        if (!IsOfConnection(document) || m_exchange != 0)
            return {};
        if (!m_isPluggedIn)
            return BeginExchange(invokeId, MakeTimeout(), longestLineTime);

        const std::uint8_t command =
            CConversions::to_byte(CXMLUtilities::GetNodeValue(document, u"//@commandNumber", Presence::Mandatory));
        const auto data = CConversions::to_byte_array(CXMLUtilities::GetNodeValue(document, u"//@byteArray"));
        const HartReply reply = m_device.Execute(command, data);
        const Text response = MakeDataExchangeResponse(m_reference, command, reply);
        const Text wrongResponse = MakeDataExchangeResponse(m_reference, command ^ 1, reply);
        return BeginExchange(invokeId, Distort(reaction, response, wrongResponse),
                             ::GetLineTime(command, data.size(), reply.data.size()));
    });
}

bool HartChannel::IsOfConnection(const Xml::Document& request) const
{
    return !m_reference.IsEmpty() && CXMLUtilities::GetNodeValue(request, u"//@communicationReference") == m_reference;
}

HRESULT HartChannel::Abort(const Text&)
{
    m_calls.emplace_back("Abort()");
    EndConnection();
    return S_OK;
}

HRESULT HartChannel::GetSupportedProtocols(Text* protocols)
{
    CXmlBuilder builder;
    builder.AddElementNS(u"FDT", u"x-schema:DTMProtocolsSchema.xml");
    builder.SetAttribute(u"xmlns:fdt", dataTypesSchema);
    builder.AddElementNS(u"fdt:BusCategories", dataTypesSchema);
    builder.AddElementNS(u"fdt:BusCategory", dataTypesSchema);
    builder.SetAttribute(u"busCategory", Fdt::HartProtocol);
    *protocols = builder.GetXml();
    return S_OK;
}

// The channel doesn't support sequences.

HRESULT HartChannel::SequenceBegin(const Text&, VariantBool* accepted)
{
    *accepted = VARIANT_FALSE;
    return S_OK;
}

HRESULT HartChannel::SequenceStart(const Text& sequence, VariantBool* accepted)
{
    return SequenceBegin(sequence, accepted);
}

HRESULT HartChannel::SequenceEnd(const Text& sequence, VariantBool* accepted)
{
    return SequenceBegin(sequence, accepted);
}
