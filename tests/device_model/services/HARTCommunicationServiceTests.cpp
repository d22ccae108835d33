#include "device_model/ICommunicationOptimizer.h"
#include "device_model/IParameterObserver.h"
#include "device_model/services/CommunicationRequest.h"
#include "platform/text/Numbers.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/Hex.h"
#include "tests/support/ProcessLog.h"

#include <gmock/gmock.h>
#include <map>

using namespace SmallDevice;
using namespace std::chrono_literals;

namespace {

class HARTCommunicationServiceTests : public DeviceModelFixture
{
protected:
    /// The device is busy so many times, then it answers.
    void MakeBusy(int times)
    {
        device.react = [times](std::int32_t) mutable {
            return times-- > 0 ? std::optional(FakeDevice::Refuse(32)) : std::nullopt;
        };
    }
};

using Commands = std::vector<std::int32_t>;
using Changes = std::map<std::int32_t, std::uint32_t>;
using Events = std::vector<std::string>;

} // namespace

TEST_F(HARTCommunicationServiceTests, RepeatsACommandWhileTheDeviceIsBusy)
{
    MakeBusy(11);
    const auto start = clock.Now();
    EXPECT_TRUE(communication.ExecuteCommand({ReadPair, 0}).IsSuccess());

    EXPECT_EQ(device.sentCommands.size(), 12U);
    EXPECT_EQ(clock.Now() - start, 2200ms);
    EXPECT_EQ(GetValue(First), 1U);
    EXPECT_EQ(instance.TakeEvents("note 551").size(), 1U) << "only the last answer counts";
    EXPECT_FALSE(instance.isCommunicating);
}

TEST_F(HARTCommunicationServiceTests, GivesUpOnADeviceThatStaysBusy)
{
    const CPrimitiveParameter& value = GetMemory(DataSetId::Online).GetPrimitiveParameter(First);
    device.react = [&](std::int32_t) {
        EXPECT_TRUE(value.IsValueValid()) << "the next answer may hold it";
        return FakeDevice::Refuse(32);
    };
    EXPECT_EQ(communication.ExecuteCommand({ReadPair, 0}).value, 32);

    EXPECT_FALSE(value.IsValueValid());
    EXPECT_EQ(device.sentCommands.size(), 12U);
    const Events events = instance.TakeEvents();
    EXPECT_EQ(std::ranges::count(events, "error ##COMMUNICATION_HART_RETRIES_EXCEEDED"), 1);
    EXPECT_TRUE(std::ranges::none_of(events, [](const std::string& event) { return event.starts_with("dialog"); }));
}

TEST_F(HARTCommunicationServiceTests, TellsTheUserWhatTheDeviceAnswers)
{
    using Kind = CDataExchangeStatus::Kind;
    struct Case
    {
        CDataExchangeStatus status;
        bool isMethodMode;
        std::string note;
        std::string messageType;
    };
    const std::string code = "note 551";
    const Case cases[] = {
        {{.value = 0}, false, code, ""},
        {{.value = 7}, false, code, "messageStop"},
        {{.value = 8}, false, code, "messageInformation"},
        {{.value = 14}, false, code, ""},
        {{.value = 99}, false, "", ""},
        {{.value = 7}, true, "", ""},
        {{.kind = Kind::CommunicationStatus, .value = 0x82}, false, "note 550 130", ""},
        {{.kind = Kind::CommunicationStatus, .value = 0x82}, true, "note 550 130", ""},
    };
    for (const auto& [status, isMethodMode, note, messageType] : cases) {
        SCOPED_TRACE(status.value);
        device.react = [&](std::int32_t) { return HartResponse{status, FromHex(status.value == 0 ? u"0102" : u"")}; };
        communication.SetMethodMode(isMethodMode);
        communication.ExecuteCommand({ReadPair, 0});

        const Events events = instance.TakeEvents();
        const auto count = [&](std::string_view text) {
            return std::ranges::count_if(events, [&](const auto& event) { return event.find(text) != event.npos; });
        };
        EXPECT_EQ(count("note "), note.empty() ? 0 : 1);
        EXPECT_EQ(count(note), note.empty() ? std::ssize(events) : 1);
        EXPECT_EQ(count("dialog "), messageType.empty() ? 0 : 1);
        EXPECT_EQ(count("messageType=\"" + messageType), messageType.empty() ? 0 : 1);
    }
}

