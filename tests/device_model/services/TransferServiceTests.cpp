#include "device_model/services/IPersistenceService.h"
#include "device_model/services/ITransferService.h"
#include "interfaces/Persistence.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/Hex.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using namespace SmallDevice;

namespace {

using Events = std::vector<std::string>;

/// The offline data set has values of its own, and an edit that is not applied. The device is the expected one.
class TransferServiceTests : public DeviceModelFixture
{
protected:
    TransferServiceTests()
    {
        for (const std::int32_t id : {First, Unit, Name}) {
            upload.AddParameter(id);
            download.AddParameter(id == Unit ? static_cast<std::int32_t>(Element1) : id);
        }
        SetValue(First, 101, DataSetId::Offline);
        SetValue(Second, 102, DataSetId::Offline);
        offline.GetPrimitiveParameter(Name).SetFromEngineeringValue(u"TANK");
        SetValue(Element1, 103, DataSetId::Offline);
        offline.ApplyEdit();

        model.GetIdentificationService().SetExpectedIdentification({180, 11, 1});
        React({});
    }

    /// Identifies itself, and reacts to the other commands of a transfer as the test says. They count from 1.
    void React(std::function<std::optional<HartResponse>(int)> reaction)
    {
        device.react = [this, reaction, count = 0](std::int32_t command) mutable -> std::optional<HartResponse> {
            if (command == 0)
                return HartResponse{{}, FromHex(identification)};
            return reaction ? reaction(++count) : std::nullopt;
        };
    }

    struct Interruption
    {
        std::string_view name;
        std::function<std::optional<HartResponse>(ITransferService&)> happen;
        TransferResult result;
    };
    const std::vector<Interruption> interruptions = {
        {"the connection breaks", [&](auto&) -> HartResponse { device.LoseConnection(); }, TransferResult::Failed},
        {"the device refuses", [](auto&) { return FakeDevice::Refuse(7); }, TransferResult::Failed},
        {"the answer is damaged",
         [](auto&) -> HartResponse { throw CBaseException(ErrorCode::InvalidCommunicationData); },
         TransferResult::Failed},
        {"the user cancels",
         [](ITransferService& transfer) {
             transfer.Cancel();
             return std::nullopt;
         },
         TransferResult::Canceled},
    };

    IVirtualMemory& offline = GetMemory(DataSetId::Offline);
    ITransferService& upload = model.GetUploadService();
    ITransferService& download = model.GetDownloadService();
    std::u16string identification = u"FEB40B050501";
};

} // namespace

TEST_F(TransferServiceTests, UploadsIntoTheOfflineDataSet)
{
    upload.AddParameter(Second);                        // It comes with the first.
    communication.GetOptimizer().IsReadRequired(First); // A window has queued this read for itself.
    ASSERT_TRUE(upload.PrepareTransfer());
    EXPECT_EQ(upload.PerformTransfer(), TransferResult::Completed);

    EXPECT_EQ(device.sentCommands, (std::vector<std::int32_t>{0, ReadPair, ReadUnit, ReadName}));
    EXPECT_EQ(GetValue(First, ImageView::Stored, DataSetId::Offline), 1U);
    EXPECT_EQ(GetValue(Second, ImageView::Stored, DataSetId::Offline), 2U);
    EXPECT_EQ(GetValue(First), 0U) << "the online data set takes no part";
    EXPECT_EQ(model.GetParameters().GetActiveDataSetId(), DataSetId::Online);
    EXPECT_EQ(instance.dataSetState, Fdt::DataSetState::AllDataLoaded);

    const Events events = instance.TakeEvents();
    EXPECT_EQ(events.back(), "saved");
    Events progress;
    std::ranges::copy_if(events, std::back_inserter(progress),
                         [](const std::string& event) { return event.starts_with("progress"); });
    EXPECT_EQ(progress,
              (Events{"progress 0", "progress 0", "progress 33", "progress 66", "progress 99", "progress 100 hidden"}));
}

TEST_F(TransferServiceTests, AnInterruptedUploadLeavesTheOldValues)
{
    SetValue(Second, 110, DataSetId::Offline);
    const CBinaryBuffer stored = offline.GetImage(ImageView::Stored);
    const CBinaryBuffer edited = offline.GetImage(ImageView::Working);

    for (const auto& [name, happen, result] : interruptions) {
        for (int command = 1; command <= 3; ++command) {
            SCOPED_TRACE(std::string(name) + " at command " + std::to_string(command));
            React([&](int count) { return count == command ? happen(upload) : std::nullopt; });
            EXPECT_EQ(upload.PerformTransfer(), result);
            const bool isCanceled = result == TransferResult::Canceled;
            const Events events = instance.TakeEvents();
            const auto isError = [](const std::string& event) { return event.starts_with("error"); };
            EXPECT_EQ(std::ranges::count_if(events, isError), isCanceled ? 0 : 1) << "one message says all";
            EXPECT_EQ(std::ranges::count(events, "saved"), isCanceled ? 0 : 1);

            EXPECT_EQ(offline.GetImage(ImageView::Stored), stored);
            EXPECT_EQ(offline.GetImage(ImageView::Working), edited);
            EXPECT_FALSE(offline.GetPrimitiveParameter(Unit).IsKnown());
            EXPECT_EQ(model.GetParameters().GetActiveDataSetId(), DataSetId::Online);
            EXPECT_EQ(instance.dataSetState, Fdt::DataSetState::Default);
        }
    }

    React({});
    EXPECT_EQ(upload.PerformTransfer(), TransferResult::Completed) << "nothing is left of the interruptions";
}

