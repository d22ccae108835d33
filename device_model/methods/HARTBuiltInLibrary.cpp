#include "device_model/methods/HARTBuiltInLibrary.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/CommandAssembler.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodPage.h"
#include "device_model/services/IHARTCommunication.h"
#include "device_model/services/IIdentificationService.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

constexpr int retryLimit = 3;
constexpr std::chrono::milliseconds retryDelay = 200ms;
/// A request is repeated this often when its answer is lost.
constexpr int longestSilence = 5;

[[noreturn]] void EndByStatus()
{
    throw CBuiltInAbortException(AbortReason::Status, GetLanguageText(TextKey{u"METHOD_ENDED_BY_STATUS"}));
}

/// Ends the method when the communication fails. The details are in the log.
template <typename Call>
auto EndMethodOnFailure(Call call)
try {
    return call();
} catch (...) {
    throw CBuiltInAbortException(AbortReason::NoAnswer, GetLanguageText(TextKey{u"DEVICE_COMMUNICATION_ERROR"}));
}

} // namespace

template <typename Exchange>
auto CHARTBuiltInLibrary::Repeat(Exchange exchange)
{
    for (int repetitions = 0; repetitions <= retryLimit; ++repetitions) {
        if (repetitions > 0)
            Sleep(retryDelay);
        if (const auto result = exchange())
            return *result;
    }
    throw CBuiltInAbortException(AbortReason::RetriesExceeded,
                                 Format(u"The number of retries is %d, it is exceeded", retryLimit));
}

bool CHARTBuiltInLibrary::Accept(StatusMask mask, std::uint8_t value) const
{
    if (value & mask.abort)
        EndByStatus();
    return (value & mask.retry) == 0;
}

bool CHARTBuiltInLibrary::Accept(CDataExchangeStatus status) const
{
    const bool isResponse = status.kind == CDataExchangeStatus::Kind::CommandResponse;
    if (status.IsAnswerLost() && (status.value & m_masks.communicationStatus.abort))
        throw CBuiltInAbortException(AbortReason::Status, GetLanguageText(TextKey{u"DEVICE_COMMUNICATION_ERROR"}));
    const bool isDeviceReady = Accept(m_masks.deviceStatus, status.deviceStatus);
    return Accept(isResponse ? m_masks.responseCode : m_masks.communicationStatus, status.value) && isDeviceReady;
}

CommandStatus CHARTBuiltInLibrary::Send(std::int32_t command, std::int32_t transaction,
                                        const std::function<void()>& noteEffect)
{
    bool mayHaveObeyed = false;
    const CWayBack tellCaller([&] {
        if (mayHaveObeyed)
            noteEffect();
    });
    IHARTCommunication& communication = GetEnvironment().communication;
    return Repeat([&]() -> std::optional<CommandStatus> {
        // The user may have connected the next valve while a page was open.
        EndIfExchanged();
        const bool mayHaveObeyedBefore = std::exchange(mayHaveObeyed, true);
        const CDataExchangeStatus status = EndMethodOnFailure([&] {
            return communication.ExecuteCommand({command, transaction});
        });
        const bool isRefused = status.kind == CDataExchangeStatus::Kind::CommandResponse && !status.IsBusy() &&
                               !communication.IsCarriedOut({command, transaction}, status);
        mayHaveObeyed = mayHaveObeyedBefore || !isRefused;
        if (!Accept(status))
            return std::nullopt;

        const bool isResponse = status.kind == CDataExchangeStatus::Kind::CommandResponse;
        const CommandStatus answer = {.responseCode = isResponse ? status.value : std::uint8_t{0},
                                      .communicationStatus = isResponse ? std::uint8_t{0} : status.value,
                                      .deviceStatus = status.deviceStatus};
        if (answer.HasMoreStatus() && communication.GetAutoMoreStatus()) {
            EndIfExchanged(); // The first request for the status may have been lost.
            const HartResponse more =
                EndMethodOnFailure([&] { return communication.ExecuteCommandWithResponse(ReadAdditionalStatus); });
            if (!Accept(m_masks.moreStatus, more.status.deviceStatus))
                return std::nullopt;
        }
        return answer;
    });
}

void CHARTBuiltInLibrary::EndIfExchanged(std::chrono::milliseconds longestPause)
{
    IIdentificationService& identification = GetEnvironment().identification;
    if (!identification.IsDeviceKept(longestPause))
        throw CBuiltInAbortException(AbortReason::WrongDevice, identification.GetIdentificationError());
}

CommandStatus CHARTBuiltInLibrary::SendOrAbort(std::int32_t command, std::int32_t transaction)
{
    const CommandStatus status = Send(command, transaction);
    AbortIfRefused(command, status);
    return status;
}

void CHARTBuiltInLibrary::AbortIfRefused(std::int32_t command, CommandStatus status)
{
    if (IsRefused(command, status))
        AbortByResponse(command, status.responseCode);
}

bool CHARTBuiltInLibrary::IsRefused(std::int32_t command, CommandStatus status)
{
    return !GetEnvironment().communication.IsCarriedOut({command, 0}, {.value = status.responseCode});
}

void CHARTBuiltInLibrary::AbortByResponse(std::int32_t command, std::uint8_t responseCode)
{
    DisplayResponseStatus(command, responseCode);
    Delay(2s, TextKey{u"abort_last_error"});
    method_abort();
}