TEST_F(HARTCommunicationServiceTests, CollectsRefusalsButShowsWarnings)
{
    std::vector<std::u16string> refusals;
    communication.CollectFailures(&refusals);
    for (const std::uint8_t code : {7, 8, 7}) {
        device.react = [code](std::int32_t) { return FakeDevice::Refuse(code); };
        communication.ExecuteCommand({ReadPair, 0});
    }
    EXPECT_EQ(refusals, std::vector<std::u16string>(2, u"##protected"));
    EXPECT_EQ(instance.TakeEvents("dialog").size(), 1U);
}

TEST_F(HARTCommunicationServiceTests, ReadsTheAdditionalStatusWhenThereIsSome)
{
    struct Case
    {
        std::int32_t command;
        std::uint8_t deviceStatus;
        bool isAutomatic;
        Commands sent;
    };
    const Case cases[] = {
        {ReadPair, 0x10, true, {ReadPair, ReadMoreStatus}},
        {ReadPair, 0xEF, true, {ReadPair}},
        {ReadPair, 0x10, false, {ReadPair}},
        {ReadMoreStatus, 0x10, true, {ReadMoreStatus}},
    };
    for (const auto& [command, deviceStatus, isAutomatic, sent] : cases) {
        device.deviceStatus = deviceStatus;
        communication.SetAutoMoreStatus(isAutomatic);
        communication.ExecuteCommand({command, 0});
        EXPECT_EQ(device.TakeSentCommands(), sent);
        EXPECT_EQ(GetValue(Status), deviceStatus);
    }
}

TEST_F(HARTCommunicationServiceTests, SendsLongCommandNumbersInFrontOfTheData)
{
    communication.ExecuteCommand({ReadMeasured, 0});
    EXPECT_EQ(device.lastRequest, u"012C");
    EXPECT_EQ(GetValue(Measured), 4U);
}

TEST_F(HARTCommunicationServiceTests, ChecksTheLengthOfAnAnswer)
{
    device.react = [](std::int32_t) { return HartResponse{{}, FromHex(u"07080900")}; };
    communication.ExecuteCommand({ReadPair, 0});
    EXPECT_EQ(GetValue(Second), 8U) << "a longer answer is stored";

    for (const std::u16string_view tooShort : {u"01", u""}) {
        device.react = [&](std::int32_t) { return HartResponse{{}, FromHex(tooShort)}; };
        EXPECT_THROW(communication.ExecuteCommand({ReadPair, 0}), CBaseException);
        EXPECT_EQ(GetValue(First), 7U);
        EXPECT_FALSE(GetMemory(DataSetId::Online).GetPrimitiveParameter(First).IsValueValid());
    }
}

TEST_F(HARTCommunicationServiceTests, EndsCleanlyWhenTheDeviceCannotBeReached)
{
    const std::pair<std::string_view, std::function<void()>> cases[] = {
        {"others keep the access", [&] { device.isFree = false; }},
        {"the connection breaks", [&] { device.react = [&](auto) -> HartResponse { device.LoseConnection(); }; }},
    };
    for (const auto& [name, prepare] : cases) {
        SCOPED_TRACE(name);
        prepare();
        EXPECT_THROW(communication.ExecuteCommand({ReadPair, 0}), CBaseException);
        EXPECT_THROW(communication.ExecuteCommandWithResponse({ReadPair, 0}), CBaseException);
        EXPECT_EQ(instance.TakeEvents(), Events{"error ##COMMUNICATION_SERVICE_ERROR_COMM_SYNC"});
        EXPECT_FALSE(instance.isCommunicating);
        EXPECT_FALSE(device.isOwned);
        device.isFree = true;
    }

    device.react = {};
    EXPECT_TRUE(communication.ExecuteCommand({ReadPair, 0}).IsSuccess()) << "the next command connects again";
}

TEST_F(HARTCommunicationServiceTests, LogsWhatItDoesAndWhatFails)
{
    const ProcessLog log;
    communication.ExecuteCommand({ReadPair, 0});
    EXPECT_THROW(communication.WriteParameter(Unit, ReadBack::No), CBaseException);
    device.isFree = false;
    EXPECT_THROW(communication.ExecuteCommandWithResponse({ReadMoreStatus, 0}), CBaseException);
    const std::string entries = log.GetNewEntries();
    for (const char* const text : {
             "Command execution started with Command number: 1, Transaction number: 0",
             "No data sent to the device, Response Code: 0",
             "Can't find an identifier to write parameter:",
             "Error during execution of command number 48 transaction 0",
         })
        EXPECT_THAT(entries, testing::HasSubstr(text));
}

