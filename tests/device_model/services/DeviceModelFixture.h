#pragma once

#include "device_model/HARTDeviceModel.h"
#include "device_model/ParameterFactory.h"
#include "tests/device_model/services/FakeDevice.h"
#include "tests/device_model/services/FakeInstance.h"
#include "tests/support/ManualClock.h"

#include <functional>
#include <gtest/gtest.h>

/// What the tests' device has: two numbers that travel together, an array behind an index, and a text.
namespace SmallDevice {

using enum EValueType;
using enum ParameterHandling;

enum Id : std::int32_t
{
    Status = 0,
    First = 10,
    Second,
    Unit,
    Measured,
    Index,
    Element0,
    Element1,
    Name,
    MoreStatus,
    Array,
    ReadOnly,
    Hidden,
    Unreachable,
};

inline constexpr std::int32_t changedWithFirst[] = {Measured};

inline constexpr ParameterDefinition parameters[] = {
    {Status, u"Status", BitEnum8, Read},
    {First, u"First", UInt8, ReadWrite, {.dependentParameters = changedWithFirst}},
    {Second, u"Second", UInt8},
    {Unit, u"Unit", UInt8},
    {Measured, u"Measured", UInt16, Read, {.unitParameter = Unit}},
    {Index, u"Index", Index8},
    {Element0, u"Element0", UInt8},
    {Element1, u"Element1", UInt8},
    {Name, u"Name", Ascii, ReadWrite, {.length = 4}},
    {MoreStatus, u"MoreStatus", UInt8, Read},
    {ReadOnly, u"ReadOnly", UInt8, Read},
    {Hidden, u"Hidden", UInt8},
    {Unreachable, u"Unreachable", UInt8},
};

inline constexpr GroupMember elements[] = {{0, Element0}, {1, Element1}};
inline constexpr GroupDefinition array = {Array, u"Array", elements};

inline constexpr CTransactionItem pair[] = {{First}, {Second}};
inline constexpr CTransactionItem name[] = {{Name}};
inline constexpr CTransactionItem unit[] = {{Unit}};
inline constexpr CTransactionItem measured[] = {{Measured}};
inline constexpr CTransactionItem index[] = {{Index}};
inline constexpr CTransactionItem element[] = {{Index}, {Array, 0, {ValueOf(Index)}}};
inline constexpr CTransactionItem moreStatus[] = {{MoreStatus}};
inline constexpr CTransactionItem others[] = {{ReadOnly}, {Hidden}};

inline constexpr CHARTResponseCode codes[] = {
    {0, ResponseCodeType::Success, u"success"},
    {7, ResponseCodeType::ModeError, u"protected"},
    {8, ResponseCodeType::MiscellaneousWarning, u"updating"},
    {14, ResponseCodeType::DataEntryWarning, u"nearest"},
    {32, ResponseCodeType::ModeError, u"busy"},
};

enum Command : std::int32_t
{
    ReadPair = 1,
    WritePair = 2,
    ReadUnit = 3,
    ReadElement = 5,
    WriteElement = 6,
    ReadName = 7,
    WriteName = 8,
    ReadOthers = 9,
    ReadMoreStatus = 48,
    /// Its number takes two bytes.
    ReadMeasured = 300,
};

inline constexpr CCommand commands[] = {
    {ReadPair, {{{{}, pair}}}, codes},
    {WritePair, {{{pair, pair}}}, codes},
    {ReadUnit, {{{{}, unit}}}, codes},
    {ReadElement, {{{index, element}}}, codes},
    {WriteElement, {{{element, element}}}, codes},
    {ReadName, {{{{}, name}}}, codes},
    {WriteName, {{{name, name}}}, codes},
    {ReadOthers, {{{{}, others}}}, codes},
    {ReadMoreStatus, {{{{}, moreStatus}}}, codes},
    {ReadMeasured, {{{{}, measured}}}, codes},
};

struct Transfer
{
    std::int32_t parameterId;
    std::int32_t readCommand;
    std::int32_t writeCommand = 0;
    ParameterPreset index = {0, 0};
};

inline constexpr Transfer transfers[] = {
    {First, ReadPair, WritePair},
    {Second, ReadPair, WritePair},
    {Unit, ReadUnit},
    {Measured, ReadMeasured},
    {Element0, ReadElement, WriteElement, {Index, 0}},
    {Element1, ReadElement, WriteElement, {Index, 1}},
    {Name, ReadName, WriteName},
    {MoreStatus, ReadMoreStatus},
    {ReadOnly, ReadOthers, WritePair},
    {Hidden, ReadOthers},
};

inline void AddParameters(IVirtualMemory& memory, ICommonServices* services)
{
    CParameterFactory factory(memory, services);
    for (const ParameterDefinition& definition : parameters)
        factory.CreateParameter(definition);
    factory.CreateHARTIndexArray(array);
    memory.GetPrimitiveParameter(Hidden).SetVisible(false);
}

} // namespace SmallDevice

