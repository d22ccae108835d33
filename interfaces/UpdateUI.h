#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// What a notification says; the text that comes with it is named here where there is one.
enum class UpdateCode : std::int32_t
{
    /// A `DTMInfo` element with the attributes that changed.
    StatusChanged = 1,
    /// The response document.
    ExplorerResponse = 3,

    // The id of the parameter.
    ValueInvalidated = 100,
    DescriptionChanged = 110,
    /// The layout of the shown view has changed. The text is empty.
    LayoutChanged = 120,
    /// A value that others follow has changed: the views are built anew.
    ValueChanged = 130,

    /// The new navigation area.
    NavigationChanged = 131,

    /// Percent.
    ConsistencyCheckProgress = 140,
    ConsistencyCheckStarted = 141,
    /// "success", "canceled" or "error".
    ConsistencyCheckFinished = 142,
    IdentityCheckStarted = 150,
    /// "1" when the device is the expected one, else "2".
    IdentityCheckFinished = 151,

    DownloadStarted = 500,
    UploadStarted = 501,
    /// "Success", "Error" or "Canceled".
    DownloadFinished = 502,
    /// "Success", "Failed" or "Canceled".
    UploadFinished = 503,
    /// The status byte.
    CommunicationError = 550,
    /// A `ResponseCodeInfo` document.
    ResponseCode = 551,

    /// A `MethodPage` document.
    EditActionStarted = 1600,
    EditActionFinished = 1601,
    ObservedParametersChanged = 1700,

    /// The number of commands.
    WritingStarted = 2000,
    /// The running number of the command, from 1.
    WritingProgress = 2001,
    WritingFinished = 2002,
    /// The values of the device have changed by themselves.
    DeviceDataChanged = 2100,

    /// A `MethodPage` document.
    MethodPage = 5000,
    MethodFinished = 5001,
    /// The `ControlData` of one parameter on the page that the method shows.
    MethodMenu = 5002,

    /// The document of the records. When they could not be read, its attribute `available` is 0.
    DeviceRecords = 1000000,
    /// The document of the data, in the same way.
    HistogramData = 1000001,

    // The document of the data.
    TestResponseXAxis = 1000002,
    TestResponseYAxis = 1000003,
    TestResponseData = 1000004,
    TestMethodQueued = 1000005,
    GraphTestFinished = 1000006,
    /// What the user waits for, or nothing when it is done.
    BusyText = 1000007,
    TestConfirmed = 1000008,
};

struct UpdateNote
{
    UpdateCode code{};
    Text text;
};

/// Makes a note that still waits speak for the next one to the same user interface, too. Returns false when both must
/// arrive. This keeps a slow user interface up with a fast device.
inline bool Merge(UpdateNote& waiting, const UpdateNote& next)
{
    constexpr std::u16string_view communication = u"<DTMInfo isCommunicating=";
    if (waiting.code != next.code)
        return false;
    switch (next.code) {
    case UpdateCode::ValueInvalidated:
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

/// Takes the notifications of the core in a user interface. Codes that it doesn't know are ignored.
class IUpdateUI : public IUnknown
{
public:
    static constexpr Guid Iid = u"B8464836-297A-4AD8-9862-E5A5B78FBB18"_guid;

    virtual HRESULT Update(UpdateCode code, const Text& text) = 0;
};