TEST_F(HARTCommunicationServiceTests, ReadsWhatMayBeRead)
{
    struct Case
    {
        std::int32_t id;
        Commands sent;
    };
    const Case cases[] = {
        {First, {ReadPair}},
        {Hidden, {}},
        {Unreachable, {}},
        {Measured, {ReadUnit, ReadMeasured}}, // First the unit, so that the value is never shown with a wrong one.
        {Element1, {ReadElement}},
    };
    for (const auto& [id, sent] : cases) {
        EXPECT_TRUE(communication.ReadParameter(id));
        EXPECT_EQ(device.TakeSentCommands(), sent) << id;
    }
    EXPECT_EQ(GetValue(Element1), 6U);
    EXPECT_EQ(GetValue(Element0), 0U) << "the index selects one element";
    EXPECT_TRUE(instance.TakeEvents("error").empty());

    EXPECT_THROW(communication.ReadParameter(4711), CBaseException);
    EXPECT_THROW(communication.ReadParameter(Array), CBaseException);
    EXPECT_EQ(instance.TakeEvents("error"), (Events{"error ##COMMUNICATION_SERVICE_PARAM_NOT_EXIST",
                                                    "error ##COMMUNICATION_SERVICE_ERROR_READING_PARAM"}));
}

TEST_F(HARTCommunicationServiceTests, WritesWhatMayBeWritten)
{
    SetValue(First, 20);
    EXPECT_TRUE(communication.WriteParameter(First, ReadBack::No));
    EXPECT_EQ(device.TakeSentCommands(), (Commands{ReadPair, WritePair}));
    EXPECT_EQ(device.GetValue(First).GetUInt8(), 20);
    EXPECT_TRUE(instance.isModifiedInDevice);

    EXPECT_TRUE(communication.WriteParameter(First, ReadBack::Dependents));
    EXPECT_EQ(device.TakeSentCommands(), (Commands{ReadPair, WritePair, ReadMeasured}));

    EXPECT_TRUE(communication.WriteParameter(ReadOnly, ReadBack::No));
    EXPECT_TRUE(communication.WriteParameter(Hidden, ReadBack::No));
    EXPECT_TRUE(device.TakeSentCommands().empty());

    EXPECT_THROW(communication.WriteParameter(Unit, ReadBack::No), CBaseException) << "it has no write command";
}

TEST_F(HARTCommunicationServiceTests, SetsThePresetsOfACommandBeforeItIsSent)
{
    const std::vector<ParameterPreset> readPresets = {{Index, 1}};
    const std::vector<ParameterPreset> writePresets = {{Index, 0}, {Second, 9}};
    CCommandSelector& selector = communication.GetCommandSelector();
    selector.AddCommandForParameter(Unreachable, {ReadElement, 0, {0, 0}, readPresets, writePresets},
                                    TransferDirection::Read);
    selector.AddCommandForParameter(Unreachable, {WritePair, 0, {0, 0}, readPresets, writePresets},
                                    TransferDirection::Write);

    EXPECT_TRUE(communication.ReadParameter(Unreachable));
    EXPECT_EQ(device.lastRequest, u"01");

    device.TakeSentCommands();
    SetValue(Unreachable, 5);
    communication.WriteParameter(Unreachable, ReadBack::No);
    EXPECT_EQ(device.TakeSentCommands(), (Commands{ReadPair, WritePair}));
    EXPECT_EQ(device.lastRequest, u"0109") << "the device's first value, and the preset";
}

TEST_F(HARTCommunicationServiceTests, SaysWhenTheDeviceRefuses)
{
    for (const auto& [responseCode, isWritten] : {std::pair(7, false), std::pair(8, true), std::pair(99, false)}) {
        instance.isModifiedInDevice = false;
        device.react = [code = responseCode](std::int32_t command) {
            return command == WritePair ? std::optional(FakeDevice::Refuse(code)) : std::nullopt;
        };
        EXPECT_EQ(communication.WriteParameter(First, ReadBack::No), isWritten) << responseCode;
        EXPECT_EQ(instance.isModifiedInDevice, isWritten) << responseCode;
        device.react = [code = responseCode](std::int32_t) { return FakeDevice::Refuse(code); };
        EXPECT_FALSE(communication.ReadParameter(First)) << responseCode;
    }
}

