#pragma once

#include "frame/HartDevice.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "platform/com/ComObject.h"
#include "platform/xml/Document.h"

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <utility>
#include <vector>

/// The frame's channel to one HART device. It carries one command at a time.
///
/// It lives on the frame's thread and answers there, the next time that the thread waits. A test can have it misbehave.
class HartChannel : public ComObject<IFdtCommunication>
{
public:
    /// What a request meets.
    enum class Reaction
    {
        Answer,
        /// Before the request returns.
        AnswerWithinRequest,
        AnswerTwice,
        /// Not before `SendHeldAnswers`, or never.
        HoldAnswer,
        Refuse,
        Fail,
        AbortConnection,
        /// The answer is no document.
        AnswerGarbage,
        /// The answer belongs to another command, or names no connection.
        AnswerWrongly,
        ReportError,
    };

    /// The device must outlive the channel.
    explicit HartChannel(IHartDevice& device) : m_device(device) {}

    /// For the next requests; all after them are answered.
    void SetReactions(std::deque<Reaction> reactions) { m_reactions = std::move(reactions); }
    void SendHeldAnswers();

    /// Without the plug, every request to the device runs out of time.
    void SetPluggedIn(bool isPluggedIn) { m_isPluggedIn = isPluggedIn; }

    /// What the channel says of its own version; empty for a channel that says nothing.
    void SetParentInformation(Text information) { m_parentInformation = std::move(information); }

    /// How long all commands so far would have taken on a real line.
    std::chrono::microseconds GetLineTime() const { return m_lineTime; }
    /// "ConnectRequest(TAG, 0)", "DataExchangeRequest(3, 0A1B)", "DisconnectRequest()", "Abort()", as they came.
    std::vector<std::string> TakeCalls() { return std::exchange(m_calls, {}); }

    HRESULT Abort(const Text& abort) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                           const Text& request, VariantBool* accepted) override;
    HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override;
    HRESULT TransactionRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override;
    HRESULT GetSupportedProtocols(Text* protocols) override;
    HRESULT SequenceBegin(const Text& sequence, VariantBool* accepted) override;
    HRESULT SequenceStart(const Text& sequence, VariantBool* accepted) override;
    HRESULT SequenceEnd(const Text& sequence, VariantBool* accepted) override;

private:
    using Answer = std::function<void()>;

    Reaction TakeReaction();
    /// Takes a request as the next reaction says. `prepare` makes its answer, or none to refuse it.
    template <typename Prepare>
    HRESULT Handle(const Text& request, VariantBool* accepted, const Prepare& prepare);
    void SendLater(const Answer& answer);
    void EndConnection();
    bool IsOfConnection(const Xml::Document& request) const;

    IHartDevice& m_device;
    std::deque<Reaction> m_reactions;
    std::vector<Answer> m_heldAnswers;
    Text m_parentInformation;
    std::vector<std::string> m_calls;
    std::chrono::microseconds m_lineTime{};

    ComPtr<IFdtCommunicationEvents> m_events;
    std::uint32_t m_connectionCount = 0;
    /// The name of the connection; empty when there is none.
    Text m_reference;
    bool m_isExchanging = false;
    bool m_isPluggedIn = true;
};
