#include "device_model/services/HARTIdentificationService.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/Hex.h"

using HARTIdentificationServiceTests = DeviceModelFixture;

TEST_F(HARTIdentificationServiceTests, KnowsTheExpectedDevice)
{
    IIdentificationService& identification = model.GetIdentificationService();
    identification.SetExpectedIdentification({180, 11, 1});
    EXPECT_EQ(identification.GetIdentificationError(), u"##ERROR_IDENTIFICATION") << "nobody has asked yet";

    struct Case
    {
        std::uint8_t responseCode;
        std::u16string_view data;
        bool isExpected;
        std::u16string_view error;
    };
    const Case cases[] = {
        {0, u"FEB40B05050109", true, u""},
        {16, u"00B40B000001", true, u""}, // It says who it is, whatever else it says.
        {0, u"FEB40B050502", false, u"##ERROR_MISMATCH_COMMAND_0"},
        {0, u"FEB30B050501", false, u"##ERROR_MISMATCH_COMMAND_0"},
        {0, u"FEB40B0505", false, u"##CANNOT_CONNECT_TO_DEVICE"},
        {0, u"", false, u"##ERROR_IDENTIFICATION"},
        {32, u"", false, u"##ERROR_IDENTIFICATION"},
    };
    for (const auto& [responseCode, data, isExpected, error] : cases) {
        device.react = [response = HartResponse{{.value = responseCode}, FromHex(data)}](std::int32_t) {
            return response;
        };
        EXPECT_EQ(identification.IsExpectedDeviceTypeConnected(), isExpected);
        EXPECT_TRUE(isExpected || identification.GetIdentificationError() == error);
        EXPECT_FALSE(device.isOwned);
    }

    device.react = [&](std::int32_t) -> HartResponse { device.LoseConnection(); };
    EXPECT_FALSE(identification.IsExpectedDeviceTypeConnected());
    EXPECT_EQ(identification.GetIdentificationError(), u"##CANNOT_CONNECT_TO_DEVICE");
}

TEST_F(HARTIdentificationServiceTests, AsksABusyDeviceAgain)
{
    IIdentificationService& identification = model.GetIdentificationService();
    identification.SetExpectedIdentification({180, 11, 1});
    device.react = [busy = 3](std::int32_t) mutable {
        return busy-- > 0 ? FakeDevice::Refuse(CDataExchangeStatus::Busy) : HartResponse{{}, FromHex(u"FEB40B050501")};
    };
    EXPECT_TRUE(identification.IsExpectedDeviceTypeConnected());
}

TEST_F(HARTIdentificationServiceTests, DoubtsTheDeviceAfterALostAnswer)
{
    IIdentificationService& identification = model.GetIdentificationService();
    identification.SetExpectedIdentification({180, 11, 1});
    const HartResponse timeout{{.kind = CDataExchangeStatus::Kind::CommunicationStatus, .value = 1}};
    const std::function<HartResponse()> losses[] = {
        [&] { return timeout; },
        []() -> HartResponse { throw CBaseException(ErrorCode::NoResponse); },
    };
    for (const auto& lose : losses) {
        device.react = [&](std::int32_t command) {
            return command == 0 ? HartResponse{{}, FromHex(u"FEB40B050501")} : lose();
        };
        EXPECT_TRUE(identification.IsExpectedDeviceTypeConnected());
        EXPECT_FALSE(identification.IsDeviceLost());
        try {
            communication.ReadParameter(SmallDevice::Unit);
        } catch (const CBaseException&) {
            // The user has been told.
        }
        EXPECT_TRUE(identification.IsDeviceLost());
    }
}