// A write command carries more than the changed value.
TEST_F(HARTCommunicationServiceTests, WritesTheChangesOfAnOrderAndNothingElse)
{
    struct Case
    {
        const char* name;
        Changes ordered;
        std::function<void()> happens;
        Changes written;
        Commands sent;
    };
    const Case cases[] = {
        {"the other value was never read", {{First, 30}}, [] {}, {{First, 30}, {Second, 2}}, {ReadPair, WritePair}},
        {"both", {{First, 30}, {Second, 40}}, [] {}, {{First, 30}, {Second, 40}}, {WritePair}},
        {"the default", {{First, 0}}, [] {}, {{First, 0}, {Second, 2}}, {ReadPair, WritePair}},
        {"another master changes the other value",
         {{First, 30}},
         [&] { device.GetValue(Second).SetNumber(60); },
         {{First, 30}, {Second, 60}},
         {ReadPair, WritePair}},
        {"the user types on",
         {{First, 30}},
         [&] { SetValue(First, 70), SetValue(Second, 80); },
         {{First, 30}, {Second, 2}},
         {ReadPair, WritePair}},
        {"an index that the command sets itself",
         {{Index, 0}, {Element1, 50}},
         [] {},
         {{Element0, 5}, {Element1, 50}},
         {WriteElement}},
    };
    const Changes start = {{First, 1}, {Second, 2}, {Element0, 5}, {Element1, 6}};
    IVirtualMemory& memory = GetMemory(DataSetId::Online);
    for (const auto& [name, ordered, happens, written, sent] : cases) {
        SCOPED_TRACE(name);
        for (const auto& [id, value] : start)
            device.GetValue(id).SetNumber(value);
        for (const auto& [id, value] : ordered)
            model.GetUIService().SetEngineeringValue(DataSetId::Online, id, PrintNumber(value));
        CWriteOrder order(memory);
        EXPECT_FALSE(memory.HasEditChanges()) << "the user has applied them";
        happens();
        for (const auto& [id, value] : ordered)
            EXPECT_TRUE(id == Index || communication.WriteChange(order, id, ReadBack::No));
        EXPECT_EQ(device.TakeSentCommands(), sent);
        for (const auto& [id, value] : written)
            EXPECT_EQ(device.GetValue(id).GetUInt8(), value) << id;
        memory.CancelEdit();
        memory.ForgetDeviceValues();
    }
}

TEST_F(HARTCommunicationServiceTests, WritesNothingWhenItCannotReadWhatBelongsToIt)
{
    SetValue(First, 30);
    for (const HartResponse& answer : {FakeDevice::Refuse(7), HartResponse{{.value = 0}, {}}}) {
        device.react = [&](std::int32_t command) { return command == ReadPair ? std::optional(answer) : std::nullopt; };
        EXPECT_THROW(communication.WriteParameter(First, ReadBack::No), CBaseException);
        EXPECT_THAT(device.TakeSentCommands(), testing::Each(ReadPair));
    }
}

TEST_F(HARTCommunicationServiceTests, KeepsTheValuesOfTheDeviceUntilItAnswers)
{
    const std::pair<std::string_view, std::function<std::optional<HartResponse>()>> cases[] = {
        {"refused", [] { return FakeDevice::Refuse(7); }},
        {"no answer", []() -> HartResponse { throw CBaseException(ErrorCode::NoResponse); }},
        {"connection lost", [&]() -> HartResponse { device.LoseConnection(); }},
    };
    for (const auto& [name, answer] : cases) {
        SCOPED_TRACE(name);
        device.GetValue(First).SetNumber(1);
        device.GetValue(Second).SetNumber(2);
        device.react = {};
        communication.ReadParameter(First);
        SetValue(First, 30);
        SetValue(Second, 40);
        CWriteOrder order(GetMemory(DataSetId::Online));
        SetValue(Unit, 50);
        device.react = [&](std::int32_t command) { return command == WritePair ? answer() : std::nullopt; };
        try {
            EXPECT_FALSE(communication.WriteChange(order, First, ReadBack::No));
        } catch (const CBaseException&) {
        }
        EXPECT_EQ(GetValue(First), 1U);
        EXPECT_EQ(GetValue(Second), 2U);
        EXPECT_EQ(GetValue(First, ImageView::Working), 30U) << "the order may still write it";

        device.react = {};
        order.Remove(First);
        EXPECT_TRUE(communication.WriteChange(order, Second, ReadBack::No));
        EXPECT_EQ(device.GetValue(First).GetUInt8(), 1);
        EXPECT_EQ(device.GetValue(Second).GetUInt8(), 40);
        order.End();
        EXPECT_EQ(GetValue(First, ImageView::Working), 1U);
        EXPECT_EQ(GetValue(Unit, ImageView::Working), 50U) << "the user is typing it";
        GetMemory(DataSetId::Online).CancelEdit();
    }
}