// The frame may save at any time.
TEST_F(TransferServiceTests, AnUploadIsSavedAsAWhole)
{
    IPersistence& storage = model.GetPersistenceService().GetPersistence();
    const std::u16string former = storage.WriteToXML();
    storage.ClearDirty();
    React([&](int) {
        EXPECT_EQ(storage.WriteToXML(), former);
        return std::nullopt;
    });
    EXPECT_EQ(upload.PerformTransfer(), TransferResult::Completed);
    EXPECT_NE(storage.WriteToXML(), former);
    EXPECT_TRUE(storage.IsDirty());
}

TEST_F(TransferServiceTests, DownloadsTheOfflineDataSet)
{
    const CBinaryBuffer stored = offline.GetImage(ImageView::Stored);
    ASSERT_TRUE(download.PrepareTransfer());
    EXPECT_EQ(download.PerformTransfer(), TransferResult::Completed);

    EXPECT_EQ(device.GetValue(First).GetUInt8(), 101);
    EXPECT_EQ(device.GetValue(Second).GetUInt8(), 102) << "configured values are sent as they are";
    EXPECT_EQ(device.GetValue(Element1).GetUInt8(), 103);
    EXPECT_EQ(device.memory.GetPrimitiveParameter(Name).GetEngineeringValue(), u"TANK");
    EXPECT_EQ(GetValue(First, ImageView::Stored, DataSetId::Offline), 101U);
}

TEST_F(TransferServiceTests, AnInterruptedDownloadIsNoSuccess)
{
    for (const auto& [name, happen, result] : interruptions) {
        for (const int command : {1, 3, 4}) { // The second reads what the first has changed beside its values.
            SCOPED_TRACE(std::string(name) + " at command " + std::to_string(command));
            React([&](int count) { return count == command ? happen(download) : std::nullopt; });
            EXPECT_EQ(download.PerformTransfer(), result);
            EXPECT_EQ(instance.TakeEvents("saved").size(), 1U) << "the device is modified";

            EXPECT_EQ(GetValue(First, ImageView::Stored, DataSetId::Offline), 101U);
            EXPECT_EQ(GetValue(Element1, ImageView::Stored, DataSetId::Offline), 103U);
            EXPECT_EQ(model.GetParameters().GetActiveDataSetId(), DataSetId::Online);
        }
    }
}

TEST_F(TransferServiceTests, AFailedDownloadNamesWhatIsMissing)
{
    GetLanguageSupport().SetText(u"DOWNLOAD_SERVICE_INCOMPLETE", u"missing %s");
    GetLanguageSupport().SetText(u"DOWNLOAD_SERVICE_WRITTEN", u"written %s");
    download.AddParameter(Second); // The first command carries it.
    const std::pair<int, std::string> cases[] = {
        {1, "missing ##First_Label, ##Element1_Label, ##Name_Label, ##Second_Label\n##protected"},
        {3, "missing ##Element1_Label, ##Name_Label\n##protected\nwritten ##First_Label, ##Second_Label"},
    };
    for (const auto& [refused, message] : cases) {
        React([&, number = refused](int count) {
            return count == number ? std::optional(FakeDevice::Refuse(7)) : std::nullopt;
        });
        EXPECT_EQ(download.PerformTransfer(), TransferResult::Failed);
        EXPECT_EQ(instance.TakeEvents("error"), Events{"error " + message});
    }
}

TEST_F(TransferServiceTests, ADownloadAsksBeforeItDropsEdits)
{
    SetValue(First, 120, DataSetId::Offline);
    instance.pressedButton = u"buttonCancel";
    EXPECT_FALSE(download.PrepareTransfer());
    EXPECT_EQ(GetValue(First, ImageView::Working, DataSetId::Offline), 120U);

    instance.pressedButton = u"buttonOk";
    EXPECT_TRUE(download.PrepareTransfer());
    EXPECT_EQ(GetValue(First, ImageView::Working, DataSetId::Offline), 101U);
    EXPECT_EQ(instance.TakeEvents("dialog").size(), 2U);

    EXPECT_TRUE(download.PrepareTransfer());
    EXPECT_TRUE(instance.TakeEvents("dialog").empty()) << "there is nothing to lose";
}

