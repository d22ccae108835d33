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

/// Plays the frame's channel to one HART device. It carries one command at a time.
///
/// It belongs to the frame's thread and answers there when the thread next waits. Tests can make it misbehave.
class HartChannel : public ComObject<IFdtCommunication>
{
public:
    /// Says how the channel reacts to a request.
    enum class Reaction
    {
        Answer,
        /// Sends the answer before the request returns.
        AnswerWithinRequest,
        AnswerTwice,
        /// Sends the answer only when `SendHeldAnswers` is called.
        HoldAnswer,
        Refuse,
        Fail,
        AbortConnection,
        /// Sends an answer that isn't a valid document.
        AnswerGarbage,
        /// Sends an answer that belongs to another command or lacks the name of the connection.
        AnswerWrongly,
        ReportError,
    };

    /// The device must outlive the channel.
    explicit HartChannel(IHartDevice& device) : m_device(device) {}

    /// Sets the reactions to the next requests. All later ones are answered.
    void SetReactions(std::deque<Reaction> reactions) { m_reactions = std::move(reactions); }
    void SendHeldAnswers();
    /// Aborts the connection in place of the next answer. Call it while the device carries out a command: it obeys, but
    /// nobody hears of it.
    void LoseAnswer() { m_isAnswerLost = true; }

    /// Calls `send` once the answer has taken its time on the line.
    using Line = std::function<void(std::chrono::microseconds duration, const std::function<void()>& send)>;
    /// Without a line, answers come at once.
    void SetLine(Line line) { m_line = std::move(line); }

    /// When unplugged, every request to the device times out.
    void SetPluggedIn(bool isPluggedIn) { m_isPluggedIn = isPluggedIn; }

    /// Sets what the channel says about its own version. If the text is empty, it says nothing.
    void SetParentInformation(Text information) { m_parentInformation = std::move(information); }

    /// Returns how long all commands so far would have taken on a real line.
    std::chrono::microseconds GetLineTime() const { return m_lineTime; }
    /// Returns the calls in their order, such as "ConnectRequest(TAG, 0)" or "DataExchangeRequest(3, 0A1B)".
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
    struct Answer
    {
        std::function<void()> send;
        /// The answer takes this long on the line.
        std::chrono::microseconds duration{};
    };

    Reaction TakeReaction();
    /// Handles a request as the next reaction says. `prepare` returns the answer, or an empty one to refuse the
    /// request.
    template <typename Prepare>
    HRESULT Handle(const Text& request, VariantBool* accepted, const Prepare& prepare);
    void SendLater(const Answer& answer);
    void EndConnection();
    /// Makes the channel busy until the returned answer is sent.
    Answer BeginExchange(const Text& invokeId, const Text& response, std::chrono::microseconds duration);
    bool IsOfConnection(const Xml::Document& request) const;

    IHartDevice& m_device;
    std::deque<Reaction> m_reactions;
    bool m_isAnswerLost = false;
    std::vector<Answer> m_heldAnswers;
    Line m_line;
    Text m_parentInformation;
    std::vector<std::string> m_calls;
    std::chrono::microseconds m_lineTime{};

    ComPtr<IFdtCommunicationEvents> m_events;
    std::uint32_t m_connectionCount = 0;
    /// This is the name of the connection. It is empty when there is none.
    Text m_reference;
    std::uint32_t m_exchangeCount = 0;
    /// This is the number of the exchange that waits for its answer. It is 0 when there is none.
    std::uint32_t m_exchange = 0;
    bool m_isPluggedIn = true;
};