void CHARTBuiltInLibrary::ReadElements(std::int32_t command, std::int32_t indexParameter, ElementRange elements)
{
    for (std::int32_t element = elements.first; element <= elements.last; ++element) {
        ValueAssign(indexParameter, element);
        Send(command);
    }
}

int CHARTBuiltInLibrary::GetRestartCount()
{
    const IIdentificationService& identification = GetEnvironment().identification;
    return identification.GetRestartCount(identification.GetDeviceId());
}

int CHARTBuiltInLibrary::GetInterruptionCount()
{
    return GetEnvironment().identification.GetInterruptionCount();
}

MoreStatus CHARTBuiltInLibrary::ReadMoreStatus()
{
    return Repeat([&]() -> std::optional<MoreStatus> {
        // Methods wait between two questions. The user may have connected the next valve meanwhile.
        EndIfExchanged(1s);
        IHARTCommunication& communication = GetEnvironment().communication;
        if (!communication.GetAutoMoreStatus())
            throw CBuiltInAbortException(AbortReason::NoMoreStatus, u"Builtin GetMoreStatus is not supported");
        const HartResponse response =
            EndMethodOnFailure([&] { return communication.ExecuteCommandWithResponse(ReadAdditionalStatus); });
        if (response.status.IsAnswerLost())
            throw CBuiltInAbortException(AbortReason::NoAnswer,
                                         GetLanguageText(TextKey{u"DEVICE_COMMUNICATION_ERROR"}));
        if (!Accept(m_masks.moreStatus, response.status.deviceStatus))
            return std::nullopt;

        MoreStatus status{.responseCode = response.status.value};
        if (response.status.IsSuccess())
            std::ranges::copy_n(response.data.begin(), std::min(response.data.size(), status.bytes.size()),
                                status.bytes.begin());
        return status;
    });
}

MoreStatus CHARTBuiltInLibrary::GetMoreStatus()
{
    for (int lostAnswers = 0;; ++lostAnswers) {
        try {
            return ReadMoreStatus();
        } catch (const CBuiltInAbortException& error) {
            const bool isAnswerLost =
                error.GetReason() == AbortReason::NoAnswer || error.GetReason() == AbortReason::WrongDevice;
            if (!isAnswerLost || lostAnswers == longestSilence)
                throw;
        }
        Sleep(1s);
    }
}

AdditionalStatus CHARTBuiltInLibrary::GetAdditionalStatus()
{
    for (int refusals = 0; refusals <= longestSilence; ++refusals) {
        if (refusals > 0)
            Sleep(1s);
        if (const MoreStatus status = GetMoreStatus(); status.responseCode == 0)
            return status.bytes;
    }
    EndByStatus();
}

CCommandAssembler& CHARTBuiltInLibrary::GetCommandAssembler()
{
    return GetEnvironment().communication.GetCommandAssembler();
}

bool CHARTBuiltInLibrary::IsStatusSimulated()
{
    // A simulated malfunction must not end the method before the user knows about the simulation.
    const auto clearedMasks = ClearStatusMasks();
    return IsSimulated(GetAdditionalStatus());
}

void CHARTBuiltInLibrary::AbortIfStatusIsSimulated()
{
    if (IsStatusSimulated())
        AbortWith(TextKey{u"STATUS_IS_SIMULATED"});
}

void CHARTBuiltInLibrary::AbortIfSimulated(const AdditionalStatus& status)
{
    if (IsSimulated(status))
        AbortWith(TextKey{u"STATUS_IS_SIMULATED"});
}

const CHARTResponseCode* CHARTBuiltInLibrary::FindResponseCode(std::int32_t command, std::uint8_t responseCode)
{
    const CCommand* const definition = GetCommandAssembler().GetCommandStore().GetCommand(command);
    return definition ? definition->FindResponseCode(responseCode) : nullptr;
}

void CHARTBuiltInLibrary::DisplayResponseStatus(std::int32_t command, std::uint8_t responseCode)
{
    const CHARTResponseCode* const code = FindResponseCode(command, responseCode);
    const std::u16string description =
        code ? GetLanguageText(code->description).ToString() : Format(u"%d", responseCode);
    ShowStatus(Format(u"%s: %s", GetLanguageText(TextKey{u"DISPLAY_RESPONSE_STATUS"}), description));
}

void CHARTBuiltInLibrary::DisplayXmtrStatus(std::int32_t parameterId, std::uint8_t value)
{
    const CPrimitiveParameter& parameter = GetDataSet().GetPrimitiveParameter(parameterId);
    if (!IsBitEnumeration(parameter.GetTypeCode()))
        return ShowStatus(u"Failed to get description.\r\n");

    std::u16string text;
    for (const CPossibleEnumValue& bit : static_cast<const CBitEnumParameter&>(parameter).GetEnumValues()) {
        if (bit.value & value)
            text += GetLanguageText(ExpandKey(bit.description, parameter.GetName())).ToString() + u"\r\n";
    }
    ShowStatus(text);
}

void CHARTBuiltInLibrary::ShowStatus(std::u16string_view text)
{
    CMethodPage page = CreatePage();
    page.AddText(text, {.width = 400, .lineHeight = 16});
    page.AddOkButton(3);
    Ask(page);
}