TEST_F(TransferServiceTests, ExecutesCommandsAfterTheParameters)
{
    for (ITransferService* transfer : {&upload, &download}) {
        EXPECT_TRUE(transfer->HasParameter(First));
        transfer->RemoveParameter(First);
        EXPECT_FALSE(transfer->HasParameter(First));
        transfer->ClearParameters();
        transfer->AddParameter(Name);
        transfer->AddCommand({ReadUnit, 0});
        transfer->AddCommand({ReadMoreStatus, 0});
        const std::int32_t nameCommand = transfer == &upload ? ReadName : WriteName;

        EXPECT_EQ(transfer->PerformTransfer(), TransferResult::Completed);
        EXPECT_EQ(device.TakeSentCommands(), (std::vector<std::int32_t>{0, nameCommand, ReadUnit, ReadMoreStatus}));
        EXPECT_EQ(instance.TakeEvents("progress"),
                  (Events{"progress 0", "progress 0", "progress 33", "progress 66", "progress 100 hidden"}));
        for (const auto& [name, happen, result] : interruptions) {
            React([&](int count) { return count == 2 ? happen(*transfer) : std::nullopt; });
            EXPECT_EQ(transfer->PerformTransfer(), result) << name;
            EXPECT_EQ(device.TakeSentCommands(), (std::vector<std::int32_t>{0, nameCommand, ReadUnit})) << name;
        }
        React({});
        instance.events.clear();
    }
}

TEST_F(TransferServiceTests, TransfersNothingWithAnotherDevice)
{
    identification = u"FEB40B050502";
    for (ITransferService* transfer : {&upload, &download}) {
        transfer->Cancel(); // It comes too late, and must not reach the next transfer.
        EXPECT_EQ(transfer->PerformTransfer(), TransferResult::Failed);
        EXPECT_EQ(device.TakeSentCommands(), std::vector<std::int32_t>{0});
        EXPECT_EQ(instance.TakeEvents(),
                  (Events{"progress 0", "progress 100 hidden", "error ##ERROR_CONNECTED_DEVICE"}));
    }

    identification = u"FEB40B050501";
    EXPECT_EQ(upload.PerformTransfer(), TransferResult::Completed);
}

/// The service doesn't hear of the lost answer, as nobody has asked for the additional status.
TEST_F(TransferServiceTests, AnotherValveDoesNotGetTheRest)
{
    const std::u16string original = identification + u"000000000001";
    device.deviceStatus = 0x10;
    for (ITransferService* transfer : {&upload, &download}) {
        identification = original;
        React({});
        device.react = [this, identify = device.react](std::int32_t command) {
            if (command == ReadMoreStatus) {
                identification.back() = u'2';
                device.LoseConnection();
            }
            return identify(command);
        };
        EXPECT_EQ(transfer->PerformTransfer(), TransferResult::Failed);
        EXPECT_EQ(device.TakeSentCommands().back(), 0);
        // The download reads a dependent value, too, which fails by itself.
        const char* const reason = transfer == &upload ? "ERROR_DEVICE_EXCHANGED" : "ERROR_COMM_SYNC";
        EXPECT_THAT(instance.TakeEvents("error"), ElementsAre(HasSubstr(reason)));
    }
}

TEST_F(TransferServiceTests, ACancelWithoutTransferEndsTheNextOne)
{
    upload.Cancel();
    EXPECT_EQ(upload.PerformTransfer(), TransferResult::Canceled);
    EXPECT_EQ(device.TakeSentCommands(), std::vector<std::int32_t>{0});
    EXPECT_EQ(upload.PerformTransfer(), TransferResult::Completed);
}

// Some channels throw when there is no answer, and others report it.
TEST_F(TransferServiceTests, AReportedTimeoutIsALostAnswer)
{
    const HartResponse timeout{{.kind = CDataExchangeStatus::Kind::CommunicationStatus, .value = 0x82}};
    for (ITransferService* transfer : {&upload, &download}) {
        React([&](int) { return timeout; });
        EXPECT_EQ(transfer->PerformTransfer(), TransferResult::Failed);
        EXPECT_THAT(instance.TakeEvents("error"), ElementsAre(HasSubstr("SERVICE_ERROR_COMM_SYNC")));
    }
}

/// The connection ends while a busy device is given time, and the next one leads to another valve.
TEST_F(TransferServiceTests, ANewConnectionMayLeadToAnotherValve)
{
    const std::u16string original = identification + u"000000000001";
    for (ITransferService* transfer : {&upload, &download}) {
        identification = original;
        React([&](int count) -> std::optional<HartResponse> {
            if (count != 2)
                return std::nullopt;
            identification.back() = u'2';
            device.isConnected = false;
            return FakeDevice::Refuse(CDataExchangeStatus::Busy);
        });
        device.TakeSentCommands();
        EXPECT_EQ(transfer->PerformTransfer(), TransferResult::Failed);
        EXPECT_EQ(device.TakeSentCommands().back(), 0) << "the other valve gets nothing";
        EXPECT_THAT(instance.TakeEvents("error"), ElementsAre(HasSubstr("ERROR_DEVICE_EXCHANGED")));
    }
}
