#pragma once

#include "device_model/methods/BuiltInLibraryBase.h"
#include "device_model/methods/HARTBuiltInMasks.h"
#include "interfaces/HartAccess.h"
#include "runtime/BaseException.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <utility>

struct CHARTResponseCode;

/// What the device has answered to a command that a method sent.
struct CommandStatus
{
    std::uint8_t responseCode = 0;
    std::uint8_t communicationStatus = 0;
    std::uint8_t deviceStatus = 0;

    bool HasMoreStatus() const { return (deviceStatus & 0x10) != 0; }
};

/// The bytes of the additional device status.
using AdditionalStatus = std::array<std::uint8_t, 25>;

struct MoreStatus
{
    std::uint8_t responseCode = 0;
    /// All 0 unless the response code is.
    AdditionalStatus bytes{};
};

/// Sends the commands of a method. The masks check each answer first. By default, they end the method when the
/// communication fails, the device reports a malfunction, or access is restricted.
class CHARTBuiltInLibrary : public CBuiltInLibraryBase
{
public:
    using CBuiltInLibraryBase::CBuiltInLibraryBase;

    /// The next run starts with the masks that the last one has set.
    CHARTBuiltInMasks& GetMasks() { return m_masks; }

    /// The request carries the stored values.
    CommandStatus Send(std::int32_t command, std::int32_t transaction = 0);
    /// Ends the method when the device refuses, and tells the user why.
    CommandStatus SendOrAbort(std::int32_t command, std::int32_t transaction = 0);
    void AbortIfRefused(std::int32_t command, CommandStatus status);
    /// A warning is no refusal.
    bool IsRefused(std::int32_t command, CommandStatus status);
    [[noreturn]] void AbortByResponse(std::int32_t command, std::uint8_t responseCode);

    struct ElementRange
    {
        std::int32_t first;
        std::int32_t last;
    };
    /// Sends a command for each element that its index can select.
    void ReadElements(std::int32_t command, std::int32_t indexParameter, ElementRange elements);

    // These repeat the request a few times when an answer is lost, as the device may be busy for minutes.

    /// For methods that look at the response code themselves.
    MoreStatus GetMoreStatus();
    /// Also repeats the request while the device returns no status.
    AdditionalStatus GetAdditionalStatus();

    /// Whether one of these answers was the first that the device has given since it was switched on. Forgets it.
    bool TakeRestart() { return std::exchange(m_hasRestarted, false); }

    // Pages with the texts of an answer

    void DisplayResponseStatus(std::int32_t command, std::uint8_t responseCode);
    /// The bits of a status byte that are set in the value.
    void DisplayXmtrStatus(std::int32_t parameterId, std::uint8_t value);

private:
    MoreStatus ReadMoreStatus();
    const CHARTResponseCode* FindResponseCode(std::int32_t command, std::uint8_t responseCode);
    /// Sends the command again while the masks require it.
    template <typename Exchange>
    auto Repeat(Exchange exchange);
    /// Throws when a mask ends the method. Returns whether the command counts as done.
    bool Accept(CDataExchangeStatus status) const;
    bool Accept(StatusMask mask, std::uint8_t value) const;
    void ShowStatus(std::u16string_view text);

    void NoteRestart(std::uint8_t deviceStatus);

    CHARTBuiltInMasks m_masks;
    bool m_hasRestarted = false;
};

/// Restores the device at the end of the scope, even when an exception ends it.
template <std::invocable Undo>
class CWayBack
{
public:
    explicit CWayBack(Undo undo) : m_undo(std::move(undo)) {}
    ~CWayBack()
    {
        try {
            m_undo();
        } catch (...) {
            LogCurrentException(u"");
        }
    }
    CWayBack(const CWayBack&) = delete;
    CWayBack& operator=(const CWayBack&) = delete;

private:
    Undo m_undo;
};
