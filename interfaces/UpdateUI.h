#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Tells a user interface what has happened. Some notifications come with a text.
enum class UpdateCode : std::int32_t
{
    /// The text is a `DTMInfo` element with the attributes that have changed.
    StatusChanged = 1,
    /// The text is the response document.
    ExplorerResponse = 3,

    // For these, the text is the id of the parameter.
    /// The value was read, or has changed otherwise.
    ValueRefreshed = 100,
    DescriptionChanged = 110,
    /// The layout of the shown view has changed. The text is empty.
    LayoutChanged = 120,
    /// A value on which others depend has changed, so the views must be rebuilt.
    ViewsOutdated = 130,

    /// The text is the new navigation area.
    NavigationChanged = 131,

    /// The text is the percentage.
    ConsistencyCheckProgress = 140,
    ConsistencyCheckStarted = 141,
    /// The text is "success", "canceled" or "error".
    ConsistencyCheckFinished = 142,
    IdentityCheckStarted = 150,
    /// The text is "1" when the device is the expected one, else "2". This notification can come more than once, and
    /// without `IdentityCheckStarted`.
    IdentityCheckFinished = 151,
    /// Another device has replaced the one whose values and curves the windows show.
    DeviceExchanged = 152,

    DownloadStarted = 500,
    UploadStarted = 501,
    /// The text is "Success", "Error" or "Canceled".
    DownloadFinished = 502,
    /// The text is "Success", "Failed" or "Canceled".
    UploadFinished = 503,
    /// The text is the status byte.
    CommunicationError = 550,
    /// The text is a `ResponseCodeInfo` document.
    ResponseCode = 551,

    /// The text is a `MethodPage` document.
    EditActionStarted = 1600,
    EditActionFinished = 1601,
    ObservedParametersChanged = 1700,

    /// The text is the number of commands.
    WritingStarted = 2000,
    /// The text is the number of the current command, counted from 1.
    WritingProgress = 2001,
    WritingFinished = 2002,
    /// The device has changed its values by itself.
    DeviceDataChanged = 2100,

    /// The text is a `MethodPage` document.
    MethodPage = 5000,
    MethodFinished = 5001,
    /// The text is the `ControlData` of one parameter on the page that the method shows.
    MethodMenu = 5002,

    /// The text is a document with the records. When they could not be read, its attribute `available` is 0.
    DeviceRecords = 1000000,
    /// The text is a document with the data. When they could not be read, its attribute `available` is 0.
    HistogramData = 1000001,

    // For these, the text is a document with the data.
    TestResponseXAxis = 1000002,
    TestResponseYAxis = 1000003,
    TestResponseData = 1000004,
    TestMethodQueued = 1000005,
    GraphTestFinished = 1000006,
    /// The text tells what the user is waiting for. It is empty when the wait is over.
    BusyText = 1000007,
    TestConfirmed = 1000008,
};

struct UpdateNote
{
    UpdateCode code{};
    Text text;
};

/// Merges the next note into one that is still waiting for the same user interface. Returns false when both must
/// arrive. This lets a slow user interface keep up with a fast device.
inline bool Merge(UpdateNote& waiting, const UpdateNote& next)
{
    constexpr std::u16string_view communication = u"<DTMInfo isCommunicating=";
    if (waiting.code != next.code)
        return false;
    switch (next.code) {
    case UpdateCode::ValueRefreshed:
    case UpdateCode::DescriptionChanged:
        return waiting.text == next.text;
    case UpdateCode::StatusChanged:
        if (!waiting.text.View().starts_with(communication) || !next.text.View().starts_with(communication))
            return false;
        waiting.text = next.text;
        return true;
    default:
        return false;
    }
}

/// Receives the notifications of the core in a user interface, which ignores codes that it doesn't know.
class IUpdateUI : public IUnknown
{
public:
    static constexpr Guid Iid = u"B8464836-297A-4AD8-9862-E5A5B78FBB18"_guid;

    virtual HRESULT Update(UpdateCode code, const Text& text) = 0;
};