// He may even type the former value again, while the device still has it.
TEST_F(HARTCommunicationServiceTests, WhatTheUserTypesDuringAnOrderStays)
{
    const auto enter = [&](std::u16string_view text) {
        EXPECT_EQ(model.GetUIService().SetEngineeringValue(DataSetId::Online, First, text), u"");
    };
    communication.ReadParameter(First);
    for (const std::u16string_view typed : {u"1", u"31"}) {
        enter(u"30");
        {
            CWriteOrder order(GetMemory(DataSetId::Online));
            enter(typed);
            communication.ReadParameter(First);
            EXPECT_TRUE(communication.WriteChange(order, First, ReadBack::No));
        }
        EXPECT_EQ(GetValue(First), 30U);
        EXPECT_EQ(GetValue(First, ImageView::Working), ParseNumber<std::uint32_t>(typed).value);
        EXPECT_TRUE(GetMemory(DataSetId::Online).HasEditChanges());
        GetMemory(DataSetId::Online).CancelEdit();
        device.GetValue(First).SetNumber(1);
        communication.ReadParameter(First);
    }
}

// The user's thread has stored the new value, but not yet noted that he has entered it.
TEST_F(HARTCommunicationServiceTests, OrderThatEndsWhileTheUserEntersSomethingLeavesItAlone)
{
    struct EndOfOrder final : IParameterObserver
    {
        void OnParameterEdited(std::int32_t, DataSetId) override { order.reset(); }
        void OnParameterValueSet(std::int32_t, DataSetId) override {}
        std::optional<CWriteOrder> order;
    };
    const auto enter = [&](std::u16string_view text) {
        EXPECT_EQ(model.GetUIService().SetEngineeringValue(DataSetId::Online, First, text), u"");
    };
    EndOfOrder end;
    IVirtualMemory& memory = GetMemory(DataSetId::Online);
    memory.GetPrimitiveParameter(First).AddValueObserver(end);
    enter(u"30");
    end.order.emplace(memory);
    enter(u"31");
    EXPECT_FALSE(end.order);
    EXPECT_EQ(GetValue(First, ImageView::Working), 31U);
    EXPECT_TRUE(memory.HasEditChanges());
}

TEST_F(HARTCommunicationServiceTests, ServesRequests)
{
    using Type = CommunicationRequest::Type;
    const std::pair<CommunicationRequest, Commands> cases[] = {
        {{Type::ReadParameter, Name}, {ReadName}},
        {{Type::WriteParameter, Name}, {WriteName}},
        {{Type::ExecuteCommand, 0, u"<CommandIdentifier commandNumber='3' commandTransaction='0'/>"}, {ReadUnit}},
        {{Type::ExecuteCommand, 0, u"<Other/>"}, {}},
    };
    for (const auto& [request, sent] : cases) {
        communication.HandleCommunicationRequest(request);
        EXPECT_EQ(device.TakeSentCommands(), sent);
    }
}

TEST_F(HARTCommunicationServiceTests, KnowsWhichReadsBringNothingNew)
{
    ICommunicationOptimizer& optimizer = communication.GetOptimizer();
    EXPECT_TRUE(optimizer.IsReadRequired(First));
    EXPECT_FALSE(optimizer.IsReadRequired(Second)) << "it comes with the first";
    EXPECT_FALSE(optimizer.IsReadRequired(Unreachable));
    EXPECT_TRUE(optimizer.IsReadRequired(Element0));
    EXPECT_TRUE(optimizer.IsReadRequired(Element1)) << "the same command brings one element at a time";

    optimizer.UnmarkCommandParameters(Second);
    EXPECT_TRUE(optimizer.IsReadRequired(First));
    communication.ReadParameter(First);
    EXPECT_TRUE(optimizer.IsReadRequired(Second)) << "what has arrived may be asked for again";

    optimizer.MarkAsRead(Name);
    EXPECT_FALSE(optimizer.IsReadRequired(Name));
    optimizer.Reset();
    EXPECT_TRUE(optimizer.IsReadRequired(Name));
}