/// An initializer that does what the test says.
class TestInitializer final : public IInitializer
{
public:
    explicit TestInitializer(std::function<void()> work) : m_work(std::move(work)) {}
    void Initialize() override { m_work(); }

private:
    std::function<void()> m_work;
};

/// A model of the small device, and the device itself with other values: 1 in its first parameter, 2 in its second
/// and so on.
class DeviceModelFixture : public testing::Test
{
protected:
    DeviceModelFixture()
    {
        SmallDevice::AddParameters(device.memory, nullptr);
        std::uint8_t value = 0;
        for (const std::int32_t id : {SmallDevice::First, SmallDevice::Second, SmallDevice::Unit, SmallDevice::Measured,
                                      SmallDevice::Element0, SmallDevice::Element1, SmallDevice::MoreStatus})
            device.GetValue(id).SetNumber(++value);
        device.memory.GetPrimitiveParameter(SmallDevice::Name).SetFromEngineeringValue(u"PUMP");

        std::vector<std::unique_ptr<IInitializer>> initializers;
        initializers.push_back(std::make_unique<TestInitializer>([this] { Describe(); }));
        model.Initialize(initializers);
    }

    std::uint32_t GetValue(std::int32_t id, ImageView view = ImageView::Stored, DataSetId dataSet = DataSetId::Online)
    {
        const ValueBytes bytes = GetMemory(dataSet).GetPrimitiveParameter(id).GetValueWrapper().GetBytes(view);
        return static_cast<std::uint32_t>(ReadInteger(bytes));
    }
    void SetValue(std::int32_t id, std::uint32_t value, DataSetId dataSet = DataSetId::Online)
    {
        GetMemory(dataSet).GetPrimitiveParameter(id).GetValueWrapper().SetNumber(value);
    }
    IVirtualMemory& GetMemory(DataSetId id) { return model.GetParameters().GetVirtualMemory(id); }

    ManualClock clock;
    FakeInstance instance;
    FakeDevice device;
    CHARTDeviceModel model{instance.GetInterfaces(device), u"Offline", u"Online"};
    IHARTCommunication& communication = model.GetCommunicationService();

private:
    void Describe()
    {
        SmallDevice::AddParameters(GetMemory(DataSetId::Online), &model.GetCommonServices());
        SmallDevice::AddParameters(GetMemory(DataSetId::Offline), nullptr);
        for (const CCommand& command : SmallDevice::commands) {
            communication.GetCommandAssembler().GetCommandStore().AddCommand(command);
            device.AddCommand(command);
        }
        CCommandSelector& selector = communication.GetCommandSelector();
        for (const auto& [id, readCommand, writeCommand, index] : SmallDevice::transfers) {
            selector.AddCommandForParameter(id, {readCommand, 0, index}, TransferDirection::Read);
            if (writeCommand != 0)
                selector.AddCommandForParameter(id, {writeCommand, 0, index}, TransferDirection::Write);
        }
    }
};
