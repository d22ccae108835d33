#include "device_model/UpdaterBase.h"
#include "device_model/services/IOnlineConsistencyService.h"
#include "tests/device_model/services/DeviceModelFixture.h"

using namespace SmallDevice;

namespace {

class NoUpdater final : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;
    void Update() override {}
};

using Events = std::vector<std::string>;

class OnlineConsistencyServiceTests : public DeviceModelFixture
{
protected:
    OnlineConsistencyServiceTests()
    {
        for (const std::int32_t id : {First, Second, Unit, Name})
            online.GetPrimitiveParameter(id).AddUpdater(std::make_unique<NoUpdater>(online));
    }

    IVirtualMemory& online = GetMemory(DataSetId::Online);
    IOnlineConsistencyService& consistency = model.GetOnlineConsistencyService();
};

} // namespace

TEST_F(OnlineConsistencyServiceTests, ReadsWhatOthersFollow)
{
    EXPECT_TRUE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_TRUE(consistency.IsConsistent());
    EXPECT_EQ(device.sentCommands, (std::vector<std::int32_t>{ReadPair, ReadUnit, ReadName}));
    EXPECT_EQ(GetValue(Unit), 3U);

    Events events = instance.TakeEvents();
    std::erase_if(events, [](const std::string& event) { return event.starts_with("note 551"); });
    EXPECT_EQ(events, (Events{"progress 0", "note 141 ", "note 140 0", "progress 33", "note 140 33", "progress 66",
                              "note 140 66", "progress 100", "note 140 100", "note 140 100", "progress 100",
                              "note 142 success", "progress 100 hidden"}));
}

TEST_F(OnlineConsistencyServiceTests, ReadsAllThatIsReadableWhenAsked)
{
    consistency.SetReadMode(ReadMode::AllReadable);
    EXPECT_TRUE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_EQ(GetValue(Element1), 6U);
}

// The connection may break and come back while the user edits.
TEST_F(OnlineConsistencyServiceTests, LeavesAnEditOpen)
{
    SetValue(Element0, 7);
    EXPECT_TRUE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_EQ(online.GetEditedParameterIds(), std::vector<std::int32_t>{Element0});
}

TEST_F(OnlineConsistencyServiceTests, IsNotConsistentAfterAnInterruption)
{
    device.react = [&](std::int32_t command) -> std::optional<HartResponse> {
        if (command == ReadUnit)
            consistency.Cancel();
        return std::nullopt;
    };
    device.TakeSentCommands();
    EXPECT_FALSE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_EQ(device.TakeSentCommands(), (std::vector<std::int32_t>{ReadPair, ReadUnit}));
    EXPECT_EQ(instance.TakeEvents("note 142"), Events{"note 142 canceled"});

    device.react = [](std::int32_t) { return FakeDevice::Refuse(7); };
    EXPECT_FALSE(consistency.CreateConsistentOnlineDataSet()) << "nothing is known of the device";
    EXPECT_EQ(instance.TakeEvents("note 142"), Events{"note 142 error"});

    device.react = [](std::int32_t command) {
        return command == ReadUnit ? std::optional(FakeDevice::Refuse(7)) : std::nullopt;
    };
    EXPECT_TRUE(consistency.CreateConsistentOnlineDataSet()) << "it may lack a single value";
    instance.TakeEvents();

    device.react = [&](std::int32_t command) -> std::optional<HartResponse> {
        if (command == ReadUnit)
            device.LoseConnection();
        return std::nullopt;
    };
    EXPECT_FALSE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_FALSE(consistency.IsConsistent());
    EXPECT_EQ(instance.TakeEvents("note 142"), Events{"note 142 error"});
}

// Some channels throw when there is no answer, and others report it.
TEST_F(OnlineConsistencyServiceTests, IsNotConsistentAfterReportedTimeouts)
{
    device.react = [](std::int32_t command) -> std::optional<HartResponse> {
        if (command == ReadPair)
            return std::nullopt;
        return HartResponse{{.kind = CDataExchangeStatus::Kind::CommunicationStatus, .value = 0x82}};
    };
    EXPECT_FALSE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_EQ(instance.TakeEvents("note 142"), Events{"note 142 error"});
}

// The window tries again and accepts the new device, so nothing is wrong with the line.
TEST_F(OnlineConsistencyServiceTests, BlamesNoLineWhenAnotherDeviceAnswers)
{
    IIdentificationService& identification = model.GetIdentificationService();
    identification.SetExpectedIdentification({180, 11, 1});
    std::uint8_t id = 1;
    device.react = [&](std::int32_t command) -> std::optional<HartResponse> {
        if (command == 0)
            return HartResponse{{}, {254, 180, 11, 5, 5, 1, 1, 8, 0, 0, 0, id}};
        return std::nullopt;
    };
    EXPECT_TRUE(identification.IsExpectedDeviceTypeConnected());
    id = 2;
    identification.NoteLostAnswer();
    EXPECT_FALSE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_EQ(instance.TakeEvents("error"), Events());
}

// Otherwise, the ranges and choices that follow this value would stay wrong, as nobody would ask again.
TEST_F(OnlineConsistencyServiceTests, AsksAgainWhenAnAnswerIsLost)
{
    model.GetIdentificationService().SetExpectedIdentification({180, 11, 1});
    device.react = [isLost = false](std::int32_t command) mutable -> std::optional<HartResponse> {
        if (command == 0)
            return HartResponse{{}, {254, 180, 11, 5, 5, 1, 1, 8, 0, 1, 2, 3}};
        if (command != ReadUnit || std::exchange(isLost, true))
            return std::nullopt;
        return HartResponse{{.kind = CDataExchangeStatus::Kind::CommunicationStatus, .value = 0x82}};
    };
    EXPECT_TRUE(model.GetIdentificationService().IsExpectedDeviceTypeConnected());
    EXPECT_TRUE(consistency.CreateConsistentOnlineDataSet());
    EXPECT_TRUE(online.GetPrimitiveParameter(Unit).IsToldByDevice());
}