TEST_F(HARTCommunicationServiceTests, SendsNothingToTheNextDevice)
{
    IIdentificationService& identification = model.GetIdentificationService();
    identification.SetExpectedIdentification({180, 11, 1});
    std::uint8_t id = 1;
    device.react = [&](std::int32_t command) {
        return command == 0 ? std::optional(HartResponse{{}, {254, 180, 11, 5, 5, 1, 1, 8, 0, 0, 0, id}})
                            : std::nullopt;
    };
    const std::pair<std::string_view, std::function<void()>> cases[] = {
        {"an answer was lost", [&] { identification.NoteLostAnswer(); }},
        {"there is a new connection", [&] { device.isConnected = false; }},
        {"a message was open for long", [&] { clock.Advance(11s); }},
    };
    for (const auto& [name, happen] : cases) {
        SCOPED_TRACE(name);
        EXPECT_TRUE(identification.IsExpectedDeviceTypeConnected());
        happen();
        ++id;
        device.TakeSentCommands();
        EXPECT_THROW(communication.ExecuteCommand({ReadPair, 0}), CBaseException);
        EXPECT_EQ(device.TakeSentCommands(), Commands{0});
    }
}

// What the channel reports in place of an answer doesn't come from the device.
TEST_F(HARTCommunicationServiceTests, ALostAnswerTellsNoDeviceStatus)
{
    device.deviceStatus = 0x80;
    communication.ExecuteCommand({ReadPair, 0});
    EXPECT_EQ(GetValue(Status), 0x80U);
    device.react = [](std::int32_t) {
        constexpr std::uint8_t moreStatusAvailable = 0x10;
        return HartResponse{{moreStatusAvailable, CDataExchangeStatus::Kind::CommunicationStatus, 0x82}};
    };
    device.TakeSentCommands();
    communication.ExecuteCommand({ReadPair, 0});
    EXPECT_EQ(GetValue(Status), 0x80U);
    EXPECT_EQ(device.TakeSentCommands(), std::vector<std::int32_t>{ReadPair});
}

// Otherwise, the command would carry the former value, fix the valve there, and count as a success.
TEST_F(HARTCommunicationServiceTests, ARestartBetweenTheStepsOfAWriteIsNoSuccess)
{
    constexpr std::int32_t isFixed = 200;
    constexpr std::int32_t setpoint = 201;
    constexpr std::int32_t writeSetpoint = 79;
    static constexpr ParameterDefinition definitions[] = {
        {isFixed, u"IsFixed", UInt8, Write},
        {setpoint, u"Setpoint", UInt8, ReadWrite, {.choiceParameter = isFixed}},
    };
    static constexpr CTransactionItem items[] = {{isFixed}, {Unit}, {setpoint}};
    static constexpr CCommand command = {writeSetpoint, {{{items, items}}}, codes};
    IVirtualMemory& online = GetMemory(DataSetId::Online);
    for (const ParameterDefinition& definition : definitions) {
        CParameterFactory(device.memory).CreateParameter(definition);
        CParameterFactory(online, &model.GetCommonServices()).CreateParameter(definition);
        communication.GetCommandSelector().AddCommandForParameter(definition.id, {writeSetpoint, 0},
                                                                  TransferDirection::Write);
    }
    communication.GetCommandAssembler().GetCommandStore().AddCommand(command);
    device.AddCommand(command);

    IIdentificationService& identification = model.GetIdentificationService();
    identification.SetExpectedIdentification({180, 11, 1});
    identification.SetRestartHandler([&] { online.GetPrimitiveParameter(isFixed).GetValueWrapper().Forget(); });
    std::uint8_t status = 0;
    device.react = [&](std::int32_t number) -> std::optional<HartResponse> {
        constexpr std::uint8_t coldStart = 0x20;
        if (number == 0)
            return HartResponse{{.deviceStatus = status}, {254, 180, 11, 5, 5, 1, 1, 8, 0, 0, 0, 1}};
        if (number == ReadUnit) { // Right after its answer, the device loses its power.
            status = coldStart;
            device.isConnected = false;
        }
        return std::nullopt;
    };
    ASSERT_TRUE(identification.IsExpectedDeviceTypeConnected());
    online.SetParameterRawValue(isFixed, std::array<std::uint8_t, 1>{1});
    online.SetParameterRawValue(setpoint, std::array<std::uint8_t, 1>{50});
    SetValue(setpoint, 60);
    CWriteOrder order(online);
    EXPECT_FALSE(communication.WriteChange(order, setpoint, ReadBack::No));
    EXPECT_EQ(std::ranges::count(device.TakeSentCommands(), writeSetpoint), 0);
}
