#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/methods/BuiltInLibraryBase.h"
#include "device_model/methods/HARTBuiltInMasks.h"
#include "device_model/methods/WayBack.h"
#include "interfaces/HartAccess.h"

#include <array>
#include <chrono>
#include <cstdint>
#include <functional>

class CCommandAssembler;
struct CHARTResponseCode;

/// Holds the device's answer to a command of a method.
struct CommandStatus
{
    std::uint8_t responseCode = 0;
    std::uint8_t communicationStatus = 0;
    std::uint8_t deviceStatus = 0;

    bool HasMoreStatus() const { return (deviceStatus & 0x10) != 0; }
};

/// Holds the bytes of the additional device status.
using AdditionalStatus = std::array<std::uint8_t, 25>;

/// Returns whether a master simulates the status.
constexpr bool IsSimulated(const AdditionalStatus& status)
{
    constexpr std::uint8_t simulationActive = 0x01;
    return (status[9] & simulationActive) != 0;
}

struct MoreStatus
{
    std::uint8_t responseCode = 0;
    /// All bytes are 0 when the response code reports an error.
    AdditionalStatus bytes{};
};

/// Sends the commands of a method. The masks check each answer first. By default, they end the method when the
/// communication fails, the device reports a malfunction, or access is restricted.
class CHARTBuiltInLibrary : public CBuiltInLibraryBase
{
public:
    using CBuiltInLibraryBase::CBuiltInLibraryBase;

    /// Returns the masks, which stay as they are for the next run.
    CHARTBuiltInMasks& GetMasks() { return m_masks; }
    /// Lets the method check all answers itself until the end of the scope. A device with a malfunction still says what
    /// it does.
    [[nodiscard]] auto ClearStatusMasks()
    {
        const CHARTBuiltInMasks masks = m_masks;
        m_masks.ClearStatusMasks();
        return CWayBack([this, masks] { m_masks = masks; });
    }

    CCommandAssembler& GetCommandAssembler();

    /// Sends a command with the stored values. At the end, even when an exception ends the method, it calls
    /// `noteEffect` if the device may have obeyed.
    ///
    /// An answer can be lost after the device has obeyed. The line then repeats the command, so "busy" doesn't mean
    /// that nothing has happened.
    CommandStatus Send(
        std::int32_t command, std::int32_t transaction = 0, const std::function<void()>& noteEffect = [] {});
    /// Sends a command. If the device refuses it, the user is told why, and the method ends.
    CommandStatus SendOrAbort(std::int32_t command, std::int32_t transaction = 0);
    void AbortIfRefused(std::int32_t command, CommandStatus status);
    /// Returns whether the device has refused the command. A warning isn't a refusal.
    bool IsRefused(std::int32_t command, CommandStatus status);
    [[noreturn]] void AbortByResponse(std::int32_t command, std::uint8_t responseCode);

    struct ElementRange
    {
        std::int32_t first;
        std::int32_t last;
    };
    /// Sends the command once for each element of the range. The parameter is the index that selects the element.
    void ReadElements(std::int32_t command, std::int32_t indexParameter, ElementRange elements);

    // When an answer is lost, these repeat the request a few times, as the device may be busy for minutes.

    /// Call this one if you look at the response code yourself.
    MoreStatus GetMoreStatus();
    /// Repeats the request also when the device answers without a status.
    AdditionalStatus GetAdditionalStatus();
    /// Returns whether a master simulates the status. Then nobody can learn from it how a method has ended.
    bool IsStatusSimulated();
    /// If so, tells the user and ends the method.
    void AbortIfStatusIsSimulated();
    /// Does the same with a status that was already read.
    void AbortIfSimulated(const AdditionalStatus& status);

    /// Returns how often the device has reported a restart.
    int GetRestartCount();
    /// Returns how often a restart was reported, or can have stayed unnoticed, as an answer or the connection was lost.
    int GetInterruptionCount();

    // Pages that explain an answer

    void DisplayResponseStatus(std::int32_t command, std::uint8_t responseCode);
    /// Shows the texts of all bits that are set in the value. The parameter has the texts.
    void DisplayXmtrStatus(std::int32_t parameterId, std::uint8_t value);

private:
    MoreStatus ReadMoreStatus();
    /// Ends the method when another device answers, or none. The device is asked after a lost answer and after such a
    /// pause.
    void EndIfExchanged(std::chrono::milliseconds longestPause = DefaultMaxValueAge);
    const CHARTResponseCode* FindResponseCode(std::int32_t command, std::uint8_t responseCode);
    /// Sends the command again as long as the masks require it.
    template <typename Exchange>
    auto Repeat(Exchange exchange);
    /// Returns whether the answer can be accepted. If not, the command must be repeated. Throws when a mask ends the
    /// method.
    bool Accept(CDataExchangeStatus status) const;
    bool Accept(StatusMask mask, std::uint8_t value) const;
    void ShowStatus(std::u16string_view text);

    CHARTBuiltInMasks m_masks;
};
